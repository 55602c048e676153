#pragma once
#include "economy/balancy.h"

// Somebody has paid for an offer.
struct OfferPayment {
    std::string productId, storeItem;
    FIELDS(productId, storeItem);
    bool operator==(const OfferPayment&) const = default;
};

// What live offers sell for real money. The purpose of such a product is the store item of its offer.
class LiveOfferProducts final : public Object, public IInAppSource {
public:
    std::vector<OfferPayment> payments;  // in all games; the service of the offers keeps them
    void Open(const std::vector<std::string>& productIds, Ref<IOfferProcessor> game);
    Observable<>& OnPaid() { return onPaid; }

    std::vector<Ref<IInAppPurchase>> InAppPurchases() const override { return products; }
    Ref<IInAppPurchase> GetInAppPurchase(const std::string& productId) const override;
    void RestorePurchases(const std::function<void(const std::string& productId)>& onPurchaseRestored) override;

    const Balancy::Offer* OfferOf(std::string_view productId) const;        // whether it runs or not; or none
    Ref<BalancyOfferData> ActiveOfferOf(std::string_view productId) const;  // none: it can't be bought now
    std::string NextStoreItem(const Balancy::Offer& offer) const;           // for the next time that it runs
    bool TryApplyPurchase(const std::string& productId, const std::string& storeItem);

private:
    std::vector<Ref<IInAppPurchase>> products;
    Ref<IOfferProcessor> game;
    Subject<> onPaid;
};
