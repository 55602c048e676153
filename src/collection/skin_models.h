#pragma once
#include "app/time/timer.h"
#include "collection/staff_skin.h"
#include "core/ecs/component.h"
#include "progression/tutorial_type.h"

class SkinsMechanicController;

// The three ways to buy looks: an offer for money, two looks in a window for gems, and a suitcase with a surprise.

// ---- settings

struct Discount {
    float priceFactor = 1, weight = 1;
    FIELDS(priceFactor, weight);
    int DiscountInPercents() const { return int(std::nearbyint((1 - priceFactor) * 100)); }
};

struct SkinsShowcaseSettings {
    float rerollPeriodInDays = 7;
    std::vector<int> gemsRerollCost{100, 200, 300};  // of each redraw within a period
    std::vector<Discount> discounts;                 // of the left slot
    int rareCost = 790, epicCost = 1690, legendaryCost = 3590;
    FIELDS(rerollPeriodInDays, gemsRerollCost, discounts, rareCost, epicCost, legendaryCost);
    int GetCostForRarity(StaffSkinRarity rarity) const;
    TimeSpan RerollInterval() const;
};

struct SkinsChestSettings {
    std::vector<int> costs{500, 750, 1000, 1250, 1500};  // the last one for ever
    int AlternativeRewardGems = 1000;                    // when there is no look left
    FIELDS(costs, AlternativeRewardGems);
};

struct SkinsOfferSettings {
    AuxiliaryTutorialType starterTutorial{};  // after it the offers begin
    float starterDelayInHours = 0, starterDurationInHours = 0, dailyOfferDelayInHours = 0;
    StaffSkin starterSkin = StaffSkin::Orderly_BritishGuardian;
    FIELDS(starterTutorial, starterDelayInHours, starterSkin, starterDurationInHours, dailyOfferDelayInHours);
};

class SkinsMechanicSettingsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(SkinsMechanicSettingsComponent);
    FIELDS(showcaseSettings, chestSettings, offerSettings);
    SkinsShowcaseSettings showcaseSettings;
    SkinsChestSettings chestSettings;
    SkinsOfferSettings offerSettings;
};

// ---- what is saved

ENUM_OF(SkinOfferMode, int8_t, NotResolved, WaitingStarter, Starter, WaitingDaily, Daily, NoSkinsLeft);

class SkinOfferData : public IBinarySerializable {
public:
    TYPE_ALIAS(SkinOfferData);
    SAVED(mode, finishTime, dailySkinId);
    SkinOfferMode mode{};
    DateTime finishTime;  // none: nothing runs
    StaffSkin dailySkinId{};
};

// A slot of the window.
class SkinShowcaseData : public IBinarySerializable {
public:
    TYPE_ALIAS(SkinShowcaseData);
    SAVED(skinId, discountMode);
    StaffSkin skinId{};        // `Default`: it is empty
    int8_t discountMode = -1;  // in the settings; -1: none
    bool IsAvailable() const { return skinId != StaffSkin::Default; }
};

class SkinsShowcaseData : public IBinarySerializable {
public:
    TYPE_ALIAS(SkinsShowcaseData);
    SAVED(left, right, nextRollTime, rerollsPerformed);
    Ref<SkinShowcaseData> left = Make<SkinShowcaseData>(), right = Make<SkinShowcaseData>();
    DateTime nextRollTime;
    uint8_t rerollsPerformed = 0;  // paid ones, since the last timed one
};

class SkinChestData : public IBinarySerializable {
public:
    TYPE_ALIAS(SkinChestData);
    SAVED(chestsPurchased);
    uint16_t chestsPurchased = 0;
};

class SkinsMechanicStatusComponent : public Component {
public:
    TYPE_ALIAS(SkinsMechanicStatusComponent);
    SAVED(offerData, showcaseData, chestData);
    Ref<SkinOfferData> offerData = Make<SkinOfferData>();
    Ref<SkinsShowcaseData> showcaseData = Make<SkinsShowcaseData>();
    Ref<SkinChestData> chestData = Make<SkinChestData>();
};

// ---- the models

class SkinObtainModel : public Object {
public:
    const Reactive<bool>& IsActive() const { return isActive; }  // there is something to buy
    Observable<>& Changed() { return changed; }
    virtual void Initialize() = 0;
    virtual void Disable() = 0;
    SkinObtainModel(SkinsMechanicController& mechanic, Ref<SkinsMechanicSettingsComponent> settings,
                    Ref<SkinsMechanicStatusComponent> status)
        : mechanic(mechanic), settings(std::move(settings)), status(std::move(status)) {}

protected:
    Weak<SkinsMechanicController> mechanic;
    Ref<SkinsMechanicSettingsComponent> settings;
    Ref<SkinsMechanicStatusComponent> status;
    Reactive<bool> isActive;
    Subject<> changed;
};

// One look for money at a time: first one that all get, then another every day or two.
//   NotResolved -> WaitingStarter -> Starter -> WaitingDaily -> Daily -> Daily ... -> NoSkinsLeft
class SkinOfferModel : public SkinObtainModel {
public:
    using SkinObtainModel::SkinObtainModel;
    void Initialize() override;
    void Disable() override;

    SkinOfferMode Mode() const { return status->offerData->mode; }
    const Ref<SimpleTimer>& Timer() const { return timer; }  // until the mode ends; none: it doesn't by itself
    StaffSkin SkinId() const;                                // on offer now, or `Default`
    StaffSkinRarity SkinRarity() const;  // of the product that sells it: `Regular` for the first one
    bool IsPurchasingAvailable() const;
    // Gives a look that was paid for, also when another is on offer by now. False: there is no such look, or he has it.
    bool PurchaseSkin(StaffSkin skin);

private:
    void SetState(SkinOfferMode mode);
    void Enter(bool isNew);
    void WaitFor(SkinOfferMode next, float hours);
    void RunUntilFinish(SkinOfferMode next);
    void RerollDailySkin();
    void OnUnlocked(StaffSkin skin);

    Ref<SimpleTimer> timer;
    Subscription afterLesson, unlocks;
};

// Two looks for gems. They change for everybody at the same moment, or at once for who pays for it.
class SkinShowcaseModel : public SkinObtainModel {
public:
    using SkinObtainModel::SkinObtainModel;
    void Initialize() override;
    void Disable() override;

    struct Slot {
        StaffSkin skinId{};
        int actualCost = 0, regularCost = 0, discountPercents = 0;
        bool IsAvailable() const { return skinId != StaffSkin::Default; }
        bool operator==(const Slot&) const = default;
    };
    Slot Left() const { return WithPrices(*status->showcaseData->left); }
    Slot Right() const { return WithPrices(*status->showcaseData->right); }
    const Ref<SimpleTimer>& RerollTimer() const { return rerollTimer; }

    bool IsRerollAvailable() const;
    int RerollCost() const;
    int RerollsPerformed() const { return status->showcaseData->rerollsPerformed; }
    int RerollsCap() const { return int(Settings().gemsRerollCost.size()); }
    void RerollByPlayer();
    void PurchaseSkin(const Slot& slot);

private:
    const SkinsShowcaseSettings& Settings() const { return settings->showcaseSettings; }
    Slot WithPrices(const SkinShowcaseData& data) const;
    DateTime NextRoll() const;
    void OnRerollTimer();
    void RerollByTimeout();
    void RerollSkins();
    void RunTimer();

    Ref<SimpleTimer> rerollTimer;
    Subscription unlocks;
};

// A random look for gems, dearer each time.
class SkinChestModel : public SkinObtainModel {
public:
    using SkinObtainModel::SkinObtainModel;
    void Initialize() override;
    void Disable() override { unlocks.End(); }

    int GetCost() const;
    int MaxCost() const { return settings->chestSettings.costs.back(); }
    int GetDiscountPercents() const;
    int DiscountsLeft() const;  // chests that cost less than `MaxCost`
    int AlternativeRewardGems() const { return settings->chestSettings.AlternativeRewardGems; }  // in place of a look
    void PurchaseSkin();

private:
    Subscription unlocks;
};
