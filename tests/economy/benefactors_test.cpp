/*
 * Plays through the helpers of a hospital in a running game: a guest who doubles the income while
 * ads keep him, a sponsor who pays for an ad, a vault, and managers who lengthen the time that
 * counts offline. Tests call the controllers directly for the rules and tap the screen for what
 * the player sees. Several save, move webTime and call Start again, to prove that the state
 * survives a restart and that time away is counted properly. Play comes first in each test that
 * uses a controller, because the controllers are reached through the current centre.
 */
#include <algorithm>

#include "agents/guild_controller.h"
#include "app/app.h"
#include "app/cycle/game_state.h"
#include "app/game_test.h"
#include "app/time/time_system.h"
#include "collection/card_collection.h"
#include "economy/ads_controller.h"
#include "economy/income.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "economy/patron.h"
#include "economy/vault.h"
#include "economy/vip_campaign.h"
#include "engine/base/number_text.h"
#include "engine/flow/task.h"
#include "patients/patient_generator.h"
#include "progression/tutorial.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

using std::chrono::hours;
using std::chrono::minutes;

namespace {

// Those who help a hospital along: the guest of honour, the sponsor and the managers.
class BenefactorsTest : public GameTest {
protected:
    BenefactorsTest() : GameTest({540, 960}) {}
    void Play() {
        Start();
        ASSERT_TRUE(EntersGame());
        Game::CurrentCenter->GetMechanic<PatientGeneratorController>()->Deactivate();  // nobody else pays meanwhile
        RunSeconds(1);
    }
    // A lesson that this game counts as known.
    static void Teach(const char* lesson, AuxiliaryTutorialType type) {
        // A completed lesson is struck from the list first, so that it can be completed again and
        // the tests can watch that happen. The scenario is then created by the hash of its name,
        // and Forget lets its controller run on while the test steps the game.
        std::erase(Tutorial::Instance->Entity().GetComponent<TutorialStatusComponent>()->completed, type);
        Ref<Entity> entity =
            Tutorial::Instance->CreateScenarioEntity(*Game::GameState->Get(DimensionName::General), NameHash(lesson));
        MainControllerOf(*entity)->Initialize().Forget();
    }
    // Lets the game run until some text on the screen contains the words, for at most ten seconds.
    // A part of a sentence is enough.
    bool Hears(const std::string& words) {
        auto says = [&](const std::string& text) { return text.find(words) != text.npos; };
        return RunUntil([&] { return std::ranges::any_of(Texts(), says); }, 10);
    }
    void Goes() {  // on, by a tap anywhere
        RunSeconds(1, 0.05);
        Tap(vec2(270, 500));
        RunSeconds(1, 0.05);
    }
    // This and Factor look up the current centre on every call, so they can be used again after
    // another Start without holding on to an old controller.
    static VipCampaignController& Guest() { return *Game::CurrentCenter->VipCampaignController(); }
    static float Factor() { return Game::CurrentCenter->IncomeAndExpensesController()->TotalFactor().Value(); }
};

TEST_F(BenefactorsTest, CardsLeaveNoCrumbsOfCash) {
    Play();
    Card& support = *Game::Cards->GetCard(CardId::GovernmentSupport);
    const IncomeAndExpensesController& income = *Game::CurrentCenter->IncomeAndExpensesController();
    for (int level = 1; level <= 20; level++) {
        // AddShards takes a difference, so what the card already holds is subtracted to land
        // exactly on the wanted level.
        support.AddShards(LevelData::ShardsToLevel(level) - support.Shards());
        float subsidy = income.CenterSubsidy();  // 300 and so many per cent
        // A value equal to its own rounding is whole. Percentages in floats easily leave a
        // fraction, which would show up as crumbs in the balance.
        EXPECT_EQ(subsidy, std::round(subsidy)) << level;
        EXPECT_EQ(income.EffectiveBalance().Value(), std::round(income.EffectiveBalance().Value())) << level;
    }
}

TEST_F(BenefactorsTest, TheGuestStaysAsLongAsAdsKeepHim) {
    Play();
    Tap("Guest");
    RunSeconds(1);
    Keep("Guest of honour");
    EXPECT_FLOAT_EQ(Factor(), 1);
    for (int ads = 1; ads <= 12; ads++) {
        Guest().OnVideoWatched();
        // Each ad adds one WatchDuration until the cap is reached; the later of the twelve ads
        // bring no more time. The factor stays 2 however many were watched.
        TimeSpan wanted = std::min(ads * Guest().WatchDuration(), Guest().CampaignCap());
        EXPECT_NEAR(TotalSeconds(Guest().TimeLeft()), TotalSeconds(wanted), 1) << ads;
        EXPECT_FLOAT_EQ(Factor(), 2);
    }
    EXPECT_LT(Guest().NextAdDuration(), minutes(1));  // and none is offered
    RunSeconds(1);
    Keep("Guest at home");
    Back();

    // Away for twice as long as he stays: half of that time counts.
    DateTime now = Game::TimeSystem->DateTimeNow();
    // Half the time at a factor of 2 and half at 1 averages (2 + 1) / 2 = 1.5. The single minute
    // below lies wholly within his stay and keeps the full 2.
    EXPECT_NEAR(Guest().EstimateOfflineTotalCenterFactor(now, now + 2 * Guest().CampaignCap()), 1.5f, 0.01f);
    EXPECT_FLOAT_EQ(Guest().EstimateOfflineTotalCenterFactor(now, now + minutes(1)), 2);

    Game::MasterOfCoins->PurchaseFinancialManager(FinancialManagerType::Analyst);
    // The purchase ends the guest's visit: his factor of 2 gives way to the lasting 1.5, which the
    // screen shows as +50%.
    EXPECT_FALSE(Guest().IsActive().Value());
    EXPECT_FLOAT_EQ(Factor(), 1.5f);
    RunSeconds(1);
    EXPECT_TRUE(Sees("+50%"));
}

TEST_F(BenefactorsTest, TheGuestIsGoneWhenHisTimePassedMeanwhile) {
    Play();
    Guest().OnVideoWatched();
    // The state must be written before the clock moves, since the next Start reads it back. One
    // ad's worth of time is over after the ten hours.
    SaveWith(50);
    webTime += hours(10);
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_FALSE(Guest().IsActive().Value());
    EXPECT_FLOAT_EQ(Factor(), 1);
}

TEST_F(BenefactorsTest, AGuestOfAClockThatWasAheadPaysNoNights) {
    webTime += hours(24 * 60);
    Play();
    Guest().OnVideoWatched();
    Game::TimeSystem->FastForward(*Guest().Entity().GetComponent<VipCampaignStatusComponent>()->campaignTimer);
    SaveWith(50);
    // Seen from the corrected clock, the saved visit lies sixty days ahead. The eight hours asked
    // about below must not be multiplied by it, so their factor is 1.
    webTime -= hours(24 * 60);
    Start();
    ASSERT_TRUE(EntersGame());
    DateTime now = App::Time();
    EXPECT_FLOAT_EQ(Guest().EstimateOfflineTotalCenterFactor(now, now + hours(8)), 1);
}

TEST_F(BenefactorsTest, TheSponsorCallsAndPaysForAnAd) {
    Play();
    Tutorial::Instance->Reset();  // no lesson comes while he is awaited
    PatronMechanicController& patron = *Game::CurrentCenter->GetMechanic<PatronMechanicController>();
    EXPECT_EQ(patron.State().Value(), PromotionState::Cooldown);
    // The wait is limited to 305 seconds of game time, so a cooldown much longer than five minutes
    // fails here instead of hanging.
    ASSERT_TRUE(RunUntil([&] { return patron.State().Value() == PromotionState::Available; }, 305));
    RunSeconds(1);
    Keep("The sponsor calls");
    Tap("SponsorKey");
    RunSeconds(1);
    Keep("The sponsor's offer");
    int reward = patron.Reward();
    EXPECT_GT(reward, 0);
    EXPECT_TRUE(Sees("+" + Grouped(reward)));
    int cash = Game::MoneyController->MoneyLeftInt();
    patron.OnReward();
    // The first call returns the sponsor to his cooldown, so a second report of the same ad must
    // leave the cash alone.
    patron.OnReward();  // once
    EXPECT_EQ(Game::MoneyController->MoneyLeftInt(), cash + reward);
    EXPECT_EQ(patron.State().Value(), PromotionState::Cooldown);
}

TEST_F(BenefactorsTest, LessonsIntroduceTheSponsorAndTheGuest) {
    Play();
    Teach("PatronLesson", AuxiliaryTutorialType::new_game_patron);
    PatronMechanicController& patron = *Game::CurrentCenter->GetMechanic<PatronMechanicController>();
    // Skips the cooldown, because the lesson has nothing to present until the sponsor is
    // available.
    patron.ForceSetAvailableState();
    RunSeconds(40);
    ASSERT_TRUE(Hears("Mister Plum"));
    RunSeconds(1);
    Keep("Lesson of the sponsor");
    Goes();
    EXPECT_TRUE(Tutorial::Instance->IsCompleted(AuxiliaryTutorialType::new_game_patron));
    EXPECT_FALSE(Sees("No ads")) << "its key would take the place of his";
    patron.OnReject();
    EXPECT_TRUE(Sees("No ads"));

    Teach("VipCampaignLesson", AuxiliaryTutorialType::new_game_vip_campaign);
    RunSeconds(45);
    Tap("Guest");     // opens nothing yet
    RunSeconds(0.7);  // an answer that comes later looks like none
    ASSERT_TRUE(std::ranges::any_of(Texts(), [](auto& text) { return text.find("crown calls") != text.npos; }));
    RunSeconds(1);
    Keep("Lesson of the guest");
    EXPECT_FALSE(Sees("A guest of honour"));
    Goes();
    RunSeconds(1);
    Back();
    RunSeconds(1);
    EXPECT_TRUE(Sees("A guest of honour")) << "his first visit would be lost";
    // Remembered before the tap, to show that the first visit starts without counting as a watched
    // ad.
    int watched = Game::AdsController->TotalAdsWatched();
    Keep("First visit");
    Tap("Ad");
    RunSeconds(1);
    EXPECT_TRUE(Tutorial::Instance->IsCompleted(AuxiliaryTutorialType::new_game_vip_campaign));
    EXPECT_TRUE(Guest().IsActive().Value()) << "his first visit is free";
    EXPECT_EQ(Game::AdsController->TotalAdsWatched(), watched);
    EXPECT_FALSE(Game::AdsController->AllowClaim()) << "the next one isn't";
    Back();
    RunSeconds(1);
    Tap("Guest");
    RunSeconds(1);
    EXPECT_TRUE(Sees("A guest of honour"));
}

TEST_F(BenefactorsTest, TheVaultGivesBackWhatWasSpent) {
    Play();
    VaultController& vault = *Game::VaultController;
    vault.AddMoney(20000);
    // One twentieth of the money reaches the vault: 20000 / 20 = 1000.
    EXPECT_FLOAT_EQ(vault.CurrentMoney(), 1000);
    // One gem short of the price must fail, and the exact price must succeed and leave none.
    SaveWith(vault.GemsPrice() - 1);
    EXPECT_FALSE(vault.PurchaseVault());
    SaveWith(vault.GemsPrice());
    float cash = Game::MoneyController->MoneyLeft();
    EXPECT_TRUE(vault.PurchaseVault());
    EXPECT_FLOAT_EQ(Game::MoneyController->MoneyLeft(), cash + 1000);
    EXPECT_EQ(vault.CurrentMoney(), 0);
    EXPECT_EQ(Gems(), 0);

    float old = 2 * vault.Cap();  // an older game's may have held more
    vault.Entity().GetComponent<VaultComponent>()->currentMoney = old;
    // A vault that is already above its cap gains nothing from this, but loses nothing either: the
    // purchase below pays out the full old amount. An ordinary vault stops at the cap, as the huge
    // sum at the end shows.
    vault.AddMoney(100);
    SaveWith(vault.GemsPrice());
    cash = Game::MoneyController->MoneyLeft();
    EXPECT_TRUE(vault.PurchaseVault());
    EXPECT_FLOAT_EQ(Game::MoneyController->MoneyLeft(), cash + old);
    vault.AddMoney(1e9f);
    EXPECT_FLOAT_EQ(vault.CurrentMoney(), vault.Cap());
}

TEST_F(BenefactorsTest, ManagersAreSavedAndWalkAboutTheHospital) {
    Play();
    EXPECT_EQ(Game::IdleManagersController->OfflineHoursLimit().Value(), 1);
    for (IdleManagerType type : {IdleManagerType::Virologist, IdleManagerType::Leader})
        Game::IdleManagersController->PurchaseIdleManager(type);
    SaveWith(50);
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(Game::IdleManagersController->OfflineHoursLimit().Value(), 5);
    // Only the two managers bought before the restart may come back. The offline limit goes from 1
    // hour to 5 with them, and to 24 with the next two.
    EXPECT_FALSE(Game::IdleManagersController->HasManager(IdleManagerType::ChiefPhysician));
    for (IdleManagerType type : {IdleManagerType::ChiefPhysician, IdleManagerType::CEO})
        Game::IdleManagersController->PurchaseIdleManager(type);
    EXPECT_EQ(Game::IdleManagersController->OfflineHoursLimit().Value(), 24);
    Game::MasterOfCoins->PurchaseFinancialManager(FinancialManagerType::CFO);
    CameraController::FocusOn(Game::CurrentCenter->WorldObject()->Find("Managers")->World().position);
    RunSeconds(8);
    Keep("Managers");
    EXPECT_FLOAT_EQ(Factor(), 2);
}

TEST_F(BenefactorsTest, WhoeverIsKilledAfterAnAdHasWhatItBrought) {
    Play();
    KnowAllLessons();
    auto sponsor = [] { return Game::CurrentCenter->GetMechanic<PatronMechanicController>(); };
    SaveWith(0);
    // The sponsor is led through his states in order: available, then deciding, then rewarding.
    // Nothing is saved by the test afterwards, so the reward must have reached the disk by itself.
    sponsor()->ForceSetAvailableState();
    sponsor()->OnMakingDecision();
    sponsor()->OnReward();
    float cash = Game::MoneyController->MoneyLeft();
    Start();  // a new process, without a word to the old one
    ASSERT_TRUE(EntersGame());
    // At least as much, not exactly: the paying patients are switched off in Play, which this
    // second start does not go through.
    EXPECT_GE(Game::MoneyController->MoneyLeft(), cash);
    EXPECT_FALSE(Guest().IsActive().Value());
    Guest().OnVideoWatched();
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_TRUE(Guest().IsActive().Value());
}

}  // namespace
