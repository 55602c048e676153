#pragma once
#include "engine/flow/fwd.h"
#include "services/purchasing.h"

struct StoreProduct : ProductData {
    std::string title;
};

// Hears what becomes of payments.
class IPaymentListener {
public:
    // A payment has arrived. True: it has to wait, and will be confirmed later; false: it is done with.
    virtual bool ProcessPurchase(PaymentType from, const std::string& productId, const std::string& transactionId) = 0;
    virtual void OnPurchaseFailed(const std::string& productId, PurchaseFailureReason reason,
                                  const std::string& message) = 0;
};

// Takes the money. What was paid and isn't done with, it delivers again after each start.
class PaymentProcessor : public Object {
public:
    Weak<IPaymentListener> listener;
    virtual bool CanHandlePurchase(const StoreProduct& product) const = 0;
    virtual void InitiatePurchase(const StoreProduct& product) = 0;
    virtual void ConfirmPendingPurchase(const std::string& transactionId) = 0;
    virtual std::vector<std::string> UnderWay() const = 0;  // products that were ordered and may still arrive
    virtual void DeliverAgain() = 0;
};

// The shop of the platform. Whoever connects a real one writes such a class.
class PlatformStore : public PaymentProcessor {
public:
    virtual Task<std::string> Start(std::vector<Ref<IInAppPurchase>> catalogue) = 0;  // what went wrong, or nothing
    virtual std::optional<StoreProduct> Product(const std::string& productId) const = 0;
    virtual Task<std::string> Restore() = 0;  // asks anew what the player owns; what went wrong, or nothing
    bool CanHandlePurchase(const StoreProduct&) const override { return true; }
};
