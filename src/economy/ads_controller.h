#pragma once
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "engine/flow/observable.h"

class AdsStatusComponent : public Component {
public:
    TYPE_ALIAS(AdsStatusComponent);
    SAVED(noAdsStatus, totalAdsWatched);
    bool noAdsStatus = false;
    int32_t totalAdsWatched = 0;
};

class SessionAdsStatusComponent : public Component {
public:
    TYPE_ALIAS(SessionAdsStatusComponent);
    SAVED(adsWatchedDuringSession);
    int32_t adsWatchedDuringSession = 0;
};

// Whether the player bought the game free of ads, and how many he has watched until then.
class AdsController : public EntityController {
public:
    TYPE_ALIAS(AdsController);
    void SetEntity(const Ref<::Entity>& to) override;

    const Reactive<bool>& NoAdsStatus() const { return noAdsStatus; }
    bool HasNoAds() const { return noAdsStatus.Value(); }
    void PurchaseNoAds();

    // Rewards of ads are given without one.
    bool AllowClaim() const { return freeClaims || HasNoAds(); }
    void SetFreeClaims(bool on) { freeClaims = on; }  // by a lesson
    void OnClaimRewardForNoAds();

    void OnAddViewed();
    int TotalAdsWatched() const { return status->totalAdsWatched; }
    int PreviousSessionAds() const { return previousSessionAds; }
    void OnTimeAwayPaid();  // until then they count for it, however often the game is loaded

private:
    Ref<AdsStatusComponent> status;
    Ref<SessionAdsStatusComponent> session;
    Reactive<bool> noAdsStatus;
    int previousSessionAds = 0, unpaidAds = 0;
    bool freeClaims = false;
};

// On the game's broker, then on the application's.
struct AdWatchedMessage {
    bool hasNoAds;
    int totalAdsWatched;
};
struct AdClaimedMessage {};

// On the application's.
struct NoAdsUnlockedEvent {};
