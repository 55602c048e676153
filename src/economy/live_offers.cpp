/*
 * Turns the items of an offer into what the player gets, and answers what is asked about an offer
 * beforehand. Reward::Apply goes through the items: gems, managers and the removal of ads go to
 * their controllers as parts of a delivery, while cards and chests gather in a Winnings that is
 * handed over once at the end. Whether something is already owned is read from the controllers,
 * not from a record of payments.
 */
#include "economy/live_offers.h"

#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "core/util/texts.h"
#include "economy/ads_controller.h"
#include "economy/delivery.h"
#include "economy/money.h"
#include "economy/player_profile.h"
#include "services/dev_to_dev.h"

namespace Balancy {

// ---- what an offer gives

void GemsItem::Apply(int amount, Winnings&) const {
    Delivery::Part([amount] { Game::GemsController->AddGems(amount, CurrencyAccrualType::Bought); });
}

void CardItem::Apply(int amount, Winnings& won) const {
    // A card item without a card adds nothing.
    if (CardId != ::CardId::None) won.cards.emplace_back(CardId, amount);
}

// One entry per chest: an amount of 3 adds the same type three times.
void ChestItem::Apply(int amount, Winnings& won) const { won.chests.insert(won.chests.end(), size_t(amount), ChestId); }

bool FinancialManagerItem::IsAlreadyPurchased() const { return Game::MasterOfCoins->HasManager(FinancialManagerId); }
// The amount is ignored, here and for the other things one has for good: they can't be owned
// twice.
void FinancialManagerItem::Apply(int, Winnings&) const {
    Delivery::Part([this] { Game::MasterOfCoins->PurchaseFinancialManager(FinancialManagerId); });
}

bool IdleManagerItem::IsAlreadyPurchased() const { return Game::IdleManagersController->HasManager(IdleManagerId); }
void IdleManagerItem::Apply(int, Winnings&) const {
    Delivery::Part([this] { Game::IdleManagersController->PurchaseIdleManager(IdleManagerId); });
}

// Doesn't look at NonConsumableId, as NoAds is its only value. Another value would need a branch
// here and in Apply.
bool NonConsumableItem::IsAlreadyPurchased() const { return Game::AdsController->HasNoAds(); }
void NonConsumableItem::Apply(int, Winnings&) const {
    Delivery::Part([] { Game::AdsController->PurchaseNoAds(); });
}

std::set<std::string> Reward::ForGood() const {
    std::set<std::string> names;
    for (const ItemWithAmount& one : Items)
        if (one.Item->IsRestorable()) names.emplace(one.Item->NameForGood());
    return names;
}

// Gems alone make sense, and so do two managers of whom one is missing. Gems with a manager who is
// already there don't: once something is for good, at least one such thing must be new.
bool Reward::MakesSense() const {
    auto isForGood = [](const ItemWithAmount& one) { return one.Item->IsRestorable(); };
    auto isMissing = [&](const ItemWithAmount& one) { return isForGood(one) && !one.Item->IsAlreadyPurchased(); };
    return !Items.empty() && (std::ranges::none_of(Items, isForGood) || std::ranges::any_of(Items, isMissing));
}

bool Reward::HasOwned() const {
    return std::ranges::any_of(Items, [](const ItemWithAmount& one) { return one.Item->IsAlreadyPurchased(); });
}

// Without consumables only the things for good are applied. Cards and chests aren't among them, so
// the winnings then stay empty and the last step is skipped.
void Reward::Apply(bool withConsumables) const {
    Winnings won;
    for (const ItemWithAmount& one : Items)
        if (withConsumables || one.Item->IsRestorable()) one.Item->Apply(one.SafeCount(), won);
    if (!won.cards.empty() || !won.chests.empty()) Game::Chests->AddShardsAndChests(won.cards, won.chests);
}

// Counts as Apply does, with at least 1 per item: gem items of 100 and 0 make 101.
static int GemsAmong(const std::vector<ItemWithAmount>& items) {
    int gems = 0;
    for (const ItemWithAmount& one : items)
        if (As<GemsItem>(one.Item)) gems += one.SafeCount();
    return gems;
}
int Reward::Gems() const { return GemsAmong(Items); }
int Price::Gems() const { return GemsAmong(Items); }

// ---- when it comes

void Condition::OnRead() const { DefaultProfile().Value(property); }

bool Condition::Holds(const DefaultProfile& profile) const {
    double value = profile.Value(property);
    // Both ends belong to the range: from 3 to 5 holds for 3 and 5, not for 6. A bound left at its
    // default leaves that side open to any int.
    return value >= atLeast && value <= atMost;
}

std::string Offer::LocalizedTitle() const {
    std::string title = TitleKey.Localize();
    // A missing translation shows as an empty text or as the key itself; the plain title is used
    // then.
    return title.empty() || title == TitleKey.LocalizationKey() ? Title : title;
}

// Whole names only: one may be a part of another.
bool Offer::Hides(std::string_view productId) const {
    std::string_view left = HideProducts;
    while (!left.empty()) {
        // The last name has no separator after it, so its end is the end of the list.
        size_t end = std::min(left.find_first_of(" ,;"), left.size());
        // In "a, b" the comma and the space leave an empty piece between them. It is skipped, so
        // an empty id never matches.
        if (end > 0 && left.substr(0, end) == productId) return true;
        // Steps over the separator too, but not beyond the end, where remove_prefix would be
        // undefined.
        left.remove_prefix(std::min(end + 1, left.size()));
    }
    return false;
}

}  // namespace Balancy
