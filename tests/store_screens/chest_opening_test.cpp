/*
 * Plays the screen that shows won cards one after the other. Play enters the game, then a test
 * adds shards or opens a chest and reads the level and the rest from the card panel. What a tap
 * does depends on the moment: very early it does nothing, during the movement it completes it, and
 * later it goes on to the next card or closes the screen. The waits between the taps are therefore
 * part of what is tested.
 */
#include "app/game_test.h"
#include "collection/chest_mechanic.h"
#include "economy/money.h"
#include "engine/canvas/label.h"
#include "store_screens/card_panel.h"
#include "store_screens/chest_popup.h"

class ChestOpeningTest : public GameTest {
protected:
    ChestOpeningTest() : GameTest({540, 960}) {}
    void Play() {
        Start();
        ASSERT_TRUE(EntersGame());
        RunSeconds(0.5);
    }
    static Weak<UIElement> Screen() { return UiManager::Instance()->GetActiveUiElement(UiElementType::ChestOpening); }
    // Needs the open screen, so whoever can't be sure of it asks Screen() first, as the conditions
    // of RunUntil do.
    static CardPanel& Pass() { return *Screen()->Owner().Below<CardPanel>(true)[0]; }
    void TapAnywhere() { Tap(vec2(270, 480)); }
};

TEST_F(ChestOpeningTest, CardsComeOneByOneAndEachTapGoesOn) {
    Play();
    Game::Chests->AddShards({{CardId::Tips, 3}, {CardId::Joe, 1}});
    ASSERT_TRUE(RunUntil([this] { return Sees("1 / 2"); }, 2));
    EXPECT_EQ(Pass().Card()->CardId(), CardId::Tips);
    TapAnywhere();  // too early: nobody has seen it yet
    EXPECT_EQ(Pass().levelText->text, "0");
    RunSeconds(0.3);
    TapAnywhere();  // completes what moves
    EXPECT_EQ(Pass().levelText->text, "1");
    EXPECT_EQ(Pass().currentTierText->text, "2");
    Game::Chests->AddShards({{CardId::Willie, 1}});  // won meanwhile: joins the line
    RunSeconds(0.2);
    TapAnywhere();
    RunSeconds(3);
    // Willie doesn't change this count, but is shown after the two that were in line before.
    EXPECT_TRUE(Sees("2 / 2"));
    EXPECT_EQ(Pass().Card()->CardId(), CardId::Joe);
    Back();  // is a tap, too
    RunSeconds(3);
    ASSERT_TRUE(Screen());
    EXPECT_EQ(Pass().Card()->CardId(), CardId::Willie);
    TapAnywhere();
    RunSeconds(0.5);
    EXPECT_FALSE(Screen());
}

TEST_F(ChestOpeningTest, OneTapClosesACardThatHasCome) {
    Play();
    Game::Chests->AddShards({{CardId::Tips, 4}});  // a new one, which rises to its first level
    ASSERT_TRUE(RunUntil([] { return Screen() && Pass().currentTierText->text == "3"; }, 2));
    RunSeconds(0.2);  // sooner nobody can answer what he has seen
    TapAnywhere();
    RunSeconds(0.5);
    EXPECT_FALSE(Screen());
}

TEST_F(ChestOpeningTest, ShardsRunThroughEveryLevelOnTheirWay) {
    Play();
    Game::Chests->AddShards({{CardId::Tips, 20}});  // from nothing to the third level
    std::vector<std::string> levels;
    // RunUntil asks this again and again. A level is noted when it differs from the last one, so a
    // skipped level would leave a gap in the list.
    auto arrives = [&] {
        if (!Screen()) return false;
        std::string level = Pass().levelText->text;
        if (levels.empty() || levels.back() != level) levels.push_back(level);
        // The levels cost 1, 5 and 10 shards, 16 together, so 20 shards end at level 3 with 4
        // left.
        return level == "3" && Pass().currentTierText->text == "4";
    };
    EXPECT_TRUE(RunUntil(arrives, 12));
    EXPECT_THAT(levels, testing::ElementsAre("0", "1", "2", "3"));
}

TEST_F(ChestOpeningTest, AChestForGemsTellsWhatIsInItAndOpensWhenPaid) {
    Play();
    Game::GemsController->AddGems(60, {});
    // Read after the 60 were added, so that the difference at the end is the price alone.
    int gems = Gems();
    UiElementInfo popup{.allowOther = true};
    popup.source.name = "ChestInfo";
    UiCommand::FromInfo(popup, ChestPopupParam{ChestType::Improved, ItemSourceID::Store})->EnqueueCommand();
    RunSeconds(0.6);
    Keep("ChestInfo");
    EXPECT_TRUE(Sees("First-aid chest"));
    Tap("Open");
    RunSeconds(0.6);
    Keep("ChestQuestion");
    Tap("Yes");
    EXPECT_TRUE(RunUntil([this] { return Sees("1 / 4"); }, 4));
    EXPECT_EQ(Gems(), gems - 60);
    EXPECT_FALSE(Sees("First-aid chest"));
}

// To look at: WARDKEEPER_PICTURES=folder ./test ChestOpening
TEST_F(ChestOpeningTest, AChestShakesAndOpens) {
    Play();
    Game::Chests->OpenTheChest(ChestType::Improved, true);
    // 18 pictures, 0.2 seconds apart, cover 3.6 seconds.
    for (int i = 0; i < 18; i++) {
        RunSeconds(0.2, 0.05);
        Keep(fmt::format("Chest{:02}", i));
    }
    EXPECT_TRUE(Sees("1 / 4"));
}
