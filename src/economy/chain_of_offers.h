#pragma once
#include <map>

#include "app/saves/versions.h"
#include "app/time/timer.h"
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "core/localization/localizable_text.h"
#include "core/state_machines/states.h"
#include "core/util/big_number.h"
#include "economy/chain_skin.h"
#include "economy/in_apps.h"
#include "economy/offer_rewards.h"
#include "economy/offer_triggers.h"
#include "economy/price.h"
#include "world/center_type.h"

// A chain of boxes, for some days: each opens the next, and some count towards one more reward.

class ChainOfferInstance;
class ChainOfOffersScope;

// ---- what a box costs

class PriceImplementation : public Object {};
class FreePrice : public PriceImplementation {
public:
    FIELDS();
};
class AdPrice : public PriceImplementation {
public:
    FIELDS();
};
class CurrencyPrice : public PriceImplementation {
public:
    ::Currency currency{};
    BigNumber amount;
    FIELDS(currency, amount);
    CostInfo Cost() const { return {currency, amount.AsInt()}; }
};

// One product for all boxes that cost as much: its purpose says which one was bought.
class ChainOfOffersPurchaseConfig : public InAppPurchaseConfig {
public:
    bool IsActive() const override { return false; }  // the store has no place for it
    std::string Purpose() const override;

private:
    bool InnerTryApplyPurchase(const std::string& purpose) override;
};
class InAppPrice : public PriceImplementation {
public:
    Ref<ChainOfOffersPurchaseConfig> purchaseConfig;
    FIELDS(purchaseConfig);
};

// ---- how long a chain lasts

class OfferCompletion : public Object {
public:
    virtual double GetDurationInSeconds() const = 0;  // if it begins now
};
class HoursCompletion : public OfferCompletion {
public:
    float hours = 24;
    FIELDS(hours);
    double GetDurationInSeconds() const override { return hours * 3600; }
};
class DateCompletion : public OfferCompletion {  // up to the midnight with which that day begins
public:
    int month = 1, day = 1;
    FIELDS(month, day);
    double GetDurationInSeconds() const override;
};
class DayOfWeekCompletion : public OfferCompletion {  // the same; on that day itself, until a week later
public:
    DayOfWeek day{};
    FIELDS(day);
    double GetDurationInSeconds() const override;
};
class EventCompletion : public OfferCompletion {  // as long as that event
public:
    CenterType EventCenterType = CenterType::Event1;
    FIELDS(EventCenterType);
    double GetDurationInSeconds() const override;
};

// ---- chains as designers write them

struct ChainOfOffersRewardConfig {  // one box
    bool additionalReward = false;  // counts towards that of the chain
    std::vector<Ref<GenericReward>> rewardList;
    Ref<PriceImplementation> price;  // none: it can't be bought
    FIELDS(additionalReward, rewardList, price);
};

// Saves know a chain by the name of its file.
class ChainOfOffersConfig : public Asset {
public:
    LocalizableText title, subTitle;
    bool enableAdditionalReward = false;
    Ref<GenericReward> additionalReward;
    std::vector<ChainOfOffersRewardConfig> rewards;  // the boxes, in their order
    ComplexTrigger triggers, repeatTrigger;          // begins; opens by itself once more
    bool restartable = false;
    Ref<OfferCompletion> completion;
    Ref<ChainOfOfferSkin> skin;  // none: that of the boxes
    FIELDS(title, subTitle, enableAdditionalReward, additionalReward, rewards, triggers, repeatTrigger, restartable,
           completion, skin);
    void OnLoaded() override;
    int NumberOfAdditionalRewards() const;
    bool EarnsAdditionalReward(int box) const;  // the last of those that count towards it
};

class ChainOfOffersConfigContainer : public Asset {
public:
    std::vector<Ref<ChainOfOffersConfig>> configs;
    FIELDS(configs);
};

// Of each container one chain runs at a time.
class ChainOfOffersSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(ChainOfOffersSettings);
    FIELDS(configsContainer, additionalContainers);
    Ref<ChainOfOffersConfigContainer> configsContainer;  // the one that players see
    std::vector<Ref<ChainOfOffersConfigContainer>> additionalContainers;
};

// ---- what is saved

class ChainOfferStatus : public Object {
public:
    SAVED(id, currentBlockIndex, additionalRewardProgress, IfExists(timer), started, finished, shown, finishTime,
          purchased, lastShownTime);
    int32_t id = 0, currentBlockIndex = 0, additionalRewardProgress = 0;
    Ref<SimpleTimer> timer;
    bool started = false, finished = false;
    bool shown = false;      // if not, it still opens by itself
    bool purchased = false;  // it ended with its last box
    DateTime finishTime, lastShownTime;
};

class ChainOfOffersStatus : public Component {
public:
    TYPE_ALIAS(ChainOfOffersStatus);
    void SaveBinary(BinaryWriter& writer) const override;
    void LoadBinary(BinaryReader& reader) override;
    const Ref<ChainOfferStatus>& GetOfferStatus(std::string_view chain);
    std::map<int32_t, Ref<ChainOfferStatus>> offers;
};

// ---- in the running game

// Whoever pays with an ad or real money says for which box. It is given also after a restart, in another hospital, and
// when its chain is over or has begun anew by then.
struct BoxOrder {
    Ref<ChainOfOffersConfig> chain;
    int box = 0;
    DateTime lastFinish;  // of the chain, before it began: tells this time from others
    std::string ToText() const;
    static std::optional<BoxOrder> FromText(const std::string& text);
    void Deliver() const;
};

class ChainOfferInstance : public Object {
public:
    ChainOfferInstance(Ref<ChainOfOffersConfig> config, Ref<ChainOfferStatus> status, ChainOfOffersScope& scope);
    void Load();
    void Unload();

    const ChainOfOffersConfig& Config() const { return *config; }
    int CurrentBlockIndex() const { return status->currentBlockIndex; }  // the next to open
    int AdditionalRewardProgress() const { return status->additionalRewardProgress; }
    const Ref<SimpleTimer>& Timer() const { return status->timer; }
    bool IsActive() const;
    bool EverShown() const { return status->shown; }
    DateTime FinishTime() const { return status->finishTime; }
    DateTime LastShownTime() const { return status->lastShownTime; }
    Observable<int>& OnBuyBlock() { return onBuyBlock; }  // the next one's index
    Observable<>& OnFinished() { return onFinished; }

    bool TryStart();
    bool TryShown();  // it opens by itself once more
    void OnShownFirstTime();
    void Finish(bool expired);

    // For nothing, cash or gems. False: it isn't its turn, there is too little, or it costs something else.
    bool TryBuy(int box);
    BoxOrder Order(int box) const { return {config, box, status->finishTime}; }
    bool TryDeliver(const BoxOrder& paid);  // false: it isn't its turn

private:
    void OpenCurrentBox();

    Ref<ChainOfOffersConfig> config;
    Ref<ChainOfferStatus> status;
    Weak<ChainOfOffersScope> scope;
    Subject<int> onBuyBlock;
    Subject<> onFinished;
    Subscription starts, repeats;
};

class ChainOfOffersScope : public Object {
public:
    ChainOfOffersScope(const ChainOfOffersConfigContainer& container, ChainOfOffersStatus& status);
    void Load();
    void Unload();
    const Reactive<Ref<ChainOfferInstance>>& ActiveOffer() const { return activeOffer; }
    const std::vector<Ref<ChainOfferInstance>>& Instances() const { return instances; }
    Ref<ChainOfferInstance> Find(std::string_view chain) const;

private:
    friend class ChainOfferInstance;
    std::vector<Ref<ChainOfferInstance>> instances;
    Reactive<Ref<ChainOfferInstance>> activeOffer;
};

// The chains of the game, or of an event: loaded while the player is there.
class ChainOfOffersController : public EntityController {
public:
    TYPE_ALIAS(ChainOfOffersController);
    static const Ref<ChainOfOffersController>& Current();  // the loaded one, or none
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override { Unload(); }
    void Load();
    void Unload();
    const Ref<ChainOfOffersScope>& MainOfferScope() const { return scopes.front(); }
    Ref<ChainOfferInstance> Find(std::string_view chain) const;  // in all scopes
    bool TryDeliver(const BoxOrder& paid);  // also while it isn't loaded; false: it isn't that box's turn here
    std::optional<BoxOrder> OrderOf(const ChainOfOffersPurchaseConfig& product) const;

private:
    std::vector<Ref<ChainOfOffersScope>> MakeScopes() const;

    Ref<ChainOfOffersSettings> settings;
    Ref<ChainOfOffersStatus> status;
    std::vector<Ref<ChainOfOffersScope>> scopes;  // none while it isn't loaded
};

// Loads the chains of the center that the player is in.
class SwitchChainOfOffersState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
