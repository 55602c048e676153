/*
 * Carries a purchase for real money from the order to the goods and tells the registered handlers
 * on the way. An order goes through InitiatePurchase to the store or the card processor, and the
 * answer comes back through OnPurchaseFailed or ProcessPurchase. Apply has the game grant the
 * goods; a payment that can't be granted and saved yet waits in `pendingPurchases`, where
 * CheckPendingPurchases tries it again. `underWay` holds off a second order until End. Initialize
 * has to come first: without a game InitiatePurchase does nothing, and until OnStarted no product
 * is found.
 */
#include "services/purchasing_implementation.h"

#include "engine/base/log.h"
#include "engine/flow/loop.h"
#include "engine/system/preferences.h"

// The preference with what a product was ordered for, such as "Purchase.gems" for the product
// "gems". It outlasts a restart, so a payment delivered again still finds its purpose.
static std::string PurposeKey(const std::string& productId) { return "Purchase." + productId; }

PurchasingImplementation::PurchasingImplementation(Ref<PlatformStore> store, Ref<PaymentProcessor> byCard)
    : store(std::move(store)), byCard(std::move(byCard)) {
    // `this->` matters here: the parameters have the same names and were moved from above.
    this->store->listener = this->byCard->listener = Weak<IPaymentListener>(*this);
}

// The event's parameter types and the given ones are deduced apart, so a std::string can be passed
// where the event takes a string_view. Handlers are plain pointers that are never taken out, so
// they must outlive this object.
template <class... T, class... Given>
void PurchasingImplementation::Tell(void (IPurchasingEventsHandler::*event)(T...), const Given&... given) {
    for (IPurchasingEventsHandler* handler : handlers)
        Guard("a listener to purchases", std::source_location::current(), [&] { (handler->*event)(given...); });
}

// ---- the shop

void PurchasingImplementation::Initialize(Ref<IPurchaseProcessor> processor) {
    // The game is set before the store starts, because the start delivers old payments that need
    // it. Cancelling ends a loop that an earlier call left running, so that two don't start the
    // store side by side.
    game = std::move(processor);
    starting.Cancel();
    StartStore().Forget();
}

Task<> PurchasingImplementation::StartStore() {
    CancelToken again = starting.Token();
    for (int failures = 1;; failures++) {
        // Gathered anew for each attempt, since Start takes the list away and a source may have
        // been registered in between.
        std::vector<Ref<IInAppPurchase>> catalogue;
        for (const Ref<IInAppSource>& source : sources)
            for (const Ref<IInAppPurchase>& purchase : source->InAppPurchases()) catalogue.push_back(purchase);
        std::string error = co_await store->Start(std::move(catalogue));
        // A later Initialize has taken over while the store was answering. This loop must neither
        // report its error nor call OnStarted.
        if (again.IsCancelled()) co_return;
        if (error.empty()) break;
        Tell(&IPurchasingEventsHandler::OnInitializeFailed, error, "");
        // The wait doubles up to a limit: 2, 4, 8, 16, 32 and then 64 seconds each time.
        co_await Delay(std::exp2(std::min(failures, 6)), again);
    }
    OnStarted();
}

// The order counts: `underWay` is filled from the processors first, so that the clean-up below
// spares the purposes of open payments. DeliverAgain comes last, because Apply reads those
// purposes.
void PurchasingImplementation::OnStarted() {
    isStarted = true;
    underWay.clear();
    for (const PaymentProcessor* processor : std::initializer_list<PaymentProcessor*>{store.Get(), byCard.Get()})
        for (std::string& productId : processor->UnderWay()) underWay.insert(std::move(productId));
    // A kill before the payment began leaves what it was for.
    for (const Ref<IInAppSource>& source : sources)
        for (const Ref<IInAppPurchase>& purchase : source->InAppPurchases())
            if (std::string key = PurposeKey(purchase->ProductID());
                !underWay.contains(purchase->ProductID()) && Preference<std::string>(key))
                RemovePreference(key);
    onChange.Publish();
    store->DeliverAgain();
    byCard->DeliverAgain();
}

PaymentProcessor& PurchasingImplementation::ProcessorOf(PaymentType type) const {
    return type == PaymentType::Yandex ? *byCard : *store;
}

// The first source that knows the product wins, in the order of registration. Null when none does.
Ref<IInAppPurchase> PurchasingImplementation::Find(const std::string& productId) const {
    for (const Ref<IInAppSource>& source : sources)
        if (Ref<IInAppPurchase> purchase = source->GetInAppPurchase(productId)) return purchase;
    return nullptr;
}

ProductData PurchasingImplementation::GetProductData(const std::string& productId) {
    std::optional<StoreProduct> product = isStarted ? store->Product(productId) : std::nullopt;
    return product ? ProductData(*product) : ProductData();
}

// Also true for another product that shares something bought for good with an ordered one. If two
// offers both contain "no_ads", ordering one holds back the other, and nobody pays twice for it.
bool PurchasingImplementation::IsUnderWay(const std::string& productId) {
    if (underWay.contains(productId)) return true;
    Ref<IInAppPurchase> wanted = underWay.empty() ? nullptr : Find(productId);
    return wanted && IsOrdered(wanted->ForGood());
}

bool PurchasingImplementation::IsOrdered(const std::set<std::string>& forGood) const {
    // Goods that can be bought again leave this set empty and so never clash.
    if (forGood.empty()) return false;
    return std::ranges::any_of(underWay, [&](const std::string& productId) {
        Ref<IInAppPurchase> ordered = Find(productId);
        return ordered &&
               std::ranges::any_of(ordered->ForGood(), [&](const auto& one) { return forGood.contains(one); });
    });
}

// True as soon as one product on sale in the started store can be paid for by card.
bool PurchasingImplementation::TakesCards() const {
    if (!isStarted) return false;
    return std::ranges::any_of(sources, [this](const Ref<IInAppSource>& source) {
        return std::ranges::any_of(source->InAppPurchases(), [this](const Ref<IInAppPurchase>& purchase) {
            std::optional<StoreProduct> product = store->Product(purchase->ProductID());
            return product && byCard->CanHandlePurchase(*product);
        });
    });
}

// ---- buying

void PurchasingImplementation::InitiatePurchase(const std::string& productId) {
    if (!game) return;
    if (!game->IsAvailable())
        return Tell(&IPurchasingEventsHandler::OnPurchaseFailed, productId,
                    PurchaseFailureReason::PurchasingUnavailable, "the game is not ready");
    std::optional<StoreProduct> product = isStarted ? store->Product(productId) : std::nullopt;
    if (!product) return Tell(&IPurchasingEventsHandler::OnProductNotAvailable, productId);
    Ref<IInAppPurchase> purchase = Find(productId);
    if (!purchase || !purchase->IsForSale()) return Tell(&IPurchasingEventsHandler::OnPurchaseNotAvailable, productId);
    // Ends without an event: the first order is still running and will bring its own answer.
    if (IsUnderWay(productId)) return;
    std::string purpose = purchase->Purpose();
    if (!purpose.empty() && !SetPreference(PurposeKey(productId), purpose))  // nobody would know what he has paid for
        return Tell(&IPurchasingEventsHandler::OnPurchaseFailed, productId,
                    PurchaseFailureReason::PurchasingUnavailable, "the purpose can't be written");
    // Marked before the processor hears of the order. If it failed at once, End would find nothing
    // to clear, and marks set afterwards would block the product.
    underWay.insert(productId);
    awaited.insert(productId);
    onChange.Publish();
    Tell(&IPurchasingEventsHandler::OnPurchaseInitiated, productId);
    // A card is used only if it is preferred and can handle this product; otherwise the order
    // falls back on the store.
    bool pays = preferred == PaymentType::Yandex && byCard->CanHandlePurchase(*product);
    ProcessorOf(pays ? PaymentType::Yandex : PaymentType::Google).InitiatePurchase(*product);
}

void PurchasingImplementation::OnPurchaseFailed(const std::string& productId, PurchaseFailureReason reason,
                                                const std::string& message) {
    // Comes before the event, so a handler that asks about the product, or orders it again, finds
    // it free.
    End(productId);
    Tell(&IPurchasingEventsHandler::OnPurchaseFailed, productId, reason, message);
}

void PurchasingImplementation::End(const std::string& productId) {
    underWay.erase(productId);
    awaited.erase(productId);
    if (Preference<std::string>(PurposeKey(productId))) RemovePreference(PurposeKey(productId));
    onChange.Publish();
}

// ---- what arrives

bool PurchasingImplementation::ProcessPurchase(PaymentType from, const std::string& productId,
                                               const std::string& transactionId) {
    // True means that the payment waits here and the caller must not confirm it; false, that the
    // goods are given and saved. DeliverAgain may bring a payment that is already waiting, and the
    // same transaction must not be queued twice.
    for (const PendingPurchase& waiting : pendingPurchases)
        if (waiting.from == from && waiting.transactionId == transactionId) return true;
    PendingPurchase payment{from, productId, transactionId};
    if (Apply(payment)) {
        End(productId);
        return false;
    }
    pendingPurchases.push_back(std::move(payment));
    // The erase makes sure the delay is told once, and only for an order of this run. If `isTold`
    // is set, the goods were given and just the save is outstanding, so there is no delay to tell
    // of.
    if (game && game->IsAvailable() && awaited.erase(productId) && !pendingPurchases.back().isTold)
        Tell(&IPurchasingEventsHandler::OnPurchaseDelayed, productId);
    // One timer serves the whole queue, so it is started only when none is running.
    if (checkPending.Over()) checkPending = Every(1.02, [this] { CheckPendingPurchases(); });
    return true;
}

// Asks the game each time: it may have been loaded anew since, from a save without the goods.
bool PurchasingImplementation::Apply(PendingPurchase& payment) {
    if (payment.isBroken || !game || !game->IsAvailable()) return false;
    // The goods were given before, but the save failed or the shop never heard of it. Nothing is
    // granted again; the result of the save decides whether the payment can be confirmed.
    if (game->IsTransactionCompleted(payment.transactionId)) {
        if (!std::exchange(payment.isTold, true))
            Tell(&IPurchasingEventsHandler::OnTransactionAlreadyCompleted, payment.productId);
        return game->Save();
    }
    // Stays Refused when something below throws, so the payment is kept and not confirmed.
    GrantResult result = GrantResult::Refused;
    try {
        Ref<IInAppPurchase> purchase = Find(payment.productId);
        if (!purchase) throw Error("'{}' is paid for, but nobody knows it.", payment.productId);
        std::string purpose = Preference<std::string>(PurposeKey(payment.productId)).value_or("");
        result = game->Grant(payment.transactionId, [&] { return purchase->TryApplyPurchase(purpose); });
    } catch (...) {
        payment.isBroken = true;
        ReportException("what was paid for");
    }
    if (result == GrantResult::Refused) return false;
    payment.isTold = true;
    Tell(&IPurchasingEventsHandler::OnPurchaseCompleted, payment.transactionId, payment.productId,
         GetProductData(payment.productId));
    // Given but not saved still counts as waiting. The next try finds the transaction completed
    // and only saves.
    return result == GrantResult::Saved;
}

// One a time, so that one that can't be given holds up nobody.
void PurchasingImplementation::CheckPendingPurchases() {
    if (pendingPurchases.empty()) return checkPending.End();
    if (!game->IsAvailable()) return;
    // A payment that has to wait goes to the back. With three waiting, each is tried about every 3
    // × 1.02 = 3.06 seconds.
    PendingPurchase payment = std::move(pendingPurchases.front());
    pendingPurchases.pop_front();
    if (!Apply(payment)) return pendingPurchases.push_back(std::move(payment));
    // Confirmed only after Apply has saved, and by the processor that took the money. End follows,
    // so those who hear of the change already see what the confirmation wrote.
    ProcessorOf(payment.from).ConfirmPendingPurchase(payment.transactionId);
    End(payment.productId);
}

Task<RestoreResult> PurchasingImplementation::RestorePurchases() {
    if (!isStarted) co_return RestoreResult{.error = "store is not initialized"};
    if (!game->IsAvailable()) co_return RestoreResult{.error = "game is not ready"};
    if (isRestoring) co_return RestoreResult{.error = "restore is already in progress"};
    isRestoring = true;
    RestoreResult result;
    try {
        result.error = co_await store->Restore();
    } catch (const std::exception& error) {
        result.error = error.what();
    }
    // Reached after an exception too, or no later restore could begin.
    isRestoring = false;
    if (!game->IsAvailable()) co_return RestoreResult{.error = "game is not ready"};  // meanwhile it was left
    result.success = result.error.empty();
    // Runs even if the store reported an error, so some products can be restored while `success`
    // is false.
    for (const Ref<IInAppSource>& source : sources)
        source->RestorePurchases([&](const std::string& productId) {
            result.restoredCount++;
            Tell(&IPurchasingEventsHandler::OnPurchaseRestored, productId);
        });
    if (result.AnyRestored()) game->Save();
    co_return result;
}
