/*
 * Holds the analytics services, the source of the shared parameters and the player's consent in
 * one hub. Logging offers an event to the services in turn, and the event may pull in the shared
 * parameters while it fills in its own. Consent is a value that can be watched, so the order of
 * asking and setting does not matter.
 */
#include "services/analytics.h"

#include <vector>

#include "engine/base/log.h"

namespace {
struct Hub {
    std::vector<IAnalyticsEventHandler*> handlers;  // they live as long as the process
    QelAnalytics::GlobalParameters globalParameters;
    Reactive<std::optional<ConsentData>> consent;
};
Hub hub;
}  // namespace

void QelAnalytics::Start() {
    hub.handlers.clear();
    hub.globalParameters = nullptr;
    hub.consent = std::nullopt;
}

void QelAnalytics::Log(const IAnalyticsEvent& event) {
    // Goes by index, because a handler that registers another one during the call may make the
    // vector reallocate.
    for (size_t i = 0; i < hub.handlers.size(); i++) {
        AnalyticsMask wanted = hub.handlers[i]->EventMask();
        // A service of mask 2 gets an event of mask 3, as 3 & 2 = 2, but not one of mask 4, as 4 &
        // 2 = 0.
        if ((event.AnalyticsMask() & wanted) != wanted) continue;
        Guard("an analytics service", std::source_location::current(), [&] { hub.handlers[i]->HandleEvent(event); });
    }
}

void QelAnalytics::Register(IAnalyticsEventHandler& handler) {
    if (std::find(hub.handlers.begin(), hub.handlers.end(), &handler) == hub.handlers.end())
        hub.handlers.push_back(&handler);
}

void QelAnalytics::SetGlobalParameters(GlobalParameters source) { hub.globalParameters = std::move(source); }

void QelAnalytics::AppendGlobalParameters(IEventParameters& parameters) {
    if (hub.globalParameters) hub.globalParameters(parameters);
}

void QelAnalytics::SetConsentData(const ::ConsentData& consent) { hub.consent = consent; }
const Reactive<std::optional<ConsentData>>& QelAnalytics::ConsentData() { return hub.consent; }

Observable<ConsentData> QelAnalytics::OnConsent() {
    auto known = [](const std::optional<::ConsentData>& consent) { return consent.has_value(); };
    // The filter comes before Take, so that the empty value does not use up the single delivery.
    return hub.consent.Filter(known).Take(1).Map([](const std::optional<::ConsentData>& consent) { return *consent; });
}
