#include "app/game.h"
#include "collection/card_collection.h"
#include "engine/canvas/label.h"
#include "screens/hospital_test.h"
#include "store_screens/card_panel.h"

struct CollectorTest : HospitalTest {
    CollectorTest() : HospitalTest({540, 960}) {}
    static Card& Of(CardId id) { return *Game::Cards->GetCard(id); }
    CardPanel& Tile(const std::string& title) { return Find<CardPanel>(title); }
    void OpenCards() {
        Tap("Cards");
        Wait(1);
    }
};

TEST_F(CollectorTest, ShowsWhatIsFoundAndWhatEachCardDoes) {
    Of(CardId::RapidScanning).AddShards(12);
    Of(CardId::Tips).AddShards(1);
    OpenCards();
    EXPECT_TRUE(Sees("2 of 49 found"));
    EXPECT_TRUE(Sees("2 of 15"));
    EXPECT_EQ(Tile("Quick X-ray").currentTierText->text, "6");
    EXPECT_EQ(Tile("Quick X-ray").thresholdText->text, "/10");
    EXPECT_EQ(Tile("Quick X-ray").levelText->text, "2");
    Keep("Cards");

    Of(CardId::RapidScanning).AddShards(4);  // a chest above this screen
    RunFrames(1);
    EXPECT_EQ(Tile("Quick X-ray").levelText->text, "3");

    Tap("Quick X-ray");
    Wait(0.7);
    EXPECT_TRUE(Sees("Time at the gate: <b>-15%</b>"));
    EXPECT_TRUE(Sees("Time at the gate: <b>-20%</b>"));  // at the next level
    EXPECT_TRUE(Sees("20 more"));
    Keep("Card");
    Back();
    Wait(0.5);
    EXPECT_FALSE(Sees("20 more"));
    Back();
    Wait(0.5);
    EXPECT_FALSE(Sees("2 of 49 found"));
}

TEST_F(CollectorTest, TabLeadsToItsRarity) {
    OpenCards();
    Tap("Legendary");
    Wait(1);
    Keep("LegendaryCards");
    EXPECT_TRUE(Sees("Honest scales"));
}
