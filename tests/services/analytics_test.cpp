/*
 * Checks how an analytics event travels from Log to the registered handlers, and what the services
 * write down for it. Recorder counts what reaches it by mask, while Told returns the lines written
 * since it was last asked, so a comparison covers just the steps before it. The service tests also
 * pin what has to wait: activity for the player's consent, crash reports for Initialize.
 */
#include "services/game_event.h"
#include "services/services_test.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Inside the struct the function AnalyticsMask hides the type of the same name, hence the leading
// colons.
struct TestEvent final : IAnalyticsEvent {
    ::AnalyticsMask mask = ::AnalyticsMask::Default;
    ::AnalyticsMask AnalyticsMask() const override { return mask; }
    std::string ID() const override { return "tested"; }
    void FillParameters(IEventParameters& parameters) const override {
        QelAnalytics::AppendGlobalParameters(parameters);
        parameters.Add("count", -5);
        parameters.Add("note", "");
        parameters.Add("said", "\"quick\"");
    }
};

struct Recorder final : IAnalyticsEventHandler {
    explicit Recorder(AnalyticsMask mask) : mask(mask) {}
    AnalyticsMask EventMask() const override { return mask; }
    void HandleEvent(const IAnalyticsEvent&) override {
        heard++;
        if (fails) throw Error("The service is down.");
    }
    AnalyticsMask mask;
    int heard = 0;
    bool fails = false;
};

}  // namespace

// The recorders are locals of a test and already gone when this destructor runs, so nothing may be
// logged between the two.
struct AnalyticsTest : ServicesTest {
    ~AnalyticsTest() override { QelAnalytics::Start(); }  // whoever listened is gone
};

TEST_F(AnalyticsTest, EventsReachTheServicesWhoseWholeMaskTheyCarry) {
    Recorder none(AnalyticsMask::None), product(AnalyticsMask::DevToDev), both(AnalyticsMask::Default),
        attribution(AnalyticsMask::AppsFlyer);
    QelAnalytics::Log(TestEvent());  // lost: nobody is there
    for (Recorder* one : {&none, &product, &both, &attribution, &product}) QelAnalytics::Register(*one);
    for (AnalyticsMask mask : {AnalyticsMask::Default, AnalyticsMask::DevToDev, AnalyticsMask::Everywhere}) {
        TestEvent event;
        event.mask = mask;
        QelAnalytics::Log(event);
    }
    // An event must carry every bit of the handler's mask. None asks for nothing and hears all 3,
    // DevToDev is part of all three masks, Default misses the DevToDev event, and AppsFlyer comes
    // just with Everywhere. `product` was registered twice and still hears each event once.
    EXPECT_THAT((std::vector{none.heard, product.heard, both.heard, attribution.heard}), ElementsAre(3, 3, 2, 1));
}

TEST_F(AnalyticsTest, FailingServiceReachesNeitherTheGameNorTheOthers) {
    Recorder broken(AnalyticsMask::DevToDev), sound(AnalyticsMask::DevToDev);
    broken.fails = true;
    QelAnalytics::Register(broken);
    // The broken one is registered first, so this one hears the event just because the exception
    // is caught between the handlers.
    QelAnalytics::Register(sound);
    QelAnalytics::Log(TestEvent());
    EXPECT_EQ(sound.heard, 1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("service is down")));
}

TEST_F(AnalyticsTest, ASessionLeavesOneReadableLineForEachServiceThatHeard) {
    QelAnalytics::SetGlobalParameters([](IEventParameters& parameters) { parameters.Add("center_current", 2); });
    FirebaseManager::Initialize().Forget();
    DevToDevManager::Initialize();
    QelAnalytics::Log(GameEvent::Bare("offer", {{"price", 4.5}}));
    // Bare leaves the global parameters out: center_current is missing here, while TestEvent adds
    // it by itself through AppendGlobalParameters.
    EXPECT_THAT(Told().back(), R"({"service":"DevToDev","call":"offer","price":4.5})");
    QelAnalytics::Log(TestEvent());
    EXPECT_THAT(
        Told(),
        ElementsAre(R"({"service":"Firebase","call":"tested","center_current":2,"count":-5,"said":"\"quick\""})",
                    R"({"service":"DevToDev","call":"tested","center_current":2,"count":-5,"said":"\"quick\""})"));

    auto& purchases = DevToDevManager::PurchasingEventsHandler();
    purchases.OnPurchaseFailed("gems_1", PurchaseFailureReason::UserCancelled, "x");
    // A completed purchase makes two lines, the payment and the context event; a failed one makes
    // a single line.
    purchases.OnPurchaseCompleted("T1", "gems_1", {.id = "gems_1", .price = 4.5, .currency = "USD"});
    EXPECT_THAT(
        Told(),
        ElementsAre(
            HasSubstr(R"("context":"failed","product_id":"gems_1","additional_context":"UserCancelled","message":"x")"),
            HasSubstr(R"("call":"real_currency_payment","order":"T1","price":4.5)"),
            HasSubstr(R"("context":"completed")")));
}

TEST_F(AnalyticsTest, NothingIsToldAboutThePlayerBeforeTheConsentIsKnown) {
    AppsFlyerManager::Initialize();
    FacebookManager::Initialize().Forget();
    Loop::SetFocus(false);
    Loop::SetFocus(true);
    EXPECT_THAT(Told(), ElementsAre(HasSubstr("initialize")));
    QelAnalytics::SetConsentData({.isGdprUser = true});
    // AppsFlyer starts with the consent, and two activate_app were held back: the focus that came
    // back accounts for one, as the last check shows, which leaves the other to Initialize.
    EXPECT_THAT(Told(), ElementsAre(R"({"service":"AppsFlyer","call":"start"})", HasSubstr("activate_app"),
                                    HasSubstr("activate_app")));
    Loop::SetFocus(false);
    Loop::SetFocus(true);
    EXPECT_THAT(Told(), ElementsAre(HasSubstr("activate_app")));
}

TEST_F(AnalyticsTest, AttributionIsTheLatestThatTheServiceTold) {
    EXPECT_FALSE(AppsFlyerManager::AttributionData().Value());
    AppsFlyerManager::ReceiveConversionData(R"({ "af_status": "Organic", "campaign": 3 })");
    AppsFlyerManager::ReceiveConversionData(R"({ "af_status": "Non-organic", "media_source": "friends" })");
    EXPECT_EQ(AppsFlyerManager::AttributionData().Value(), (AttributionData{"Non-organic", "friends", "", ""}));
}

TEST_F(AnalyticsTest, CrashReportsNeedAStartedServiceAndCarryTheMessage) {
    auto crash = std::make_exception_ptr(Error("Boom"));
    // Dropped and not kept for later: after Initialize just the second report is told.
    FirebaseManager::HandleException(crash, "lost");
    FirebaseManager::Initialize().Forget();
    FirebaseManager::HandleException(crash, "while loading");
    EXPECT_THAT(Told(), ElementsAre(HasSubstr(R"("message":"while loading","class":"Error","what":"Boom")")));

    FirebaseManager::ReportErrors();
    Guard("a test", std::source_location::current(), [] { throw Error("Caught by the loop"); });
    RunFrames(1);
    EXPECT_THAT(Told(), ElementsAre(HasSubstr("Caught by the loop")));
}
