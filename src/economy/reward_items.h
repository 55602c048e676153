/*
 * Defines rewards as pairs: a settings component from the blueprint says what to give, and a
 * controller on the entity gives it. ItemController joins the two when the entity is created, and
 * from then on answers for the item's picture and name. Subclasses add a priority and a Grant.
 * Screens reach the controllers through small interfaces, so that they can ask for a rarity, an
 * opened picture or the contents without knowing the class.
 */
#pragma once
#include "collection/card_id.h"
#include "collection/staff_skin.h"
#include "core/library/item_amounts.h"
#include "economy/price.h"
#include "economy/time_skips.h"
#include "engine/draw/sprite.h"
#include "services/item_tracker.h"

// What screens ask a reward for.
class IVisualItem {
public:
    virtual const Address<Template>& Visuals() const = 0;  // an element that shows the item
protected:
    // Protected, so an item can't be deleted through a pointer to this interface.
    ~IVisualItem() = default;
};
class IIconItem : public IVisualItem {
public:
    virtual const Address<Sprite>& Icon() const = 0;
};
class IOpenedIconItem {
public:
    virtual const Address<Template>& OpenedVisuals() const = 0;
    virtual const Address<Sprite>& OpenedIcon() const = 0;

protected:
    ~IOpenedIconItem() = default;
};
// Lets a screen treat random and certain cards alike: the first take the rarity from their
// settings, the second look it up in the card collection.
class ICardItem {
public:
    virtual ::Rarity Rarity() const = 0;

protected:
    ~ICardItem() = default;
};
class IContainerItem {
public:
    virtual const std::vector<Utilities::ItemInstanceData>& Rewards() const = 0;

protected:
    ~IContainerItem() = default;
};

// Subclasses name this class in MORE_FIELDS, which puts their own fields beside these two.
class ItemSettings : public Utilities::Component {
public:
    Address<Template> visuals;
    Address<Sprite> icon;
    FIELDS(visuals, icon);
};

// A reward that designers put into passes, quests and containers. Its class gives it, its blueprint says what exactly.
template <class Settings_>
class ItemController : public Utilities::EntityController,
                       public Utilities::IItem,
                       public Utilities::IAnalyticsItem,
                       public IIconItem {
public:
    // Valid only after OnCreate, which fills the reference; the same goes for Visuals and Icon.
    const Settings_& Settings() const { return *settings; }
    const Address<Template>& Visuals() const override { return settings->visuals; }
    const Address<Sprite>& Icon() const override { return settings->icon; }
    // The name comes from the blueprint and not from the settings, so the error below can use it
    // when there are none.
    std::string ID() const override { return Entity()->Blueprint().Config()->Name(); }
    void OnCreate() override {
        // A blueprint without the matching settings fails here, at creation, so that later calls
        // needn't check. A subclass that overrides OnCreate has to call this one before it reads
        // Settings.
        settings = Entity()->template GetBlueprintComponent<Settings_>();
        if (!settings) throw Error("The item '{}' needs {}.", ID(), TypeName<Settings_>());
    }

private:
    Ref<Settings_> settings;
};

class CurrencyItemSettings : public ItemSettings {
public:
    ::Currency currency{};
    MORE_FIELDS(ItemSettings, currency);
};
class CurrencyItemController : public ItemController<CurrencyItemSettings> {
public:
    // Any currency but gems counts as cash, here and in Grant.
    int Priority() const override { return Settings().currency == Currency::Gems ? 500 : 499; }
    void Grant(int amount) override;
};

// Shards of any card of a rarity.
class CardItemSettings : public ItemSettings {
public:
    ::Rarity rarity = ::Rarity::Common;
    MORE_FIELDS(ItemSettings, rarity);
};
class CardItemController : public ItemController<CardItemSettings>, public ICardItem {
public:
    ::Rarity Rarity() const override { return Settings().rarity; }
    // Starts at 300 and rises with the number of the rarity: a value of 2 gives 302.
    int Priority() const override { return 300 + int(Rarity()); }
    void Grant(int amount) override;
};

class ConcreteCardItemSettings : public ItemSettings {
public:
    CardId card{};
    MORE_FIELDS(ItemSettings, card);
};
class ConcreteCardItemController : public ItemController<ConcreteCardItemSettings>, public ICardItem {
public:
    ::Rarity Rarity() const override;
    // Starts at 400, so card number 7 gives 407. Numbers from 99 on would reach the 499 of cash.
    int Priority() const override { return 400 + int(Settings().card); }
    void Grant(int amount) override;
};

// Hours of cash, or of cures.
class TimeSkipItemSettings : public ItemSettings {
public:
    Ref<BaseTimeSkipConfig> config;
    MORE_FIELDS(ItemSettings, config);
};
class TimeSkipItemController : public ItemController<TimeSkipItemSettings> {
public:
    int Priority() const override { return As<CashTimeSkipConfig>(Settings().config) ? 252 : 251; }
    void Grant(int) override;
};

// A look for the staff, or something else for who has it.
class SkinItemSettings : public ItemSettings {
public:
    StaffSkin staffSkin{};
    // Granted in the amount below when the look is already unlocked.
    Utilities::Blueprint alternativeReward;
    int alternativeRewardAmount = 0;
    MORE_FIELDS(ItemSettings, staffSkin, alternativeReward, alternativeRewardAmount);
};
class SkinItemController : public ItemController<SkinItemSettings> {
public:
    // The look's own number, with no base added as for cards or points.
    int Priority() const override { return int(Settings().staffSkin); }
    void Grant(int amount) override;
};

// Points for the ladder of the day's or the week's quests.
ENUM(BattlePassID, Daily, Weekly);
class BattlePassPointsSettings : public ItemSettings {
public:
    BattlePassID id{};
    MORE_FIELDS(ItemSettings, id);
};
class BattlePassPointsItemController : public ItemController<BattlePassPointsSettings> {
public:
    // The base of 200 lies between the 100 of the month's points and the 251 of time skips.
    int Priority() const override { return 200 + int(Settings().id); }
    void Grant(int amount) override;
};

// Points for the pass of the month; nothing between two of them.
class SkinablePassPointsSettings : public ItemSettings {};
class SkinablePassPointsItemController : public ItemController<SkinablePassPointsSettings> {
public:
    int Priority() const override { return 100; }
    void Grant(int amount) override;
};

// Several rewards in one.
class ItemContainerSettings : public ItemSettings {
public:
    // What the blueprint lists; the controller makes an instance of each entry, and those are what
    // gets granted.
    std::vector<Utilities::ItemData> rewards;
    Address<Template> openedVisuals;
    Address<Sprite> openedIcon;
    MORE_FIELDS(ItemSettings, rewards, openedVisuals, openedIcon);
};
class ItemContainerController : public ItemController<ItemContainerSettings>,
                                public IOpenedIconItem,
                                public IContainerItem {
public:
    void OnCreate() override;
    const std::vector<Utilities::ItemInstanceData>& Rewards() const override { return rewards; }
    const Address<Template>& OpenedVisuals() const override { return Settings().openedVisuals; }
    const Address<Sprite>& OpenedIcon() const override { return Settings().openedIcon; }
    // Above the 500 of gems, the highest fixed number among the other items.
    int Priority() const override { return 1000; }
    void Grant(int amount) override;  // all of them, so many times

private:
    // Made once in OnCreate, in the order of the settings, so screens are shown the same instances
    // that Grant pays out. Empty until then.
    std::vector<Utilities::ItemInstanceData> rewards;
};

// Tells analytics which containers came from where.
class MorlowAnalyticsItemTracker : public AnalyticsItemTracker {
    void SendMessage(const IAnalyticsItemSource& source, const Utilities::IAnalyticsItem& item, int delta) override;
};
