/*
 * Grants what is bought for real money and keeps a record of it in the game's save. GrantOnce
 * opens a Delivery for a payment, runs the function that gives the goods, and notes the payment
 * only when no part is missing. Restored products take the same path, with their receipt as the
 * payment's id, and TryApplyPurchase notes the product itself. InAppsStatusComponent holds both
 * kinds of notes. The shop's events go on to the screens as messages on the application's broker.
 */
#include "economy/in_apps.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "app/saves/all_saves_controller.h"
#include "app/saves/game_saver.h"
#include "app/saves/versions.h"
#include "core/library/services_registry.h"
#include "economy/delivery.h"
#include "economy/live_offers.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"
#include "progression/tutorial_helper.h"
#include "ui/audio.h"
#include "ui/ui_manager.h"

// ---- products

Balancy::Reward InAppPurchaseConfig::Reward() const { return {}; }
std::set<std::string> InAppPurchaseConfig::ForGood() const { return Reward().ForGood(); }

bool InAppPurchaseConfig::TryApplyPurchase(const std::string& purpose) {
    OneAct purchase;  // also when it is restored: no save knows the gift without the note, or the note without the gift
    if (!InnerTryApplyPurchase(purpose)) return purchase.Drop(), false;
    // Outside a delivery this is true. Inside one that lacks a part the product stays unnoted, so
    // RestorePurchases does not pass over it later.
    if (Delivery::IsWhole()) InAppsStatusComponent::Current()->OnPurchased(*this);
    return true;
}

std::vector<Ref<IInAppPurchase>> LocalInAppSource::InAppPurchases() const {
    return {list->configs.begin(), list->configs.end()};
}

Ref<IInAppPurchase> LocalInAppSource::GetInAppPurchase(const std::string& productId) const {
    // The product id is the asset's name; an unknown id gives null.
    auto found = std::ranges::find(list->configs, productId, [](const auto& one) { return one->Name(); });
    return found == list->configs.end() ? nullptr : Ref<IInAppPurchase>(*found);
}

void LocalInAppSource::RestorePurchases(const std::function<void(const std::string&)>& onPurchaseRestored) {
    const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>();
    for (const Ref<InAppPurchaseConfig>& product : list->configs) {
        if (product->productType != ProductType::NonConsumable) continue;
        // Checked by product, not by receipt, so a product the game already has is not given again
        // under another payment id.
        if (InAppsStatusComponent::Current()->IsPurchased(product->Name())) continue;
        std::string receipt = shop->GetProductData(product->Name()).receipt;
        if (receipt.empty()) continue;
        // Each product has a guard of its own: when GrantOnce throws over a missing part, the
        // callback is skipped and the loop goes on with the next product.
        Guard("a purchase that is restored", std::source_location::current(), [&] {
            auto give = [&] { return product->TryApplyPurchase(""); };
            // Given counts as restored too: the goods are in the game, even where the save or its
            // copies failed.
            if (GrantOnce(receipt, give) != GrantResult::Refused) onPurchaseRestored(product->Name());
        });
    }
}

// ---- what a game knows of its purchases

void InAppsStatusComponent::SaveBinary(BinaryWriter& writer) const {
    // LoadBinary must name the same fields in the same order and with the same versions, or older
    // saves are read wrongly.
    writer.Write(Since(ProjectVersion::Vacation, status), purchasedIds,
                 Since(ProjectVersion::Delivery, transactionIds));
}

void InAppsStatusComponent::LoadBinary(BinaryReader& reader) {
    reader.Read(Since(ProjectVersion::Vacation, status), purchasedIds, Since(ProjectVersion::Delivery, transactionIds));
}

Ref<InAppsStatusComponent> InAppsStatusComponent::Current() {
    // Null without a running game. The grant and restore code uses the result unchecked, so it
    // needs a game to be running.
    if (!Game::GameInstanceController) return nullptr;
    return Game::GameInstanceController->Entity().GetOrAddComponent<InAppsStatusComponent>();
}

bool InAppsStatusComponent::IsPurchased(const std::string& productId) const {
    return std::ranges::count(purchasedIds, productId) > 0;
}

void InAppsStatusComponent::OnPurchased(const IInAppPurchase& product) {
    // A second purchase of the same product adds no second id. Consumables leave no id at all, but
    // they make the player a Payer like the rest.
    if (product.ProductType() == ProductType::NonConsumable && !IsPurchased(product.ProductID()))
        purchasedIds.push_back(product.ProductID());
    status = PayerStatus::Payer;
}

bool InAppsStatusComponent::TransactionCompleted(const std::string& transactionId) const {
    // An empty id never counts as completed; otherwise payments without an id would pass for one
    // another.
    return !transactionId.empty() && std::ranges::count(transactionIds, transactionId) > 0;
}

void InAppsStatusComponent::OnTransactionCompleted(const std::string& transactionId) {
    if (transactionId.empty()) return;
    // The note of the whole replaces those of its parts: A removes A/1 and A/2/1. The slash in the
    // prefix keeps AB/1, which belongs to another payment. Parts use this too, so A/2 clears
    // A/2/1.
    std::erase_if(transactionIds, [&](const std::string& one) { return one.starts_with(transactionId + "/"); });
    transactionIds.push_back(transactionId);
}

// ---- the game's side of the shop

bool InAppStore::IsAvailable() const {
    // This tutorial opens the shop ahead of all the conditions below, the one about saving
    // included.
    if (TutorialHelper::IsTutorialRunning(AuxiliaryTutorialType::interstitial)) return true;
    auto canSave = [] { return App::GameCycleController->GameSaver().ShouldSave(); };
    return GameStatusBuilder::Custom(SessionState::WelcomeBack | SessionState::InGame)
        .IgnoreUiManager()
        .IgnoreTutorial()
        .AddCondition([] { return !TutorialHelper::IsLessonSeen(); })
        .AddCondition(canSave)
        .BuildAsResult();
}

bool InAppStore::IsTransactionCompleted(const std::string& transactionId) const {
    return InAppsStatusComponent::Current()->TransactionCompleted(transactionId);
}

static bool KeepPayment() {
    // An exception while copying is reported and becomes false, so the purchase itself still
    // stands.
    return Guard("the copies of a purchase", std::source_location::current(),
                 [] { App::AllSavesController->KeepPayment(); });
}

GrantResult GrantOnce(const std::string& transactionId, const std::function<bool()>& give) {
    OneAct purchase;  // whatever happens, what is given is saved with its note
    Delivery delivery(transactionId);
    // Refused means that nothing was given: the act is dropped and the payment stays unnoted, so
    // it can be tried again.
    if (!give()) return purchase.Drop(), GrantResult::Refused;
    // Throws before the payment is noted, so a later delivery runs give again. Parts with a note
    // are skipped then, and only the missing ones are given.
    if (!Delivery::IsWhole())
        throw Error("Payment {} is not all here. The rest comes when it is next delivered.", transactionId);
    InAppsStatusComponent::Current()->OnTransactionCompleted(transactionId);
    // The act is ended by hand because the result of its save is needed here. The copies are made
    // only after the save was written; if either step fails, the answer is Given instead of Saved.
    return purchase.End() == SaveResult::Written && KeepPayment() ? GrantResult::Saved : GrantResult::Given;
}

GrantResult InAppStore::Grant(const std::string& transactionId, const std::function<bool()>& give) {
    return GrantOnce(transactionId, give);
}

bool InAppStore::Save() {
    return App::GameCycleController->GameSaver().TryCreateAutoSave(true) == SaveResult::Written && KeepPayment();
}

void InAppStore::OnPurchaseInitiated(std::string_view) {
    App::GameCycleController->DontLoadOnFocus();
    App::MessageBroker.Publish(PurchaseStatusMessage{PurchaseStatus::Initiated});
}

// It was on a screen that is still open.
void InAppStore::OnProductNotAvailable(std::string_view) {
    App::MessageBroker.Publish(
        PurchaseStatusMessage{PurchaseStatus::Failed, PurchaseFailureReason::ProductUnavailable});
}

void InAppStore::OnPurchaseDelayed(std::string_view) {
    App::MessageBroker.Publish(PurchaseStatusMessage{PurchaseStatus::Delayed});
}

void InAppStore::OnPurchaseFailed(std::string_view, PurchaseFailureReason reason, std::string_view) {
    App::MessageBroker.Publish(PurchaseStatusMessage{PurchaseStatus::Failed, reason});
}

void InAppStore::OnPurchaseCompleted(std::string_view, std::string_view, const ProductData&) {
    // The sound is optional: without audio the message still goes out.
    if (Weak<Audio> audio = Audio::Instance()) audio->PlaySound(SoundType::GemsOrRealMoneySpent);
    App::MessageBroker.Publish(PurchaseStatusMessage{PurchaseStatus::Succeeded});
}

// The state completes at once and does not wait for the shop's answer; without a registered shop
// it just completes.
void RestorePurchases::Enter(SequenceSSM& machine) {
    if (const Ref<IPurchasing>& shop = Utilities::ServicesRegistry::Get<IPurchasing>())
        shop->RestorePurchases().Forget();
    machine.StateCompleted(*this);
}
