/*
 * Leads interstitial ads from the announcement to the reward by publishing a trigger message,
 * letting the game run and comparing the controller's state with what is on the screen. An
 * announced ad goes from None to BeforeAds, is shown, becomes Watched and falls back to None,
 * while a forced trigger needs no waiting for the cooldown. Play comes first in each test, since
 * it also waits until an ad is ready to be shown. The tests share the balances as their measure:
 * gems and cash are read before the ad and compared after it, even across a restart.
 */
#include "economy/interstitial.h"

#include "agents/outbreak.h"
#include "app/cycle/controller_of_game.h"
#include "app/game_test.h"
#include "economy/ads_controller.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "engine/flow/task.h"
#include "modules/sector.h"
#include "patients/patient_generator.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

namespace {

// Ads between two jobs, as the game view announces them.
class InterstitialTest : public GameTest {
protected:
    InterstitialTest() : GameTest({540, 960}) {}
    void Play() {
        Start();
        ASSERT_TRUE(EntersGame());
        KnowAllLessons();
        Game::CurrentCenter->GetMechanic<PatientGeneratorController>()->Deactivate();  // nobody else pays meanwhile
        ASSERT_TRUE(RunUntil([] { return AppLovinManager::Interstitial()->IsReady().Value(); }));
    }
    static InterstitialController& Ads() { return *ControllerOfGame<InterstitialController>(); }
    static EInterstitialState State() { return Ads().State().Value(); }
    static void Trigger(bool force = false) {
        Game::MessageBroker.Publish(InterstitialTriggeredMessage{EInterstitialSource::QuestOnGameView, force});
    }
    // The mode is set first and the cooldown read afterwards, so the wait belongs to the mode
    // under test. One second more than the cooldown puts the trigger past its end.
    void BecomeDue() {
        Ads().SegmentationUpdated("Interstitial/Hard");
        RunSeconds(TotalSeconds(Ads().Cooldown()) + 1, 5);
    }
};

TEST_F(InterstitialTest, NoOutbreakBeginsBehindAnAd) {
    Play();
    for (int i = 0; i < 4; i++)
        Game::CurrentCenter->GetMechanic<PatientGeneratorController>()->SpawnSettledDownPatient(false).Forget();
    auto outbreaks = Game::CurrentCenter->GetMechanic<OutbreakController>();
    // The same attempt is made under the ad and again after Back. That the second one succeeds
    // shows that the ad held it back, and not a lack of patients.
    auto begins = [&] { return outbreaks->TryStartOutbreak(*Game::CurrentCenter->Sectors().front(), true); };
    AppLovinManager::Interstitial()->Show(nullptr);
    RunSeconds(0.5);
    ASSERT_TRUE(Sees("Skip"));
    EXPECT_FALSE(begins());
    Back();
    EXPECT_TRUE(begins());
}

TEST_F(InterstitialTest, AnAdIsAnnouncedAndPays) {
    Play();
    EXPECT_TRUE(HasInterstitialUnit().IsTrue());
    BecomeDue();
    Trigger();
    Trigger();  // one at a time
    RunSeconds(1);
    EXPECT_EQ(State(), EInterstitialState::BeforeAds);
    EXPECT_TRUE(Sees("Here comes an ad"));
    Keep("An ad is coming");

    // Five seconds pass with the quit dialog open and progress may move by 0.1 at most. After
    // Back, the same five seconds are enough to bring the ad, so the dialog alone stops the
    // countdown.
    float left = Ads().Progress();
    UiManager::Instance()->ShowUiElement(UiElementType::QuitGame);
    RunSeconds(5);
    EXPECT_NEAR(Ads().Progress(), left, 0.1f);  // not while something else is open
    Back();

    // The reward may come as gems or as cash, so both balances are kept. The promised amount is
    // kept too, to compare it after payment.
    int gems = Gems(), cash = Game::MoneyController->MoneyLeftInt(), promised = Ads().Reward()->Amount();
    // A manager hired between the announcement and the payment must not change the amount that was
    // promised.
    Game::MasterOfCoins->PurchaseFinancialManager(FinancialManagerType::CFO);
    ASSERT_TRUE(RunUntil([this] { return Sees("Skip"); }, 5));
    EXPECT_FALSE(HasInterstitialUnit().IsTrue());
    RunSeconds(1.2);
    Tap("Skip");
    RunSeconds(0.5);
    EXPECT_EQ(State(), EInterstitialState::Watched);
    EXPECT_TRUE(Gems() > gems || Game::MoneyController->MoneyLeftInt() > cash);
    EXPECT_EQ(Ads().Reward()->Amount(), promised);
    Keep("An ad was watched");
    // Watched is a passing state: it still holds half a second after the tap and gives way to None
    // without another one.
    RunSeconds(4);
    EXPECT_EQ(State(), EInterstitialState::None);
    Trigger();
    RunSeconds(1);
    EXPECT_EQ(State(), EInterstitialState::None);  // the next one is not due yet
}

TEST_F(InterstitialTest, OneThatIsOverPaysWhoeverClosesTheGameOnIt) {
    Play();
    int gems = Gems(), cash = Game::MoneyController->MoneyLeftInt();
    Trigger(true);
    RunSeconds(6);
    ASSERT_TRUE(Sees("Wonderful"));
    Loop::RequestClose();
    ASSERT_TRUE(RunUntil(Loop::Quitting, 5));
    // The balances are compared only in the next game, so the reward must have outlived the
    // restart, whichever side of it the payment falls on.
    Play();
    EXPECT_TRUE(Gems() > gems || Game::MoneyController->MoneyLeftInt() > cash);
}

TEST_F(InterstitialTest, OneThatIsOverPaysWhoeverComesBackToItAfterALongTime) {
    Play();
    int gems = Gems(), cash = Game::MoneyController->MoneyLeftInt();
    Trigger(true);
    RunSeconds(6);
    ASSERT_TRUE(Sees("Wonderful"));
    int promised = Ads().Reward()->Amount();
    // The web clock and the real time move by the same 130 seconds. That is ten more than the two
    // minutes which the away interval must reach below.
    webTime += std::chrono::seconds(130);
    Loop::SetFocus(false);
    Loop::PassRealTime(130);
    Loop::SetFocus(true);  // the game is loaded again
    ASSERT_TRUE(EntersGame());
    EXPECT_TRUE(Gems() == gems + promised || Game::MoneyController->MoneyLeftInt() >= cash + promised);
    EXPECT_GE(Game::CurrentCenter->OfflineController()->AwayInterval(), std::chrono::minutes(2));
}

// Takes the place of the ad: it waits until there is no current center and only then reports a
// reward, so the answer arrives in a game that is being taken down.
static Task<AdSignal> EndWhenThePlayerHasLeft(std::string) {
    co_await When([] { return !Game::CurrentCenter; });
    co_return AdSignal::Reward;
}

TEST_F(InterstitialTest, OneMayEndWhileTheGameCloses) {
    Play();
    AppLovinManager::Service().present = EndWhenThePlayerHasLeft;
    for (int reward = 0; reward < 5; reward++) {  // each draws its own
        Trigger(true);
        RunSeconds(0.2);
        Loop::RequestClose();
        EXPECT_TRUE(RunUntil(Loop::Quitting, 5));
        // Starts the game for the next round; after the last round it shows that the game can
        // still be entered.
        Play();
    }
}

TEST_F(InterstitialTest, WhoBuysThemOffMeanwhileSeesNone) {
    Play();
    BecomeDue();
    Trigger();
    RunSeconds(1);
    ASSERT_EQ(State(), EInterstitialState::BeforeAds);
    // The purchase falls into the announcement, so an ad that is already on its way has to be
    // dropped, not just the next one.
    Game::AdsController->PurchaseNoAds();
    RunSeconds(5);
    EXPECT_EQ(State(), EInterstitialState::None);
    EXPECT_FALSE(Sees("Skip"));
}

TEST_F(InterstitialTest, WhoHearsOfAdsCanGetOnWithHisWork) {
    Play();
    auto isAsked = [] { return UiManager::Instance()->IsShowing(UiElementType::InterstitialPromoScreen); };
    auto hear = [&] {
        UiManager::Instance()->ShowUiElement(UiElementType::InterstitialPromoScreen);
        RunSeconds(0.5);
        ASSERT_TRUE(isAsked());
    };
    hear();
    Keep("There will be ads");
    Tap("All right");
    RunSeconds(5);
    EXPECT_FALSE(isAsked());
    // Accepting the news starts no ad by itself; only the third answer below does that.
    EXPECT_EQ(State(), EInterstitialState::None);
    hear();
    Tap("No more ads");
    RunSeconds(0.5);
    EXPECT_TRUE(UiManager::Instance()->IsShowing(UiElementType::NoAdsPromoScreen));
    Back();
    RunSeconds(0.5);
    EXPECT_FALSE(isAsked());  // once more
    hear();
    Tap("Hear them now");
    RunSeconds(1);
    EXPECT_TRUE(Sees("Skip"));
}

TEST_F(InterstitialTest, WhoIsFreeOfAdsSeesNone) {
    Play();
    // The names must match exactly: a small letter in the first and the lacking prefix in the
    // second both leave the mode at None.
    Ads().SegmentationUpdated("Interstitial/soft");
    Ads().SegmentationUpdated("Hard");
    EXPECT_EQ(Ads().CurrentMode(), EInterstitialMode::None);
    Trigger();
    RunSeconds(0.5);
    EXPECT_EQ(State(), EInterstitialState::None);
    Game::AdsController->PurchaseNoAds();
    // Force gets an ad without a cooldown in other tests, but here it must not bring one.
    Trigger(true);
    RunSeconds(0.5);
    EXPECT_EQ(State(), EInterstitialState::None);
}

}  // namespace
