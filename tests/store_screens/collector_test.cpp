/*
 * Plays the screen of all cards: how many are found, which level they have and what they do.
 * OpenCards gives shards to two cards before it opens the screen, which is why the counts begin
 * with 2. Levels are read from the panel that is found by the card's title.
 */
#include "app/game_test.h"
#include "collection/card_collection.h"
#include "engine/canvas/label.h"
#include "store_screens/card_panel.h"

class CollectorTest : public GameTest {
protected:
    CollectorTest() : GameTest({540, 960}) {}
    void OpenCards() {
        Start();
        ASSERT_TRUE(EntersGame());
        RunSeconds(0.5);
        // Of 12 shards, 1 and 5 pay for the first two levels, and 6 are left.
        Of(CardId::Tips).AddShards(12);
        Of(CardId::RapidScanning).AddShards(1);
        Tap("Cards");
        RunSeconds(0.7);
    }
    static Card& Of(CardId id) { return *Game::Cards->GetCard(id); }
    std::string LevelOf(const char* title) { return Find<CardPanel>(title).levelText->text; }
};

TEST_F(CollectorTest, ShowsWhatIsFoundAndWhatEachCardDoes) {
    OpenCards();
    size_t common = Game::Cards->GetRarityGroup(Rarity::Common).size(), all = common;
    for (Rarity more : {Rarity::Rare, Rarity::Epic, Rarity::Legendary}) all += Game::Cards->GetRarityGroup(more).size();
    EXPECT_TRUE(Sees(fmt::format("2 of {} found", all)));
    EXPECT_TRUE(Sees(fmt::format("2 of {}", common)));
    EXPECT_EQ(LevelOf("Tip jar"), "2");
    EXPECT_EQ(Find<CardPanel>("Tip jar").currentTierText->text, "6");
    Keep("Cards");
    // 6 + 4 = 10 is just the price of level 3. Nothing is left over, so the card asks for the full
    // 20 below.
    Of(CardId::Tips).AddShards(4);  // a chest above this screen
    RunFrames(1);
    EXPECT_EQ(LevelOf("Tip jar"), "3");

    Tap("Tip jar");
    RunSeconds(0.7);
    Keep("Card");
    // Eight percent a level: 24 at level 3, 32 at level 4.
    EXPECT_TRUE(Sees("Income of the wards: +24%"));
    EXPECT_TRUE(Sees("Income of the wards: +32%"));  // at the next level
    EXPECT_TRUE(Sees("20 more"));
    Back();
    RunSeconds(0.4);
    EXPECT_FALSE(Sees("20 more"));

    Tap("Legendary");
    RunSeconds(0.7);
    Keep("LegendaryCards");
    Back();
    RunSeconds(0.4);
    EXPECT_FALSE(Sees("2 of 49 found"));
}
