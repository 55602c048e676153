#pragma once
#include "engine/flow/fwd.h"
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
    virtual void InitiatePurchase(const std::string& productId) = 0;
    virtual Task<RestoreResult> RestorePurchases() = 0;  // what the player has bought and this game lacks
    virtual void SetPaymentProcessor(PaymentType type) = 0;  // for purchases from now on
};
