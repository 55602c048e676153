/*
 * Sells a product by card in steps that may lie far apart. Begin has the server open an order and
 * shows its payment page; the page's answer just lands in `results`, and ResolveResults works
 * these off when the game regains the focus. A paid order moves from `payments` to
 * `pendingPurchases`, which is saved before the listener hears of it and again once it is
 * confirmed. So an order that is paid but not confirmed survives a restart, and DeliverAgain
 * offers it anew.
 */
#include "services/yandex_payment.h"

#include <ranges>

#include "core/library/services_registry.h"
#include "engine/base/log.h"
#include "engine/content/register.h"
#include "engine/flow/loop.h"
#include "engine/system/http.h"
#include "engine/system/preferences.h"

static constexpr std::string_view Pending = "YandexPay.Pending";

// ---- what the game's server is asked, and answers

namespace {

struct Quantity {
    std::string count = "1";
    FIELDS(count);
};
struct Item {
    std::string productId, title;
    Quantity quantity;
    std::string unitPrice, total;
    FIELDS(productId, title, quantity, unitPrice, total);
};
struct Total {
    std::string amount;
    FIELDS(amount);
};
struct Cart {
    std::vector<Item> items;
    Total total;
    FIELDS(items, total);
};
struct PaymentRequestData {
    Cart cart;
    FIELDS(cart);
};
struct PaymentRequestDataResponse {
    std::string paymentUrl, orderId;
    FIELDS(paymentUrl, orderId);
};

// One piece is sold at a time, so the price serves as unit price, item total and cart total: a
// price of 99 becomes "99" in all three.
std::string RequestFor(const StoreProduct& product) {
    std::string price = fmt::format("{}", product.price);
    return ToJson(PaymentRequestData{{{{product.id, product.title, {}, price, price}}, {price}}});
}

// A network error and an answer that can't be read both end as an empty response; Begin knows it
// by the empty paymentUrl.
Task<PaymentRequestDataResponse> AskBackend(StoreProduct product) {
    const Ref<YandexPaySettings>& settings = Utilities::ServicesRegistry::Get<YandexPaySettings>();
    HttpRequest request = PostJson(settings->backendUrl + "/create-payment", RequestFor(product));
    HttpAnswer answer = co_await Send(std::move(request));
    std::optional<PaymentRequestDataResponse> read;
    if (answer.error.empty()) read = FromJson<PaymentRequestDataResponse>(answer.body);
    co_return read.value_or(PaymentRequestDataResponse());
}

}  // namespace

// ---- paying

YandexPaymentProcessor::YandexPaymentProcessor(Ref<IYandexPayPage> page) : page(std::move(page)) {
    // No saved text counts as an empty list. Text that can't be read is copied to a key of its
    // own, as Write would overwrite it.
    std::string text = Preference<std::string>(Pending).value_or("");
    if (std::optional<PendingTransactions> read = FromJson<PendingTransactions>(text.empty() ? "{}" : text))
        pendingPurchases = std::move(*read);
    else SetPreference("YandexPay.Damaged", text);  // the next change replaces it
    if (this->page) sessionKey = this->page->Initialize(*Utilities::ServicesRegistry::Get<YandexPaySettings>());
    onFocus = Loop::OnFocus().Subscribe([this](bool focused) {
        if (focused) ResolveResults();
    });
}

// The product comes by value: InitiatePurchase doesn't wait, and product.id is still needed after
// the server has answered.
Task<> YandexPaymentProcessor::Begin(StoreProduct product) {
    PaymentRequestDataResponse opened = co_await AskBackend(product);
    if (opened.paymentUrl.empty()) {
        listener->OnPurchaseFailed(product.id, PurchaseFailureReason::Unknown, "couldn't reach backend");
        co_return;
    }
    payments.push_back({product.id, opened.orderId});
    page->Pay(opened.paymentUrl, sessionKey, [self = Weak(this), orderId = opened.orderId](PaymentResult result) {
        if (!self) return;
        // A success has to name its order itself; for the others the server's number is filled in,
        // so that ResolveResults finds the payment.
        if (result.outcome != PaymentOutcome::Succeeded) result.orderId = orderId;
        self->results.push_back(std::move(result));
    });
}

void YandexPaymentProcessor::ResolveResults() {
    // Swapped out first: a result that comes in during the loop waits for the next focus.
    for (const PaymentResult& result : std::exchange(results, {})) {
        auto payment = std::ranges::find(payments, result.orderId, &Payment::orderId);
        if (payment == payments.end()) continue;  // nobody here has ordered that
        // Copied, because the erase below invalidates `payment`. With the payment gone, a second
        // result for the same order is skipped.
        std::string productId = payment->productId;
        payments.erase(payment);
        switch (result.outcome) {
            case PaymentOutcome::Succeeded:
                pendingPurchases.entries.push_back({productId, result.orderId});
                Write();  // before anything is given
                Deliver(productId, result.orderId);
                break;
            case PaymentOutcome::Failed:
                listener->OnPurchaseFailed(productId, PurchaseFailureReason::Unknown, result.message);
                break;
            case PaymentOutcome::Cancelled:
                listener->OnPurchaseFailed(productId, PurchaseFailureReason::UserCancelled, "");
        }
    }
}

// ---- what is paid for

void YandexPaymentProcessor::Deliver(const std::string& productId, const std::string& orderId) {
    // True leaves the entry saved until ConfirmPendingPurchase is called for it.
    bool waits = listener->ProcessPurchase(PaymentType::Yandex, productId, orderId);
    if (!waits) ConfirmPendingPurchase(orderId);
}

void YandexPaymentProcessor::DeliverAgain() {
    // A copy, since Deliver may confirm at once and so erase from the list itself.
    std::vector<Entry> entries = pendingPurchases.entries;
    for (const Entry& entry : entries | std::views::reverse) Deliver(entry.productID, entry.transactionID);
}

void YandexPaymentProcessor::ConfirmPendingPurchase(const std::string& transactionId) {
    std::erase_if(pendingPurchases.entries, [&](const Entry& one) { return one.transactionID == transactionId; });
    Write();
}

std::vector<std::string> YandexPaymentProcessor::UnderWay() const {
    std::vector<std::string> products;
    for (const Entry& entry : pendingPurchases.entries) products.push_back(entry.productID);
    return products;
}

void YandexPaymentProcessor::Write() const { SetPreference(Pending, ToJson(pendingPurchases)); }
