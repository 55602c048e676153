/*
 * Checks what a viewer hears from rewarded and interstitial ads, and when the next ad is loaded.
 * The service is steered from two sides: `watching` ends the ad that is on show, while Say reports
 * a signal for a unit by its id. Viewer::heard gathers the results, which the tests compare in
 * order. AdScreenTest leaves `present` alone and taps the buttons on the ad's own screen instead.
 */
#include "core/localization/localization.h"
#include "services/services_test.h"
#include "stage/stage.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Viewer : Object, IAdUnitEventsHandler {
    std::vector<AdEventContext> heard;
    void OnAdEvent(AdEventContext context) override { heard.push_back(context); }
};

// Initialize comes last, because the unit ids, the zero loading time and the replaced `present`
// must be in place when the first ads load.
struct AdvertisingTest : ServicesTest {
    AdvertisingTest() {
        auto settings = Make<AppLovinMAXSettings>();
        settings->androidAdUnits = {"between", "reward"};
        Utilities::ServicesRegistry::Register<AppLovinMAXSettings>(settings);
        service.loading.seconds = 0;
        service.present = [this](std::string) { return Present(); };
        AppLovinManager::Initialize().Forget();
    }
    Task<AdSignal> Present() { co_return co_await watching.Wait(); }

    AdsService& service = AppLovinManager::Service();
    Promise<AdSignal> watching;
    Ref<Viewer> viewer = Make<Viewer>(), second = Make<Viewer>();
};

using enum AdEventContext;

}  // namespace

TEST_F(AdvertisingTest, RewardedAdPaysOnceAndAnotherIsLoaded) {
    AdUnit& unit = *AppLovinManager::Rewarded();
    EXPECT_TRUE(unit.IsReady().Value());
    unit.Show(viewer);
    EXPECT_FALSE(unit.IsReady().Value());
    // While the first ad is on show the unit isn't ready, so the second viewer gets a Fail and the
    // first is not disturbed.
    unit.Show(second);
    service.Say(AdSignal::Clicked, "reward");
    watching.Set(AdSignal::Reward);
    RunSeconds(1);
    EXPECT_THAT(viewer->heard, ElementsAre(View, Click, Finish));
    EXPECT_THAT(second->heard, ElementsAre(Fail));
    EXPECT_TRUE(unit.IsReady().Value());
}

TEST_F(AdvertisingTest, RewardMayComeHalfASecondAfterTheAdWasClosed) {
    struct Case {
        double after;
        AdEventContext ending;
    };
    // The grace after Hidden ends between the two: a Reward 0.3 seconds later still makes a
    // Finish, while after 0.6 seconds it has already become a Fail.
    for (Case one : {Case{0.3, Finish}, Case{0.6, Fail}}) {
        Ref<Viewer> viewer = Make<Viewer>();
        AppLovinManager::Rewarded()->Show(viewer);
        service.Say(AdSignal::Hidden, "reward");
        RunSeconds(one.after, 0.1);
        service.Say(AdSignal::Reward, "reward");
        EXPECT_THAT(viewer->heard, ElementsAre(View, one.ending));
        // No frames run before the next case, so the next ad is reported as loaded here for its
        // Show.
        service.Say(AdSignal::Loaded, "reward");
    }
}

TEST_F(AdvertisingTest, InterstitialFinishesWheneverItIsClosed) {
    AppLovinManager::Interstitial()->Show(viewer);
    service.Say(AdSignal::Hidden, "reward");  // another unit's
    watching.Set(AdSignal::Hidden);
    RunFrames(1);
    EXPECT_THAT(viewer->heard, ElementsAre(View, Finish));
}

TEST_F(AdvertisingTest, FailedLoadsWaitLongerEachTimeUpToAMinute) {
    AdUnit& unit = *AppLovinManager::Rewarded();
    std::vector<double> loads;
    Subscriptions subscriptions;
    subscriptions += service.OnEvent().Subscribe([&](const AdsService::Event& event) {
        if (event.signal == AdSignal::LoadFailed) loads.push_back(FrameTime());
    });
    service.loading.works = false;
    unit.Load();
    RunSeconds(260, 0.5);
    std::vector<double> waits;
    for (size_t i = 1; i < loads.size(); i++) waits.push_back(loads[i] - loads[i - 1]);
    // Counted from the first failure, the others come at 2, 6, 14, 30, 62, 126, 190 and 254
    // seconds, so 260 seconds hold eight waits. The next try is due at 318, within the further 64
    // seconds below.
    EXPECT_THAT(waits, ElementsAre(2, 4, 8, 16, 32, 64, 64, 64));
    service.loading.works = true;
    RunSeconds(64, 0.5);
    EXPECT_TRUE(unit.IsReady().Value());
}

TEST_F(AdvertisingTest, AStartThatIsTriedAgainTellsNothingTwice) {
    struct Advertiser : IAdvertisingEventsHandler {
        int paid = 0;
        void OnAdRevenuePaid(const AdRevenueData&) override { paid++; }
    } advertiser;
    for (int attempt = 0; attempt < 2; attempt++) {
        AppLovinManager::RegisterHandler(advertiser);
        AppLovinManager::Initialize().Forget();
    }
    service.Say(AdSignal::RevenuePaid, "reward");
    EXPECT_EQ(advertiser.paid, 1);
    AppLovinManager::Start();  // forgets the advertiser
}

TEST_F(AdvertisingTest, SlowServiceAnswersLateButOnce) {
    AppLovinManager::Start();
    AppLovinManager::Service().starting.seconds = 10;
    QelAnalytics::Start();
    bool done = false;
    // `done` comes as a parameter, which the coroutine keeps in its own frame; a capture would
    // stay in the lambda object.
    auto start = [](bool* done) -> Task<> {
        co_await AppLovinManager::Initialize();
        *done = true;
    };
    start(&done).Forget();
    RunSeconds(9, 0.5);
    EXPECT_FALSE(done || QelAnalytics::ConsentData().Value());
    RunSeconds(2, 0.5);
    EXPECT_TRUE(done && QelAnalytics::ConsentData().Value());
}

struct AdScreenTest : Stage {
    AdScreenTest() {
        Localization::LocalizeLabels();
        AppLovinManager::Start();
        QelAnalytics::Start();
        AppLovinManager::Initialize().Forget();
        RunSeconds(1);
    }
};

TEST_F(AdScreenTest, PaysWhenWatchedToTheEndAndNotWhenSkipped) {
    for (bool skips : {true, false}) {
        Ref<Viewer> viewer = Make<Viewer>();
        AppLovinManager::Rewarded()->Show(viewer);
        // At 3 seconds the ad offers Skip, at 5.1 Wonderful. The skipped turn goes first, so the
        // second turn also shows that another ad is there a second after a skip.
        RunSeconds(skips ? 3 : 5.1);
        Keep("Ad");
        Tap(skips ? "Skip" : "Wonderful");
        RunSeconds(1);
        EXPECT_THAT(viewer->heard, ElementsAre(View, skips ? Fail : Finish));
        EXPECT_FALSE(Sees("Skip"));
    }
}
