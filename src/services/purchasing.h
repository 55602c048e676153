#pragma once
#include "services/purchasing_events.h"

// The shop for real money, as buttons see it: registered in the `ServicesRegistry` by whoever connects one. Without it
// nothing has a price, and nothing can be bought.
struct IPurchasing {
    virtual ProductData GetProductData(const std::string& productId) = 0;
    virtual void InitiatePurchase(const std::string& productId) = 0;
};
