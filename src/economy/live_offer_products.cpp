/*
 * Lets the shop sell live offers as in-app products. There is one product per id, and it looks its
 * offer up anew at each question, so it follows the offers as they come and go. A purchase copies
 * the offer, gives the copy the store item that was paid for, hands it to the processor and notes
 * the payment; restoring goes through these notes again. Open has to come first, since it sets the
 * processor that the other steps ask.
 */
#include "economy/live_offer_products.h"

#include "economy/delivery.h"
#include "engine/base/log.h"

namespace {

class LiveOfferProduct final : public Object, public IInAppPurchase {
public:
    LiveOfferProduct(std::string productId, LiveOfferProducts& all) : productId(std::move(productId)), all(all) {}
    std::string ProductID() const override { return productId; }
    ::ProductType ProductType() const override { return ::ProductType::Consumable; }
    std::string Title() const override {
        // The title is found for an offer that isn't running too; without any offer the id stands
        // in.
        const Balancy::Offer* offer = all->OfferOf(productId);
        return offer ? offer->LocalizedTitle() : productId;
    }
    bool IsForSale() const override { return bool(all->ActiveOfferOf(productId)); }
    std::set<std::string> ForGood() const override {
        const Balancy::Offer* offer = all->OfferOf(productId);
        return offer ? offer->StoreItem.Reward.ForGood() : std::set<std::string>();
    }
    // Ask only while IsForSale holds: there is no active offer to name otherwise. The name comes
    // back to TryApplyPurchase as the purpose, which ties the payment to this run of the offer.
    std::string Purpose() const override { return all->ActiveOfferOf(productId)->Offer.StoreItem.unnyId; }
    bool TryApplyPurchase(const std::string& purpose) override { return all->TryApplyPurchase(productId, purpose); }

private:
    std::string productId;
    // Weak, because the owner holds its products: a strong reference back would keep both alive
    // forever.
    Weak<LiveOfferProducts> all;
};

}  // namespace

// Every id gets a product, whether an offer sells it yet or not. Products are appended, so a
// second call with the same ids would double them.
void LiveOfferProducts::Open(const std::vector<std::string>& productIds, Ref<IOfferProcessor> processor) {
    game = std::move(processor);
    for (const std::string& id : productIds) products.push_back(Make<LiveOfferProduct>(id, *this));
}

Ref<IInAppPurchase> LiveOfferProducts::GetInAppPurchase(const std::string& productId) const {
    auto found = std::ranges::find(products, productId, [](const auto& one) { return one->ProductID(); });
    return found == products.end() ? nullptr : *found;
}

// Offers without a real-money price are passed over. If several offers share a product, the first
// one counts.
const Balancy::Offer* LiveOfferProducts::OfferOf(std::string_view productId) const {
    for (const Balancy::Offer& offer : BalancyManager::AllOffers())
        if (const auto& product = offer.StoreItem.Price.Product; product && product->ProductId == productId)
            return &offer;
    return nullptr;
}

// An offer whose store item is already bought no longer counts as active, so it can't be bought
// twice in one run.
Ref<BalancyOfferData> LiveOfferProducts::ActiveOfferOf(std::string_view productId) const {
    for (const Ref<BalancyOfferData>& data : BalancyManager::Offers())
        if (data->InApp && data->InApp->ProductID() == productId && data->IsActive() &&
            !game->IsPurchased(data->Offer.StoreItem.unnyId))
            return data;
    return nullptr;
}

// Who buys a store item twice gets only what one has for good: each time has its own.
std::string LiveOfferProducts::NextStoreItem(const Balancy::Offer& offer) const {
    // For "gift_[round]" with gift_1 and gift_2 already bought, the result is gift_3. The 7 below
    // is the length of the marker. A name without the marker is the same each time.
    const std::string& authored = offer.StoreItem.unnyId;
    size_t round = authored.find("[round]");
    if (round == authored.npos) return authored;
    for (int number = 1;; number++)
        if (std::string item = std::string(authored).replace(round, 7, std::to_string(number));
            !game->IsPurchased(item))
            return item;
}

// Also when the offer is over by now.
bool LiveOfferProducts::TryApplyPurchase(const std::string& productId, const std::string& storeItem) {
    // False means that nothing was applied. A product that no offer sells is an error instead, but
    // that can only be told once the offers are there.
    if (!BalancyManager::IsReady()) return false;
    const Balancy::Offer* authored = OfferOf(productId);
    if (!authored) throw Error("No live offer sells '{}'.", productId);
    // A copy, because the store item is renamed for this purchase and the authored offer must keep
    // its marker.
    Balancy::Offer offer = *authored;
    // A payment without a purpose takes the next free name.
    offer.StoreItem.unnyId = storeItem.empty() ? NextStoreItem(offer) : storeItem;
    if (!game->TryApplyOffer(offer)) return false;
    if (!Delivery::IsWhole()) return true;  // the rest comes with this payment, and is nothing to restore
    // The same product and store item are noted once, however often the payment is applied.
    // Another round has another store item and gets its own entry.
    if (OfferPayment payment{productId, offer.StoreItem.unnyId}; !std::ranges::count(payments, payment))
        payments.push_back(payment);
    // Published after the payment is in the list, so that listeners find it there.
    onPaid.Publish();
    return true;
}

void LiveOfferProducts::RestorePurchases(const std::function<void(const std::string&)>& onPurchaseRestored) {
    // Payments whose offer no longer exists are passed over but stay in the list.
    for (const OfferPayment& payment : payments)
        if (const Balancy::Offer* authored = OfferOf(payment.productId)) {
            Balancy::Offer offer = *authored;
            // The name noted at the payment, not the next free one: it says which round was
            // bought.
            offer.StoreItem.unnyId = payment.storeItem;
            Guard("an offer that is restored", std::source_location::current(), [&] {
                // An id is reported once per payment that was restored, so it can come more than
                // once after several rounds.
                if (game->TryRestoreOffer(offer)) onPurchaseRestored(payment.productId);
            });
        }
}
