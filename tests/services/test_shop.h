#pragma once
#include "services/purchasing.h"

// A shop without goods. A test says what it sells, and what happens then.
struct TestShop : Object, IPurchasing {
    Subject<> onChange;
    ProductData GetProductData(const std::string&) override { return {}; }
    bool IsUnderWay(const std::string&) override { return false; }
    bool IsOrdered(const std::set<std::string>&) const override { return false; }
    Observable<>& OnChange() override { return onChange; }
    void InitiatePurchase(const std::string&) override {}
    Task<RestoreResult> RestorePurchases() override { co_return RestoreResult(); }
    void SetPaymentProcessor(PaymentType) override {}
    bool TakesCards() const override { return true; }
};
