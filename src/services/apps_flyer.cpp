/*
 * Connects the game to the attribution service, here a log of calls. Initialize registers one
 * long-lived object with analytics and waits for the consent, which then begins the service.
 * Events arrive through the analytics hub and have their parameters turned into texts, while the
 * attribution comes in from the service's side as JSON and is published as one value.
 */
#include "services/apps_flyer.h"

#include "core/library/services_registry.h"
#include "engine/content/json.h"
#include "engine/system/desktop.h"
#include "services/stand_in.h"

namespace {

// This service takes texts only.
struct TextParameters final : IEventParameters {
    explicit TextParameters(ServiceLog& call) : call(call) {}
    void Add(std::string_view name, int value) override { call.Add(name, fmt::format("{}", value)); }
    void Add(std::string_view name, double value) override { call.Add(name, fmt::format("{}", value)); }
    void Add(std::string_view name, std::string_view value) override { call.Add(name, value); }
    ServiceLog& call;
};

struct AppsFlyer final : IAnalyticsEventHandler, IAdvertisingEventsHandler {
    AnalyticsMask EventMask() const override { return AnalyticsMask::AppsFlyer; }
    void HandleEvent(const IAnalyticsEvent& event) override {
        ServiceLog call("AppsFlyer", event.ID());
        TextParameters parameters(call);
        event.FillParameters(parameters);
    }
    void OnAdRevenuePaid(const AdRevenueData&) override {}  // this service is not told what ads earn
    Reactive<std::optional<AttributionData>> attribution;
    Subscription consent;
};
AppsFlyer appsFlyer;

void Begin(const ConsentData& consent) {
    ServiceLog call("AppsFlyer", "start");
    // A player inside the GDPR region shows in the log by the absence of this parameter.
    if (!consent.isGdprUser) call.Add("consent", "outside the GDPR region");
}

}  // namespace

// Resets the fields but keeps the object, because analytics hold its address once it is
// registered.
void AppsFlyerManager::Start() {
    appsFlyer.attribution = std::nullopt;
    appsFlyer.consent.End();
}

void AppsFlyerManager::Initialize() {
    auto settings = Utilities::ServicesRegistry::Get<AppsFlyerSettings>();
    // Without a settings asset the application is logged as 0, and the start goes on.
    ServiceLog("AppsFlyer", "initialize").Add("application", settings ? settings->appStoreId : 0);
    QelAnalytics::Register(appsFlyer);
    // The subscription is kept in the object so that Start can end a wait for consent that has not
    // come yet.
    appsFlyer.consent = QelAnalytics::OnConsent().Subscribe(Begin);
}

void AppsFlyerManager::ReceiveConversionData(std::string_view json) {
    JsonFile file("conversion data", std::string(json));
    auto text = [&](std::string_view key) {
        const Json* value = file.Root().Find(key);
        // A key that is not there gives an empty text. The texts are copied, since the parsed file
        // is gone when this method returns.
        return value ? std::string(value->text) : std::string();
    };
    // All four fields are set in one assignment, so an observer does not see new and old ones
    // mixed.
    appsFlyer.attribution =
        ::AttributionData{text("af_status"), text("media_source"), text("campaign"), text("af_channel")};
}

const Reactive<std::optional<AttributionData>>& AppsFlyerManager::AttributionData() { return appsFlyer.attribution; }
IAdvertisingEventsHandler& AppsFlyerManager::AdvertisingEventsHandler() { return appsFlyer; }

// Each context has an event name of its own here, whereas AdInteractionEvent keeps one name and
// sends the context as a parameter.
std::string AppsFlyerAdInteractionEvent::ID() const {
    switch (context) {
        case AdEventContext::PopupOpened: return "af_ad_popupOpened";
        case AdEventContext::View: return "af_ad_view";
        case AdEventContext::Click: return "af_ad_click";
        case AdEventContext::Reject: return "af_ad_rejected";
        case AdEventContext::Fail: return "af_ad_failed";
        case AdEventContext::Finish: return "af_ad_finished";
        // Of the listed contexts, just None comes this far.
        default: return fmt::format("{}", context);
    }
}

// Does not append the global parameters, so the service gets these three alone.
void AppsFlyerAdInteractionEvent::FillParameters(IEventParameters& parameters) const {
    parameters.Add("af_adrev_ad_type", "rewarded");
    parameters.Add("placement", placement);
    // Given as text, because a bare bool would choose the int overload and arrive as 1 or 0.
    parameters.Add("connection", AnyNetwork() ? "true" : "false");
}
