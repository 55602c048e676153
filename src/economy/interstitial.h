#pragma once
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "core/util/progress.h"
#include "economy/ad_action.h"
#include "economy/interstitial_message.h"
#include "economy/offer_conditions.h"
#include "economy/offer_rewards.h"
#include "engine/base/date.h"
#include "engine/flow/cancel.h"

ENUM(EInterstitialMode, None, Soft, Hard);  // how many of them a player gets
ENUM(EInterstitialState, None, BeforeAds, Watched, Rejected);

struct InterstitialModeSettings {
    EInterstitialMode mode{};
    int cooldownInSeconds = 180;
    FIELDS(mode, cooldownInSeconds);
};
struct InterstitialReward {
    float weight = 1;  // the larger, the more often
    Ref<GenericReward> reward;
    FIELDS(weight, reward);
};

class InterstitialSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(InterstitialSettings);
    FIELDS(enable, modes, rewards, delayBeforeShow, delayAfterShow, condition);
    bool enable = true;
    std::vector<InterstitialModeSettings> modes;
    std::vector<InterstitialReward> rewards;
    float delayBeforeShow = 3, delayAfterShow = 3;  // seconds
    Ref<OfferTriggerCondition> condition;           // none: always
    TimeSpan CooldownOf(EInterstitialMode mode) const;
    Ref<GenericReward> RandomReward() const;  // none when there is none to draw
};

class InterstitialStatus : public Component {
public:
    TYPE_ALIAS(InterstitialStatus);
    SAVED(currentMode, lastShownTime);
    EInterstitialMode currentMode{};
    DateTime lastShownTime;
};

// Ads between two jobs. Whoever sees a good moment publishes an `InterstitialTriggeredMessage`; if one may come now,
// the game view announces it, and whoever has watched it is paid.
class InterstitialController : public EntityController, public IAdAction, public IProgress {
public:
    TYPE_ALIAS(InterstitialController);
    void SetEntity(const Ref<::Entity>& to) override;
    Task<> Initialize() override;
    void Disable() override;

    void SegmentationUpdated(std::string_view segment);  // "Interstitial/Soft"; others mean something else
    EInterstitialMode CurrentMode() const { return status->currentMode; }
    DateTime LastShownTime() const { return status->lastShownTime; }
    TimeSpan Cooldown() const { return settings->CooldownOf(CurrentMode()); }

    const Reactive<EInterstitialState>& State() const { return state; }
    const Reactive<bool>& IsAnnounced() const { return isAnnounced; }   // one comes in a moment, or is running
    const Ref<GenericReward>& Reward() const { return currentReward; }  // may be none
    float Progress() const override;                                    // what is left until the ad
    Observable<>& AdsWatched() { return adsWatched; }                   // one has ended, however

    ::AdSource AdSource() const override { return ::AdSource::Interstitial; }
    void OnFinish() override { End(EInterstitialState::Watched); }
    void OnFail() override { End(EInterstitialState::Rejected); }

private:
    bool MayShow(bool force) const;
    Task<> ShowInterstitial(InterstitialTriggeredMessage message);
    Task<> Run(InterstitialTriggeredMessage message, CancelToken cancel);
    Task<> CountDown(CancelToken cancel);
    void Announce();
    void End(EInterstitialState how);

    Ref<InterstitialSettings> settings;
    Ref<InterstitialStatus> status;
    Subscription triggers, segments;
    CancelSource flow;
    bool showing = false;
    float timer = 0;  // seconds until the ad
    Reactive<EInterstitialState> state;
    Reactive<bool> isAnnounced;
    Ref<GenericReward> currentReward;
    Subject<> adsWatched;
};
