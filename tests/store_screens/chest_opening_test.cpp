#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "engine/canvas/label.h"
#include "screens/hospital_test.h"
#include "store_screens/card_panel.h"

struct ChestOpeningTest : HospitalTest {
    ChestOpeningTest() : HospitalTest({540, 960}) {}
    CardPanel& Pass() {
        return *Manager().GetActiveUiElement(UiElementType::ChestOpening)->Owner().Below<CardPanel>(true)[0];
    }
    bool IsOpen() { return Manager().IsShowing(UiElementType::ChestOpening); }
    void TapAnywhere() { Tap(vec2(270, 480)); }
};

TEST_F(ChestOpeningTest, CardsComeOneByOneAndEachTapGoesOn) {
    Game::Chests->AddShards({{CardId::Tips, 3}, {CardId::Joe, 1}});
    EXPECT_TRUE(RunUntil([this] { return Sees("1 / 2"); }, 2));
    EXPECT_EQ(Pass().Card()->CardId(), CardId::Tips);
    TapAnywhere();  // completes what moves
    RunFrames(1);
    EXPECT_EQ(Pass().levelText->text, "1");
    EXPECT_EQ(Pass().currentTierText->text, "2");
    Game::Chests->AddShards({{CardId::Willie, 1}});  // won meanwhile: joins the line
    Wait(0.2);
    TapAnywhere();
    Wait(2.5);
    EXPECT_TRUE(Sees("2 / 2"));
    EXPECT_EQ(Pass().Card()->CardId(), CardId::Joe);
    Back();  // is a tap, too
    Wait(2.5);
    ASSERT_TRUE(IsOpen());
    EXPECT_EQ(Pass().Card()->CardId(), CardId::Willie);
    TapAnywhere();
    Wait(0.5);
    EXPECT_FALSE(IsOpen());
}

TEST_F(ChestOpeningTest, ShardsRunThroughEveryLevelOnTheirWay) {
    Game::Chests->AddShards({{CardId::Tips, 20}});  // from nothing to the third level
    std::vector<std::string> levels;
    EXPECT_TRUE(RunUntil(
        [&] {
            if (!IsOpen()) return false;
            std::string level = Pass().levelText->text;
            if (levels.empty() || levels.back() != level) levels.push_back(level);
            return Pass().levelText->text == "3" && Pass().currentTierText->text == "4";
        },
        12));
    EXPECT_THAT(levels, testing::ElementsAre("0", "1", "2", "3"));
}

// To look at: WARDKEEPER_PICTURES=folder ./test ChestOpening
TEST_F(ChestOpeningTest, AChestShakesAndOpens) {
    Game::Chests->OpenTheChest(ChestType::Improved, true);
    for (int i = 0; i < 24; i++) {
        Wait(0.2);
        if (Picture::AreWanted()) Keep(fmt::format("Chest{:02}", i));
    }
    EXPECT_TRUE(Sees("1 / 4"));
}
