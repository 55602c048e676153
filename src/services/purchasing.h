#pragma once
#include <set>
#include <vector>

#include "engine/flow/observable.h"
#include "services/purchasing_events.h"

ENUM(PaymentType, Google = 0, Yandex = 1);  // by the store of the platform, or by bank card

struct RestoreResult {
    bool success = false;
    int restoredCount = 0;
    std::string error;
    bool AnyRestored() const { return restoredCount > 0; }
};

// The shop for real money, as buttons see it: registered in the `ServicesRegistry` by whoever connects one. Without it
// nothing has a price, and nothing can be bought.
struct IPurchasing {
    virtual ProductData GetProductData(const std::string& productId) = 0;
    // Ordered, and neither here nor refused yet; or something that holds the same for good is.
    virtual bool IsUnderWay(const std::string& productId) = 0;
    virtual bool IsOrdered(const std::set<std::string>& forGood) const = 0;  // any of these
    virtual Observable<>& OnChange() = 0;  // prices are there, or something is under way or no longer
    virtual void InitiatePurchase(const std::string& productId) = 0;
    virtual Task<RestoreResult> RestorePurchases() = 0;      // what the player has bought and this game lacks
    virtual void SetPaymentProcessor(PaymentType type) = 0;  // for purchases from now on
    virtual bool TakesCards() const = 0;                     // for anything that it sells
};

ENUM(ProductType, Consumable, NonConsumable, Subscription);

// One product for real money.
class IInAppPurchase {
public:
    virtual std::string ProductID() const = 0;
    virtual ::ProductType ProductType() const = 0;
    virtual std::string Title() const = 0;
    virtual bool IsForSale() const { return true; }  // asked when the purchase begins: an offer may be over by then
    // What of it one has for good, by name. While one product with it is under way, no other can be ordered.
    virtual std::set<std::string> ForGood() const { return {}; }
    // What is bought where the product alone doesn't say it: which look, which box. Asked when the purchase begins and
    // kept on disk until it ends, since a payment may arrive after a restart.
    virtual std::string Purpose() const { return {}; }
    virtual bool TryApplyPurchase(const std::string& purpose) = 0;  // gives it; false: it can't be given now
};

// A catalogue.
class IInAppSource {
public:
    virtual std::vector<Ref<IInAppPurchase>> InAppPurchases() const = 0;
    virtual Ref<IInAppPurchase> GetInAppPurchase(const std::string& productId) const = 0;  // or none
    virtual void RestorePurchases(const std::function<void(const std::string& productId)>& onPurchaseRestored) = 0;
};

ENUM(GrantResult, Refused, Given, Saved);

// The game's say in whatever is bought.
class IPurchaseProcessor {
public:
    virtual bool IsAvailable() const = 0;  // a purchase may begin, and a delivered one be given
    virtual bool IsTransactionCompleted(const std::string& transactionId) const = 0;
    // Runs `give` and notes the transaction, both in the same save.
    virtual GrantResult Grant(const std::string& transactionId, const std::function<bool()>& give) = 0;
    virtual bool Save() = 0;  // whether all that was given is on disk now
};
