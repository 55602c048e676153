/*
 * Plays through the gifts of a running game: free cards, chests, a new center's thanks and the
 * daily gift. The tests enter the game with Play and move time in three ways: RunSeconds lets
 * frames pass, Pass shifts the server's clock within the game, and webTime changes what the next
 * start will find. Quit and then Play is an orderly restart, while Play alone stands for a kill.
 * Shards, gems and timers are checked besides what is on the screen.
 */
#include "app/game_test.h"
#include "app/time/server_time.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "collection/free_card.h"
#include "collection/zero_cured.h"
#include "economy/daily_rewards.h"
#include "economy/money.h"
#include "modules/sector.h"
#include "patients/patients_community.h"
#include "progression/tutorial.h"
#include "start/autopilot.h"
#include "ui/magnet.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

// What the player gets for nothing, in the running game.
class GiftsTest : public GameTest {
protected:
    void Play() {
        Start();
        // A failure here leaves Play only, not the test that called it.
        ASSERT_TRUE(EntersGame());
        Tutorial::Instance->Reset();  // no lesson comes while hours pass
    }
    // Runs no frame, so the tests let some pass afterwards where the game has to notice the new
    // time.
    static void Pass(double hours) { App::ServerTimeController->AddCheatTimeShift(Seconds(hours * 3600)); }
    static double HoursLeft(const SimpleTimer& timer) { return TotalSeconds(timer.TimeLeft()) / 3600; }
    // Taps through what was won; true once it has been seen and is gone.
    bool CloseOpening() {
        bool isOpen = UiManager::Instance()->IsShowing(UiElementType::ChestOpening);
        if (isOpen) Back();
        // Meant to be asked again and again, as wasOpen keeps the answer of the last call. True
        // comes just once, when the opening was there last time and is gone now; after that the
        // next chest can be awaited.
        return std::exchange(wasOpen, isOpen) && !isOpen;
    }
    bool wasOpen = false;
    int Shards() {
        int shards = 0;
        for (const auto& [id, card] : Game::Cards->AllCards()) shards += card->Shards();
        return shards;
    }
};

TEST_F(GiftsTest, AFreeCardComesAgainAfterItsCooldown) {
    Play();
    Tap("Free");
    RunSeconds(0.5);
    Keep("FreeCard");
    Tap("Claim");
    ASSERT_TRUE(RunUntil([this] { return CloseOpening(); }, 10));
    ASSERT_TRUE(RunUntil([this] { return Sees("More of the same?"); }, 5));
    RunSeconds(0.5);
    Keep("FreeCardMore");
    Tap("Watch");
    RunSeconds(6);
    Tap("Wonderful");
    ASSERT_TRUE(RunUntil([this] { return Shards() == 4; }, 5));
    ASSERT_TRUE(RunUntil([this] { return CloseOpening(); }, 10));
    // The second card is offered only once, and then the four hours run.
    EXPECT_FALSE(Sees("More of the same?"));
    FreeCardMechanic& free = *Game::FreeCardMechanic;
    EXPECT_NEAR(HoursLeft(*free.CooldownTimer()), 4, 0.01);
    // A claim during the cooldown gives nothing.
    free.ClaimCard();
    EXPECT_EQ(Shards(), 4);

    Pass(1);  // more shards of the helicopter shorten the rest, and never lengthen it
    RunSeconds(0.1);
    Ref<Card> helicopter = Game::Cards->GetCard(CardId::HelicopterDelivery);
    helicopter->AddShards(LevelData::ShardsToLevel(20));
    // The hour already waited counts against the shorter cooldown, too.
    double total = TotalSeconds(free.Cooldown()) / 3600;
    EXPECT_LT(total, 4);
    EXPECT_NEAR(HoursLeft(*free.CooldownTimer()), total - 1, 0.01);
    // A single shard does not reach the next level here, so the timer stays as it was.
    helicopter->AddShards(1);
    EXPECT_NEAR(HoursLeft(*free.CooldownTimer()), total - 1, 0.01);

    Pass(total - 1);
    RunSeconds(1);
    EXPECT_EQ(free.CardState().Value(), FreeCardState::Available);
}

// Who starts without a network while the machine's clock is wrong.
TEST_F(GiftsTest, AClockThatWasAheadHoldsNothingBack) {
    webTime += std::chrono::hours(10000);
    Play();
    Game::FreeCardMechanic->ClaimCard();
    ASSERT_TRUE(RunUntil([this] { return CloseOpening(); }, 10));
    Back();
    RunSeconds(0.5);
    Quit();
    // One hour later than before the clock went wrong, but 9999 hours before the time the first
    // game saw. Both waits have to start at their full length, neither stretched by the difference
    // nor skipped.
    webTime -= std::chrono::hours(9999);
    Play();
    EXPECT_NEAR(HoursLeft(*Game::FreeCardMechanic->CooldownTimer()), 4, 0.01);
    EXPECT_NEAR(HoursLeft(*Game::DailyRewardsController->Timer()), 16, 0.01);
}

TEST_F(GiftsTest, WhatAChestGaveOutlivesAKill) {
    Play();
    Game::Chests->OpenTheChest(ChestType::Improved, true);
    // Counted before the opening is on the screen: the shards are given at once, and the window
    // only shows them.
    int won = Shards();
    EXPECT_GT(won, 0);
    ASSERT_TRUE(RunUntil([] { return UiManager::Instance()->IsShowing(UiElementType::ChestOpening); }, 5));
    Play();  // a new process, without a word to the old one
    EXPECT_EQ(Shards(), won);
    RunSeconds(2);
    EXPECT_FALSE(UiManager::Instance()->IsShowing(UiElementType::ChestOpening));
}

TEST_F(GiftsTest, ACenterThanksOnceForItsFirstPatients) {
    Play();
    CenterController& center = *Game::CurrentCenter;
    center.Sectors().front()->PatientsCommunity()->AddCured(center.ZeroCuredMechanic()->CuredRequired());
    ASSERT_TRUE(RunUntil([this] { return Sees("A thank-you from the town"); }, 5));
    Tap(vec2(5, 240));  // meant for what was there before
    RunSeconds(0.5);
    ASSERT_TRUE(Sees("A thank-you from the town"));
    Keep("CenterGift");
    Back();  // accepts it, too
    EXPECT_EQ(Game::Cards->GetCard(CardId::Engineer)->Shards(), 3);
    ASSERT_TRUE(RunUntil([this] { return CloseOpening(); }, 10));

    // The claim has to be in the save, or the same cured patients would bring the gift again.
    Quit();
    Play();
    RunSeconds(2);
    EXPECT_FALSE(Sees("A thank-you from the town"));
    EXPECT_EQ(Shards(), 3);
}

TEST_F(GiftsTest, EveryFifthFreeCardIsRare) {
    Play();
    FreeCardMechanic& free = *Game::FreeCardMechanic;
    std::vector<Rarity> rarities;
    for (int i = 0; i < 11; i++) {
        // Comes before the question below, which therefore has to be answered as if this card had
        // not been given.
        if (i == 2) free.GrantFreeCard(CardId::Quorrendel);  // by a lesson: does not count
        bool isRare = free.IsNextCardRare();
        free.ClaimCard();
        EXPECT_EQ(free.CurrentCard()->Rarity() == Rarity::Rare, isRare);
        // Leaving out the round with the lesson's card makes ten. The fifth and the tenth, from i
        // = 5 and i = 10, have to be the rare ones.
        if (i != 2) rarities.push_back(free.CurrentCard()->Rarity());
        // The whole cooldown, so that the next round can claim again.
        Pass(4);
        RunFrames(2);
    }
    for (size_t i = 0; i < rarities.size(); i++)
        EXPECT_EQ(rarities[i], (i + 1) % 5 ? Rarity::Common : Rarity::Rare) << i;
}

TEST_F(GiftsTest, TheAutopilotTakesEachThatComesByItself) {
    Play();
    Quit();
    // The daily gift comes only with a start, so the autopilot needs one after the 16 hours.
    webTime += std::chrono::hours(16);
    Play();
    auto autopilot = Make<MorlowAutopilot>(Make<AutopilotConfig>());
    autopilot->OnCenterLoad();
    CenterController& center = *Game::CurrentCenter;
    center.Sectors().front()->PatientsCommunity()->AddCured(center.ZeroCuredMechanic()->CuredRequired());
    EXPECT_TRUE(RunUntil([&] { return center.ZeroCuredMechanic()->IsRewardClaimed(); }, 10));
    EXPECT_TRUE(RunUntil([] { return Game::DailyRewardsController->LastClaimedIndex() == 0; }, 10));
    EXPECT_TRUE(RunUntil([] { return UiManager::Instance()->IsNothingRead(); }, 10));
    autopilot->OnCenterUnload();
}

TEST_F(GiftsTest, ATapBesideAnOfferLeavesItOpen) {
    Play();
    Game::FreeCardMechanic->ClaimCard();
    ASSERT_TRUE(RunUntil([this] { return CloseOpening(); }, 10));
    ASSERT_TRUE(RunUntil([this] { return Sees("More of the same?"); }, 5));
    // Long enough that the tap is not ignored merely for coming too early.
    RunSeconds(2);
    Tap(vec2(5, 240));
    RunSeconds(0.5);
    EXPECT_TRUE(Sees("More of the same?"));
    Back();
    RunSeconds(0.5);
    EXPECT_FALSE(Sees("More of the same?"));
}

TEST_F(GiftsTest, ADailyGiftComesWithTheFirstStartSixteenHoursAfterTheLast) {
    auto game = Content::Get<EntityBuilder>("GameInstance");  // changed as long as somebody holds it
    // Two known days, so that the first gift is gems and the second a card, whatever the settings
    // hold.
    CastTo<DailyRewardsSettings>(game->GetComponent(DailyRewardsSettings::ClassAlias))->days = {
        DailyRewardType::GemsSmall, DailyRewardType::CommonCard};
    Play();
    int gems = Gems();
    Quit();
    // 955 minutes, five short of the 16 hours. The 6 minutes from Pass then cross the limit, but
    // during a game and not at its start.
    webTime += std::chrono::minutes(16 * 60 - 5);
    Play();
    Pass(0.1);
    RunSeconds(2);
    EXPECT_FALSE(Sees("Daily gift")) << "not in the middle of something";
    Quit();
    // Now 961 minutes since the first start, and seen at a start.
    webTime += std::chrono::minutes(6);
    Play();
    ASSERT_TRUE(RunUntil([this] { return Sees("Daily gift"); }, 5));
    RunSeconds(0.5);
    Keep("DailyGift");
    Pass(30);  // it waits
    Tap("Claim");
    RunSeconds(0.5);
    Keep("DailyGiftClaimed");
    EXPECT_EQ(UiManager::Instance()->expandedSafe->Below<MagnetCashEffect>(false).size(), 1);  // gems fly
    // The gems are already paid while the effect is still flying.
    EXPECT_EQ(Gems(), gems + 25);
    EXPECT_EQ(Game::DailyRewardsController->LastClaimedIndex(), 0);
    Back();
    RunSeconds(0.5);
    EXPECT_FALSE(Sees("Daily gift"));

    // One gift, however long.
    Quit();
    // Time enough for six waits of 16 hours, but the index may move on by one only.
    webTime += std::chrono::hours(100);
    Play();
    ASSERT_TRUE(RunUntil([this] { return Sees("Daily gift"); }, 5));
    Back();  // takes it, too
    RunSeconds(0.5);
    EXPECT_EQ(Game::DailyRewardsController->LastClaimedIndex(), 1);
    // The second of the two days set above, a single common card.
    EXPECT_EQ(Shards(), 1);
    EXPECT_EQ(Game::DailyRewardsController->Status(), DailyRewardStatus::Cooldown);
}
