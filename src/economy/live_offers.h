#pragma once
#include <optional>
#include <set>

#include "collection/chest_config.h"
#include "core/localization/localizable_text.h"
#include "economy/managers.h"
#include "engine/content/content.h"
#include "engine/draw/sprite.h"

// Live offers as their service describes them. A `unnyId` is the service's own name for a thing.
namespace Balancy {

class DefaultProfile;

// Cards and chests of one purchase: they are opened together.
struct Winnings {
    std::vector<std::pair<::CardId, int>> cards;
    std::vector<ChestType> chests;
};

// ---- what an offer gives

class Item : public Object {
public:
    std::string unnyId;
    FIELDS(unnyId);
    virtual bool IsRestorable() const { return false; }          // one has it for good,
    virtual std::string_view NameForGood() const { return {}; }  // by this name
    virtual bool IsAlreadyPurchased() const { return false; }
    virtual void Apply(int amount, Winnings& won) const = 0;
};
class GemsItem : public Item {
public:
    void Apply(int amount, Winnings& won) const override;
};
class CardItem : public Item {
public:
    ::CardId CardId{};
    MORE_FIELDS(Item, CardId);
    void Apply(int amount, Winnings& won) const override;
};
class ChestItem : public Item {
public:
    ChestType ChestId{};
    MORE_FIELDS(Item, ChestId);
    void Apply(int amount, Winnings& won) const override;
};
class RestorableItem : public Item {
public:
    bool IsRestorable() const final { return true; }
};
class FinancialManagerItem : public RestorableItem {
public:
    FinancialManagerType FinancialManagerId{};
    MORE_FIELDS(Item, FinancialManagerId);
    bool IsAlreadyPurchased() const override;
    std::string_view NameForGood() const override { return NameOf(FinancialManagerId); }
    void Apply(int amount, Winnings& won) const override;
};
class IdleManagerItem : public RestorableItem {
public:
    IdleManagerType IdleManagerId{};
    MORE_FIELDS(Item, IdleManagerId);
    bool IsAlreadyPurchased() const override;
    std::string_view NameForGood() const override { return NameOf(IdleManagerId); }
    void Apply(int amount, Winnings& won) const override;
};
ENUM(NonConsumable, NoAds);
class NonConsumableItem : public RestorableItem {
public:
    NonConsumable NonConsumableId{};
    MORE_FIELDS(Item, NonConsumableId);
    bool IsAlreadyPurchased() const override;
    std::string_view NameForGood() const override { return NameOf(NonConsumableId); }
    void Apply(int amount, Winnings& won) const override;
};

struct ItemWithAmount {
    Ref<Balancy::Item> Item;
    int Count = 0;
    FIELDS(Item, Count);
    int SafeCount() const { return std::max(Count, 1); }
};

struct Reward {
    std::vector<ItemWithAmount> Items;
    FIELDS(Items);
    std::set<std::string> ForGood() const;  // by name, what one has for good
    bool MakesSense() const;                // not when it is empty, or the player has all of that
    bool HasOwned() const;                  // he has some of it: it costs as much, and gives less than it says
    int Gems() const;
    void Apply(bool withConsumables) const;
};

// ---- what it costs, and when it comes

struct Product {
    std::string ProductId;
    double Price = 0;
    FIELDS(ProductId, Price);
};
struct Price {
    std::vector<ItemWithAmount> Items;
    std::optional<Balancy::Product> Product;  // for real money
    FIELDS(Items, Product);
    int Gems() const;
};
struct StoreItem {
    std::string unnyId;
    Balancy::Reward Reward;
    Balancy::Price Price;
    FIELDS(unnyId, Reward, Price);
};

// A number of the profile, such as "Info.MaxCenter"; a yes counts as 1.
struct Condition {
    std::string property;
    int atLeast = INT_MIN, atMost = INT_MAX;
    FIELDS(property, atLeast, atMost);
    void OnRead() const;
    bool Holds(const DefaultProfile& profile) const;
};
struct Schedule {
    std::vector<Condition> Conditions;
    double DurationInHours = 24, RestInDays = 0;
    FIELDS(Conditions, DurationInHours, RestInDays);
};

struct NameOfOffer {
    std::string Key;
    FIELDS(Key);
};
struct Offer {
    std::string unnyId;
    NameOfOffer Name;
    LocalizableText TitleKey;
    std::string Title;                     // where that has no text
    Address<::Sprite> Sprite, MiniSprite;  // the second may be none
    int FakeValue = 0;                     // how much less it costs than its parts, in per cent
    int HowManyTimesShowPopup = 0;
    std::string HideProducts;  // of the store, while it lasts
    bool CanBeOfferedMultipleTimes = false;
    std::optional<Product> OriginalPrice;
    Balancy::StoreItem StoreItem;
    Balancy::Schedule Schedule;
    FIELDS(unnyId, Name, TitleKey, Title, Sprite, MiniSprite, FakeValue, HowManyTimesShowPopup, HideProducts,
           CanBeOfferedMultipleTimes, OriginalPrice, StoreItem, Schedule);
    std::string LocalizedTitle() const;
    bool Hides(std::string_view productId) const;
};

// The first one whose conditions hold says how many ads a player gets.
struct Segment {
    std::string Name;
    std::vector<Condition> Conditions;
    std::string Offer;  // that runs meanwhile; none: whatever does
    FIELDS(Name, Conditions, Offer);
};

}  // namespace Balancy

class LiveOffersContent : public Asset {
public:
    int mostAtOnce = 1;
    double restBetweenInHours = 0;  // from the begin of one to that of the next
    std::vector<Balancy::Offer> offers;
    std::vector<Balancy::Segment> segments;
    FIELDS(mostAtOnce, restBetweenInHours, offers, segments);
};
