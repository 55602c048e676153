#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/flow/observable.h"
#include "services/ads_service.h"

ENUM(AdEventContext, None, PopupOpened, View, Click, Reject, Fail, Finish);
ENUM(AdRevenueSource, Unknown, AppLovin);

// What a shown ad earned.
struct AdRevenueData {
    AdRevenueSource source{};
    std::string adUnitIdentifier, adFormat, networkName;
    double revenue = 0;
    std::string currency;
};

// Hears of every paid impression.
class IAdvertisingEventsHandler {
public:
    virtual void OnAdRevenuePaid(const AdRevenueData& data) = 0;

protected:
    ~IAdvertisingEventsHandler() = default;
};

// Whoever asked for an ad: hears `View` when it begins, then exactly one of `Finish` and `Fail`; or `Fail` at once.
class IAdUnitEventsHandler {
public:
    virtual ~IAdUnitEventsHandler() = default;
    virtual void OnAdEvent(AdEventContext context) = 0;
};

// One place for ads, kept loaded: after failures it waits 2, 4, 8, 16, 32, then always 64 seconds.
class AdUnit {
public:
    AdUnit(AdsService& service, std::string id, std::string format);
    const Reactive<bool>& IsReady() const { return isReady; }  // loaded, and none is being shown
    bool IsShowing() const { return showing; }
    void Load() { service.Load(id); }
    void Show(Ref<IAdUnitEventsHandler> handler);

private:
    void OnSignal(AdSignal signal);
    void OnHidden();
    void Refresh() { isReady = !showing && service.IsLoaded(id); }
    void CompleteShow(AdEventContext context);

    AdsService& service;
    std::string id, format;
    Reactive<bool> isReady{false};
    int loadRetries = 0;
    bool showing = false;
    Ref<IAdUnitEventsHandler> handler;
    Subscription retry, rewardWait, signals;
};

// The identifiers that the ads service gave to our two places.
struct AdUnitInfo {
    std::string interstitialAdId, rewardedAdId;
    FIELDS(interstitialAdId, rewardedAdId);
};
class AppLovinMAXSettings : public Asset {
public:
    AdUnitInfo androidAdUnits;
    FIELDS(androidAdUnits);
};

// The ads of the game: two units, and the revenue handlers in the order of their registration.
namespace AppLovinManager {
void Start();         // a new process, as it were
Task<> Initialize();  // ends when the service has started and told the player's region
void RegisterHandler(IAdvertisingEventsHandler& handler);
AdUnit* Interstitial();  // none before `Initialize`
AdUnit* Rewarded();
AdsService& Service();
bool IsShowing();  // an ad covers everything
}  // namespace AppLovinManager

// What a player did with an ad that was offered.
struct AdInteractionEvent final : IAnalyticsEvent {
    AdEventContext context;
    std::string placement;
    AdInteractionEvent(AdEventContext context, std::string placement)
        : context(context), placement(std::move(placement)) {}
    std::string ID() const override { return "video_ads"; }
    void FillParameters(IEventParameters& parameters) const override;
};
