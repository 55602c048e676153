/*
 * Leaves the game, moves the time on, starts it again and checks what the greeting pays for the
 * absence. PlayAndLeave ends with a save and ComeBackAfter starts from the last one, so whatever
 * should survive must be saved in between. Each start builds the hospital anew, and the helpers
 * therefore look up the current one at each call; a reference kept across a start would be stale.
 * Amounts are compared with a tolerance where seconds or rounding can shift them.
 */
#include "screens/welcome_back.h"

#include "app/game_test.h"
#include "economy/ads_controller.h"
#include "economy/income.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "economy/vip_campaign.h"
#include "engine/system/desktop.h"
#include "modules/module_controller.h"
#include "patients/patient_generator.h"
#include "progression/lead_to.h"
#include "ui/ui_manager.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"
#include "world/center_offline.h"
#include "world/center_time.h"

using std::chrono::hours;
using std::chrono::minutes;

namespace {

class WelcomeBackTest : public GameTest {
protected:
    explicit WelcomeBackTest(ivec2 window = {540, 960}) : GameTest(window) {}
    static BaseOfflineController& Offline() { return *Game::CurrentCenter->OfflineController(); }
    static int Cash() { return Game::MoneyController->MoneyLeftInt(); }
    // IsOpen comes first, because the session's state can only be asked for once a session is
    // open.
    static bool IsGreeted() {
        return IsOpen() && Game::GameInstanceController->SessionState().Value() == SessionState::WelcomeBack;
    }
    static bool IsOpen() {
        // The pointer is checked too, so this can be asked at any moment of a start, as RunUntil
        // does.
        return App::GameCycleController && App::GameCycleController->State() == GameCycleState::SessionActive;
    }
    void PlayAndLeave() {
        Start();
        ASSERT_TRUE(EntersGame());
        // Adds just what is missing to 100: with 40 gems, 60 more. The tests count on this amount.
        Game::GemsController->AddGems(100 - Gems(), {});
        App::GameCycleController->GameSaver().TryCreateAutoSave(true);
    }
    void ComeBackAfter(TimeSpan away) {  // the program was killed meanwhile
        webTime += away;
        // Set before the start, so that the greeting is still there when the checks begin.
        staysForGreeting = true;
        Start();
        ASSERT_TRUE(RunUntil(IsGreeted));
        RunSeconds(0.5);
        Game::CurrentCenter->GetMechanic<PatientGeneratorController>()->Deactivate();  // nobody comes and pays
        // With the hospital's time at rest, no income comes in between two readings of the money,
        // and amounts can be compared exactly.
        Game::CurrentCenter->CenterTimeController()->PauseTime();
    }
};

TEST_F(WelcomeBackTest, ARichNightIsPaidThreeTimesInFull) {
    PlayAndLeave();
    auto hospital = Content::Get<EntityBuilder>("Center1Blueprint");  // changed as long as somebody holds it
    // So large that three times the night's income exceeds 2,147,483,647, the largest int. One
    // night has to bring more than 715,827,882 for that, which the first check makes sure of.
    CastTo<CenterSettings>(hospital->GetComponent(CenterSettings::ClassAlias))->subsidy = 1e8f;
    ComeBackAfter(hours(8));
    // Kept as a double, since the tripled sum doesn't fit into an int.
    double once = Offline().EffectiveOfflineIncome();
    EXPECT_GT(once * 3, std::numeric_limits<int>::max());
    Game::GemsController->AddGems(100, {});
    EXPECT_TRUE(Offline().IncreaseForGems());
    EXPECT_EQ(Offline().EffectiveOfflineIncome(), once * 3);
    // Compared as a ratio: at this size a fixed difference would say little, and the money from
    // before the night is lost in the 0.1%.
    EXPECT_NEAR(Game::MoneyController->MoneyLeft() / (once * 3), 1, 0.001);
}

TEST_F(WelcomeBackTest, WhatANightBroughtIsPaidOnceHoweverOftenOneTaps) {
    PlayAndLeave();
    // Time away and time paid: half an hour is paid in full, but of eight hours only the first,
    // which is the limit without managers.
    for (auto [away, paid] : {std::pair(30, 30), {8 * 60, 60}}) {  // minutes
        ComeBackAfter(minutes(away));
        Keep(fmt::format("After {} minutes", away));
        int income = Offline().EffectiveOfflineIncome(), before = Cash();
        EXPECT_GT(income, 0);
        // The interval is the whole absence, even where only a part of it is paid.
        EXPECT_NEAR(TotalSeconds(Offline().EarningInterval()), away * 60, 5);
        // An hour's income times the minutes paid, divided by 60, so 30 minutes give half. The
        // multiplication has to come first: 30 / 60 alone is 0 in whole numbers.
        EXPECT_NEAR(income, Offline().CalculateTimeSkipCashInHours(1) * paid / 60, 100);
        // Only the first of the three calls may pay, so the cash grows by one income.
        for (int i = 0; i < 3; i++) Find<WelcomeBackScreen>("WelcomeBack").Continue();
        EXPECT_EQ(Cash(), before + income);
        RunSeconds(1);
        EXPECT_TRUE(IsInGame());
        SaveWith(100);
    }
    Keep("Back");
}

TEST_F(WelcomeBackTest, OneComesBackToWhereThePatientsAre) {
    PlayAndLeave();
    // How far the middle of the view is from the newest built room of a type. At least one must be
    // built, since the last element is taken unchecked.
    auto distanceTo = [](ModuleType type) {
        return glm::distance(CameraController::PointInPlane(),
                             Game::CurrentCenter->GetBuiltModules(type).back()->WorldObject()->World().position);
    };
    EXPECT_LT(distanceTo(ModuleType::Admissions), distanceTo(ModuleType::Block));  // a new one begins at its gate
    ComeBackAfter(hours(8));
    EXPECT_LT(distanceTo(ModuleType::Block), distanceTo(ModuleType::Admissions));  // early in the morning
}

TEST_F(WelcomeBackTest, NothingIsLostWithTheProgramWhileOneIsGreeted) {
    PlayAndLeave();
    Game::AdsController->OnAddViewed();  // makes patients recover sooner while he is away
    App::GameCycleController->GameSaver().TryCreateAutoSave(true);
    ComeBackAfter(minutes(20));
    int first = Offline().EffectiveOfflineIncome();
    // Saves while the greeting is still open and nothing has been paid.
    App::GameCycleController->GameSaver().TryCreateAutoSave(true);
    ComeBackAfter(minutes(10));
    // The 20 minutes before the kill and the 10 after it add up to 30. The income grows by 30 /
    // 20, hence the 1.5, give or take 5%.
    EXPECT_NEAR(TotalSeconds(Offline().EarningInterval()), 30 * 60, 5);
    EXPECT_NEAR(Offline().EffectiveOfflineIncome(), first * 1.5, first * 0.05);
    EXPECT_EQ(Game::AdsController->PreviousSessionAds(), 1);

    Tap("Triple");
    RunSeconds(1);
    Keep("Triple, for gems");
    // The first tap only asks: the gems are still whole until "Spend" is tapped.
    EXPECT_EQ(Gems(), 100);
    Tap("Spend");  // is paid at once, since the gems are gone
    RunSeconds(1);
    Keep("Tripled");
    int cash = Cash();
    EXPECT_LT(Gems(), 100);
    // The income was already raised, and a second time is refused.
    EXPECT_FALSE(Offline().IncreaseForGems());
    App::GameCycleController->GameSaver().TryCreateAutoSave(true);
    ComeBackAfter(TimeSpan());
    EXPECT_NEAR(Cash(), cash, first);  // an hour may have struck, which pays less than the night did
    // Once paid and saved, the night doesn't come again, and the ads counted for it are used up as
    // well.
    EXPECT_NEAR(Offline().EffectiveOfflineIncome(), 0, 50);
    EXPECT_EQ(Game::AdsController->PreviousSessionAds(), 0);
}

// A guest of honour was there all the time. He has left by now, and still counts.
TEST_F(WelcomeBackTest, AGreetingLeftOpenIsPaidInFullLater) {
    PlayAndLeave();
    Game::CurrentCenter->VipCampaignController()->OnVideoWatched();
    SaveWith(100);
    ComeBackAfter(hours(2));
    // Taken while the greeting is fresh. Each of the returns below has to show the same sum within
    // 1%.
    const double income = Offline().EffectiveOfflineIncome();
    EXPECT_FALSE(Game::CurrentCenter->VipCampaignController()->IsActive().Value());
    RunSeconds(60);
    auto comesBack = [&](const char* from) {
        // Waits for the greeting to go before waiting for it to come. Otherwise the old one, still
        // open, would end the wait at once.
        ASSERT_TRUE(RunUntil([] { return !IsGreeted(); }) && RunUntil(IsGreeted)) << from;
        EXPECT_NEAR(Offline().EffectiveOfflineIncome(), income, income * 0.01) << from;
    };
    // The server's time and the machine's must move by the same amount: three minutes are the 180
    // seconds below.
    webTime += minutes(3);
    Loop::SetFocus(false);
    Loop::PassRealTime(180);
    Loop::SetFocus(true);
    comesBack("a look at something else");
    // An orderly end, in contrast to the kills in other tests: the game gets to run until it quits
    // by itself.
    Loop::RequestClose();
    ASSERT_TRUE(RunUntil(Loop::Quitting, 5));
    Start();
    comesBack("a break");
    SaveWith(90);  // as with a purchase
    Start();
    comesBack("the store");
}

TEST_F(WelcomeBackTest, WhoClosesTheGameAtTheGreetingKeepsAllThatHeSaw) {
    PlayAndLeave();
    ComeBackAfter(hours(1));
    int income = Offline().EffectiveOfflineIncome();
    Game::MoneyController->AddMoney(5000);  // as patients bring it meanwhile
    int cash = Cash();
    // Nothing is saved here by hand. What is there after the restart was saved by the game as it
    // closed, and no time passes in between.
    auto closeAndComeBack = [this] {
        Loop::RequestClose();
        ASSERT_TRUE(RunUntil(Loop::Quitting, 5));
        ComeBackAfter(TimeSpan());
    };
    closeAndComeBack();
    EXPECT_EQ(Cash(), cash);
    EXPECT_NEAR(Offline().EffectiveOfflineIncome(), income, 100);

    ASSERT_TRUE(RunUntil([] { return AppLovinManager::Rewarded()->IsReady().Value(); }));
    Tap("Double");
    RunSeconds(6);  // the ad is over, and waits for "Wonderful"
    closeAndComeBack();
    // The ad counts even without the last tap. Whether its share was paid at closing or is offered
    // again, cash and greeting together must come to the cash plus twice the income.
    EXPECT_NEAR(Cash() + Offline().EffectiveOfflineIncome(), cash + income * 2, 100);
}

TEST_F(WelcomeBackTest, WhoBuysOffAdsWhileHeIsGreetedSeesNone) {
    PlayAndLeave();
    ComeBackAfter(hours(1));
    // The offer is still open here, so the check at the end shows that the tap used it up.
    ASSERT_TRUE(Offline().CanIncrease());
    Game::AdsController->PurchaseNoAds();
    Tap("Double");
    // Half a second is too short for an ad, for which other tests wait six. The bonus has to come
    // without one.
    RunSeconds(0.5);
    EXPECT_FALSE(Offline().CanIncrease());
}

TEST_F(WelcomeBackTest, TwoTapsOnAButtonPayOnce) {
    PlayAndLeave();
    ComeBackAfter(hours(1));
    ASSERT_TRUE(RunUntil([] { return AppLovinManager::Rewarded()->IsReady().Value(); }));
    int income = Offline().EffectiveOfflineIncome(), before = Cash();
    // Both taps fall at the same place with no frame run between them by this code.
    auto tapTwice = [this](vec2 place) { Tap(place), Tap(place); };
    // Tapped by place instead of name, so that the second tap meets whatever lies there after the
    // first.
    tapTwice({119, 276});  // "Double"
    RunSeconds(6);
    Tap("Wonderful");
    RunSeconds(1);
    tapTwice({270, 80});  // "Continue"
    RunSeconds(1);
    EXPECT_TRUE(IsInGame());
    // Exactly twice the income: the second tap on "Double" doesn't double again, and that on
    // "Continue" doesn't pay again.
    EXPECT_EQ(Cash(), before + income * 2);
}

// Without time servers the game has only the clock of the machine, and that can be turned.
TEST_F(WelcomeBackTest, TurningTheClockPaysOnceAtMost) {
    timeSettings->sources = {TimeSyncSource::Local};
    PlayAndLeave();
    // Hours by which the clock is turned, and whether that pays. Turning back pays nothing. The
    // first jump forward pays one hour, the limit, and the same jump after another turn back pays
    // nothing.
    for (auto [turn, pays] : {std::pair(-24, false), {364 * 24, true}, {-24, false}, {364 * 24, false}}) {
        TurnMachineClock(hours(turn));
        ComeBackAfter(TimeSpan());
        // Computes the income again after the start, so that the check sees the values for the
        // clock as it is now.
        Offline().UpdateOfflineValues();
        int hour = Offline().CalculateTimeSkipCashInHours(1);
        // The tolerance is 5% of an hour's income, also where nothing is expected.
        EXPECT_NEAR(Offline().EffectiveOfflineIncome(), pays ? hour : 0, hour * 0.05) << turn;
        Find<WelcomeBackScreen>("WelcomeBack").Continue();
        SaveWith(100);
    }
}

TEST_F(WelcomeBackTest, OneBonusIsPaidAtOnceAndOnlyOne) {
    PlayAndLeave();
    for (bool forGems : {false, true}) {
        ComeBackAfter(hours(1));
        if (forGems) EXPECT_TRUE(Offline().IncreaseForGems());
        else Offline().IncreaseForAds();
        // Ads double and gems triple. The second round gives 3 times the base and not 6, so the
        // bonus of the first doesn't carry over.
        int factor = forGems ? 3 : 2, base = Offline().CalculateTimeSkipCashInHours(1);
        EXPECT_NEAR(Offline().EffectiveOfflineIncome(), base * factor, 100);
        SaveWith(100);
    }
}

TEST_F(WelcomeBackTest, ManagersMakeNightsLongerAndPayBetter) {
    PlayAndLeave();
    Game::IdleManagersController->PurchaseIdleManager(IdleManagerType::Virologist);
    Game::IdleManagersController->PurchaseIdleManager(IdleManagerType::Leader);
    SaveWith(100);
    ComeBackAfter(hours(8));
    // The two managers raise the limit from one hour to five, so five of the eight hours are paid.
    EXPECT_FLOAT_EQ(Offline().OfflineHoursLimit(), 5);
    int income = Offline().EffectiveOfflineIncome();
    EXPECT_NEAR(income, Offline().CalculateTimeSkipCashInHours(5), 5);
    Game::MasterOfCoins->PurchaseFinancialManager(FinancialManagerType::CFO);  // counts for the night, too
    // The income was computed before this purchase and has to be computed again to include it.
    Offline().UpdateOfflineValues();
    EXPECT_GE(Offline().EffectiveOfflineIncome(), income * 2);
}

TEST_F(WelcomeBackTest, AFirstNightDoesNotSkipTheFirstChapter) {
    PlayAndLeave();
    ComeBackAfter(hours(8));
    // The index takes for granted that the hospital has at least two blocks, built or not.
    Ref<ModuleController> secondBlock = Game::CurrentCenter->GetModules(ModuleType::Block)[1];
    EXPECT_GT(Offline().EffectiveOfflineIncome(), 0);
    // A whole night brings something, but less than the second block costs.
    EXPECT_LT(Offline().EffectiveOfflineIncome(), secondBlock->ConstructionCostInfo().cost);
}

// The window is minimised, or the machine sleeps, while something loads.
TEST_F(WelcomeBackTest, ANightThatFallsWhileTheGameLoadsIsPaid) {
    // Moves the server's time and the machine's by the same eight hours, 28,800 seconds, while the
    // window is out of focus. The focus returns last, so the game notices the gap as a whole.
    auto sleep = [this] {
        webTime += hours(8);
        Loop::SetFocus(false);
        Loop::PassRealTime(8 * 3600);
        Loop::SetFocus(true);
    };
    auto travel = [](CenterType to) {
        // The result is ignored on purpose: on a later journey the hospital is already open.
        Game::GetCenter(to)->TryUnlock();
        App::GameCycleController->SwitchToCenter(to);
    };
    PlayAndLeave();
    KnowAllLessons();
    SaveWith(100);
    staysForGreeting = true;
    Start();
    // Stops in the middle of the load, when the hospital exists but the session isn't open yet.
    // Sleep falls into this gap.
    ASSERT_TRUE(RunUntil([] { return !IsOpen() && Game::CurrentCenter; }));
    sleep();
    ASSERT_TRUE(RunUntil(IsGreeted));
    // Asked again a second later, since the game may load once more after the gap. The night must
    // still be there after that.
    RunSeconds(1);
    ASSERT_TRUE(RunUntil(IsGreeted));
    EXPECT_NEAR(TotalSeconds(Offline().EarningInterval()) / 3600, 8, 0.1);

    // The greeting is passed for once, because the journey has to start from the running game.
    staysForGreeting = false;
    ASSERT_TRUE(EntersGame());
    staysForGreeting = true;
    travel(CenterType::Center2);
    // Two frames are enough for the journey to begin, but not to end, so the sleep falls early in
    // the load.
    RunFrames(2);
    sleep();
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center2; }));
    RunSeconds(2);
    EXPECT_TRUE(IsInGame()) << "one load was enough";
    // The hospital left behind was last seen at the departure. The eight hours count for it,
    // though they passed during the load.
    EXPECT_NEAR(
        TotalSeconds(App::Time() - Game::GetCenter(CenterType::Center1)->OfflineController()->LastSeen()) / 3600, 8,
        0.1);

    staysForGreeting = false;
    travel(CenterType::Center1);
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center1; }));
    staysForGreeting = true;
    travel(CenterType::Center2);
    // This time the sleep waits until the new hospital is already the current one. The night then
    // belongs to that one, which greets with it, unlike the early sleep above.
    ASSERT_TRUE(
        RunUntil([] { return Game::CurrentCenter && Game::CurrentCenter->CenterType() == CenterType::Center2; }));
    sleep();
    ASSERT_TRUE(RunUntil(IsGreeted));
    RunSeconds(1);
    ASSERT_TRUE(RunUntil(IsGreeted));
    EXPECT_EQ(Game::CurrentCenter->CenterType(), CenterType::Center2);
    EXPECT_NEAR(TotalSeconds(Offline().EarningInterval()) / 3600, 8, 0.1);
}

}  // namespace
