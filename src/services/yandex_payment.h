#pragma once
#include "engine/content/content.h"
#include "engine/flow/task.h"
#include "services/payment_processor.h"

class YandexPaySettings : public Asset {
public:
    std::string merchantID, merchantName, merchantUrl;
    std::string backendUrl;  // where payments begin: "/create-payment" follows it
    FIELDS(merchantID, merchantName, merchantUrl, backendUrl);
};

ENUM(PaymentOutcome, Succeeded, Failed, Cancelled);

struct PaymentResult {
    PaymentOutcome outcome;
    std::string orderId, message;
};

// The page on which a player pays by card.
class IYandexPayPage {
public:
    virtual std::string Initialize(const YandexPaySettings& settings) = 0;  // the key of this session
    // `onResult` hears at any time how it ended.
    virtual void Pay(const std::string& paymentUrl, const std::string& sessionKey,
                     std::function<void(PaymentResult)> onResult) = 0;
};

// Takes payments in roubles by card: the game's server opens one, a page of the payment service takes the money, and
// its result counts once the game has the focus again. Without such a page it can handle nothing.
class YandexPaymentProcessor final : public PaymentProcessor {
public:
    explicit YandexPaymentProcessor(Ref<IYandexPayPage> page);
    bool CanHandlePurchase(const StoreProduct& product) const override { return page && product.currency == "RUB"; }
    void InitiatePurchase(const StoreProduct& product) override { Begin(product).Forget(); }
    void ConfirmPendingPurchase(const std::string& transactionId) override;
    std::vector<std::string> UnderWay() const override;
    void DeliverAgain() override;

    struct Entry {
        std::string productID, transactionID;
        FIELDS(productID, transactionID);
    };
    struct PendingTransactions {
        std::vector<Entry> entries;
        FIELDS(entries);
    };

private:
    struct Payment {
        std::string productId, orderId;
    };
    Task<> Begin(StoreProduct product);
    void ResolveResults();
    void Deliver(const std::string& productId, const std::string& orderId);
    void Write() const;

    Ref<IYandexPayPage> page;
    std::string sessionKey;
    std::vector<Payment> payments;         // on their pages
    std::vector<PaymentResult> results;    // until the game has the focus
    PendingTransactions pendingPurchases;  // paid for, and not confirmed
    Subscription onFocus;
};
