#pragma once
#include <string>
#include <string_view>

#include "engine/base/enum.h"
#include "engine/flow/observable.h"

// The services that may receive an event.
FLAGS(AnalyticsMask, None = 0, DevToDev = 1, Firebase = 2, AppsFlyer = 4, AppMetrica = 8, Default = 3,
      Everywhere = 0x7fffffff);

// Takes the parameters of one event, in the form of one service.
class IEventParameters {
public:
    virtual void Add(std::string_view name, int value) = 0;
    virtual void Add(std::string_view name, double value) = 0;
    virtual void Add(std::string_view name, std::string_view value) = 0;  // an empty text is left out
    void Add(std::string_view name, const char* value) { Add(name, std::string_view(value)); }

protected:
    ~IEventParameters() = default;
};

// Something that happened in the game, told to the analytics services. Made for the call of `Log` and not kept.
class IAnalyticsEvent {
public:
    virtual ::AnalyticsMask AnalyticsMask() const { return ::AnalyticsMask::Default; }
    virtual std::string ID() const = 0;
    // Most events begin with `QelAnalytics::AppendGlobalParameters`.
    virtual void FillParameters(IEventParameters& parameters) const = 0;

protected:
    ~IAnalyticsEvent() = default;
};

// A milestone for one service alone: an event without parameters.
template <AnalyticsMask To>
struct GenericEvent final : IAnalyticsEvent {
    std::string id;
    explicit GenericEvent(std::string id) : id(std::move(id)) {}
    ::AnalyticsMask AnalyticsMask() const override { return To; }
    std::string ID() const override { return id; }
    void FillParameters(IEventParameters&) const override {}
};
using AppsFlyerGenericEvent = GenericEvent<AnalyticsMask::AppsFlyer>;
using FirebaseGenericEvent = GenericEvent<AnalyticsMask::Firebase>;

// One analytics service. It gets the events whose mask has all the bits of its own.
class IAnalyticsEventHandler {
public:
    virtual ::AnalyticsMask EventMask() const = 0;
    virtual void HandleEvent(const IAnalyticsEvent& event) = 0;

protected:
    ~IAnalyticsEventHandler() = default;
};

// What the player's region and the consent dialog of the ads allow.
struct ConsentData {
    bool isGdprUser = false, forDataUsage = false, forAdsPersonalization = false, forAppTracking = false;
    bool operator==(const ConsentData&) const = default;
};

// Hands each event to the services it is meant for, in the order in which they registered. Nothing is kept for a
// service that registers later. A failing one does not reach the game, nor the others.
namespace QelAnalytics {
void Start();  // forgets every service, source and consent: a new process, as it were
void Log(const IAnalyticsEvent& event);
void Register(IAnalyticsEventHandler& handler);

// The game's present state, which most events put first.
using GlobalParameters = std::function<void(IEventParameters&)>;
void SetGlobalParameters(GlobalParameters source);
void AppendGlobalParameters(IEventParameters& parameters);

void SetConsentData(const ::ConsentData& consent);
const Reactive<std::optional<::ConsentData>>& ConsentData();  // none until the ads know it
Observable<::ConsentData> OnConsent();                        // once: at once, or as soon as it is known
}  // namespace QelAnalytics
