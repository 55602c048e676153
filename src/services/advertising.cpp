/*
 * Runs two ad units on top of the ads service. A request to show goes through a unit to the
 * service, whose events come back to the unit and become loads, retries and one ending for whoever
 * asked. Revenue takes another path, from the same events to the registered handlers. The shared
 * state is replaced by Start, so handlers have to register after it, and the units exist once
 * Initialize has begun.
 */
#include "services/advertising.h"

#include <cmath>

#include "core/library/services_registry.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "services/ad_screen.h"

namespace {
constexpr double rewardGracePeriod = 0.5;  // the reward may arrive that much after the ad was closed

// The units refer to the service and are declared after it, so they are destroyed before it.
struct Ads {
    AdsService service;
    std::vector<IAdvertisingEventsHandler*> handlers;
    std::optional<AdUnit> interstitial, rewarded;
    Subscription revenue;
};
std::unique_ptr<Ads> ads = std::make_unique<Ads>();

void OnAdRevenuePaid(const AdsService::Event& event) {
    // The local service knows of no advertisers: an impression earns nothing.
    AdRevenueData data{AdRevenueSource::AppLovin, event.unit, event.format, "Local", 0, "USD"};
    for (IAdvertisingEventsHandler* handler : ads->handlers) handler->OnAdRevenuePaid(data);
}
}  // namespace

AdUnit::AdUnit(AdsService& service, std::string id, std::string format)
    : service(service), id(std::move(id)), format(std::move(format)) {
    signals = service.OnEvent().Subscribe([this](const AdsService::Event& event) {
        // Every unit hears the events of the whole service and picks out its own. The
        // constructor's parameter has been moved from, hence the member.
        if (event.unit == this->id) OnSignal(event.signal);
    });
}

void AdUnit::OnSignal(AdSignal signal) {
    switch (signal) {
        case AdSignal::Loaded:
            loadRetries = 0;
            retry.End();
            return Refresh();
        case AdSignal::LoadFailed:
            Refresh();
            loadRetries++;
            // The count went up first, so the first failure gives 2^1 and the cap gives 2^6. A
            // successful load sets it back to 0.
            retry = After(std::pow(2, std::min(loadRetries, 6)), [this] { Load(); });
            return;
        case AdSignal::Clicked:
            // The extra reference keeps the handler alive through the call, even if the show
            // completes meanwhile and empties the member.
            if (handler) Ref(handler)->OnAdEvent(AdEventContext::Click);
            return;
        case AdSignal::DisplayFailed: Load(); return CompleteShow(AdEventContext::Fail);
        case AdSignal::Reward: return CompleteShow(AdEventContext::Finish);
        case AdSignal::Hidden: return OnHidden();
        case AdSignal::RevenuePaid: return;
    }
}

void AdUnit::OnHidden() {
    Load();
    // For an interstitial, closing is already the success. A rewarded ad that has paid is no
    // longer showing and needs nothing more; otherwise the show fails unless the reward arrives
    // within the grace period.
    if (format != "REWARDED") return CompleteShow(AdEventContext::Finish);
    if (showing) rewardWait = After(rewardGracePeriod, [this] { CompleteShow(AdEventContext::Fail); });
}

void AdUnit::Show(Ref<IAdUnitEventsHandler> next) {
    // A second request during a show fails at once and leaves the first one's handler in place.
    if (showing) {
        if (next) next->OnAdEvent(AdEventContext::Fail);
        return;
    }
    if (!service.IsLoaded(id)) {
        Refresh();
        Load();
        if (next) next->OnAdEvent(AdEventContext::Fail);
        return;
    }
    // The state is set before View goes out, so a handler that asks for another ad from inside
    // that call is turned away above.
    handler = next;
    showing = true;
    Refresh();
    if (next) next->OnAdEvent(AdEventContext::View);
    service.Show(id, format);
}

void AdUnit::CompleteShow(AdEventContext context) {
    rewardWait.End();
    // Reward, closing, failure and the timer can all lead here; the first one ends the show and
    // the later ones stop at this line.
    if (!showing) return;
    showing = false;
    // The handler is taken out before it is called, so a new show that it starts keeps its own
    // handler.
    Ref<IAdUnitEventsHandler> hearing = std::exchange(handler, {});
    Refresh();
    if (hearing) hearing->OnAdEvent(context);
}

void AppLovinManager::Start() { ads = std::make_unique<Ads>(); }
void AppLovinManager::RegisterHandler(IAdvertisingEventsHandler& handler) {
    // A handler listed twice would be told of each impression twice.
    if (std::ranges::find(ads->handlers, &handler) == ads->handlers.end()) ads->handlers.push_back(&handler);
}
AdUnit* AppLovinManager::Interstitial() { return ads->interstitial ? &*ads->interstitial : nullptr; }
AdUnit* AppLovinManager::Rewarded() { return ads->rewarded ? &*ads->rewarded : nullptr; }
AdsService& AppLovinManager::Service() { return ads->service; }
bool AppLovinManager::IsShowing() {
    auto isOpen = [](const std::optional<AdUnit>& unit) { return unit && unit->IsShowing(); };
    return isOpen(ads->interstitial) || isOpen(ads->rewarded);
}

Task<> AppLovinManager::Initialize() {
    AdUnitInfo units;
    if (auto settings = Utilities::ServicesRegistry::Get<AppLovinMAXSettings>()) units = settings->androidAdUnits;
    // Built in place, because a unit subscribes with its own address and must not move afterwards.
    ads->interstitial.emplace(ads->service, units.interstitialAdId, "INTER");
    ads->rewarded.emplace(ads->service, units.rewardedAdId, "REWARDED");
    ads->revenue = ads->service.OnEvent().Subscribe([](const AdsService::Event& event) {
        if (event.signal == AdSignal::RevenuePaid) OnAdRevenuePaid(event);
    });
    // A function that was set earlier stays and decides how ads are shown.
    if (!ads->service.present) ads->service.present = AdScreen::Present;
    AdRegion region = co_await ads->service.Initialize();
    ads->interstitial->Load();
    ads->rewarded->Load();
    QelAnalytics::SetConsentData({.isGdprUser = region == AdRegion::Gdpr});
}

void AdInteractionEvent::FillParameters(IEventParameters& parameters) const {
    QelAnalytics::AppendGlobalParameters(parameters);
    parameters.Add("context", NameOf(context));
    parameters.Add("placement", placement);
}
