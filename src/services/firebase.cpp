/*
 * Passes analytics events and ad revenue to Firebase, and exceptions to Crashlytics, both as
 * ServiceLog entries. Ad revenue goes out as an event through QelAnalytics and comes back to
 * HandleEvent once Initialize has registered the handler. The initialized flag gates exceptions
 * too, so those that come before a positive answer are dropped.
 */
#include "services/firebase.h"

#include "engine/base/log.h"
#include "engine/base/type_name.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "services/stand_in.h"

namespace {

struct FirebaseAdRevenueEvent final : IAnalyticsEvent {
    // Only a reference, so the event must not be kept beyond the call that brought the data.
    const AdRevenueData& data;
    explicit FirebaseAdRevenueEvent(const AdRevenueData& data) : data(data) {}
    ::AnalyticsMask AnalyticsMask() const override { return ::AnalyticsMask::Firebase; }
    std::string ID() const override { return "ad_impression"; }
    void FillParameters(IEventParameters& parameters) const override {
        parameters.Add("ad_platform", NameOf(data.source));
        parameters.Add("ad_source", data.networkName);
        parameters.Add("ad_unit_name", data.adUnitIdentifier);
        parameters.Add("ad_format", data.adFormat);
        parameters.Add("value", data.revenue);
        parameters.Add("currency", data.currency);
    }
};

struct Firebase final : IAnalyticsEventHandler, IAdvertisingEventsHandler {
    AnalyticsMask EventMask() const override { return AnalyticsMask::Firebase; }
    void HandleEvent(const IAnalyticsEvent& event) override {
        ServiceLog call("Firebase", event.ID());
        event.FillParameters(call);
    }
    void OnAdRevenuePaid(const AdRevenueData& data) override { QelAnalytics::Log(FirebaseAdRevenueEvent(data)); }
    Answering service;
    bool initialized = false;
};
Firebase firebase;

}  // namespace

void FirebaseManager::Start() {
    firebase.service = {};
    firebase.initialized = false;
}

Task<bool> FirebaseManager::Initialize() {
    firebase.initialized = co_await firebase.service.Answer();
    if (firebase.initialized) QelAnalytics::Register(firebase);
    co_return firebase.initialized;
}

void FirebaseManager::HandleException(std::exception_ptr exception, std::string_view message) {
    if (!firebase.initialized || !exception) return;
    ServiceLog call("Crashlytics", "exception");
    call.Add("message", message);
    try {
        // Rethrowing is the way to look inside an exception_ptr. Below, typeid on the reference
        // gives the type that was thrown, not std::exception; what isn't derived from that has no
        // text to report and ends as unknown.
        std::rethrow_exception(exception);
    } catch (const std::exception& error) {
        call.Add("class", TypeName(typeid(error)));
        call.Add("what", std::string_view(error.what()));
    } catch (...) {
        call.Add("class", "unknown");
    }
}

void FirebaseManager::ReportErrors() {
    Log::SetListener([](LogLevel level, std::string_view text) {
        if (level != LogLevel::Error) return;
        // The text is only a view, so the posted function takes its own copy. It goes in as an
        // argument of {}, so braces in it are not read as a format.
        Post([text = std::string(text)] { HandleException(std::make_exception_ptr(Error("{}", text))); });
    });
}

IAdvertisingEventsHandler& FirebaseManager::AdvertisingEventsHandler() { return firebase; }
Answering& FirebaseManager::Service() { return firebase.service; }
