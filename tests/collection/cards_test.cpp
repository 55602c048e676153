/*
 * Checks how the player's cards count, act and are saved. Shards are what is stored; the level
 * follows from them, and from the level the factor a card applies. Most tests put an Album around
 * a fresh or loaded status, add shards and look at what changed. The fixture registers the types
 * first, as the Album builds its entity from content.
 */
#include "collection/album.h"
#include "collection/special_worker_cards.h"
#include "core/core_test.h"
#include "start/all_types.h"

using testing::ElementsAre;

namespace {

class CardsTest : public EngineTest {
protected:
    CardsTest() {
        RegisterAllTypes();
        Content::SetFolders({});
    }
};

}  // namespace

TEST_F(CardsTest, ShardsMakeLevels) {
    // Level, shards beyond it and shards needed for the next. From level 6, at 186 shards, each
    // level costs 100: 1000 - 186 = 814, so 8 levels more and 14 over.
    const std::vector<std::pair<int, LevelData>> cases = {
        {0, {0, 0, 1}},      {1, {1, 0, 5}},     {5, {1, 4, 5}},     {6, {2, 0, 10}},
        {185, {5, 99, 100}}, {186, {6, 0, 100}}, {286, {7, 0, 100}}, {1000, {14, 14, 100}},
    };
    for (auto [shards, expected] : cases) {
        EXPECT_EQ(LevelData::FromShards(shards), expected) << shards;
        EXPECT_EQ(LevelData::ShardsToLevel(expected.level) + expected.tier, shards);
    }
}

TEST_F(CardsTest, EveryNumberHasItsCard) {
    Album album;
    for (const EnumMember& member : MembersOf(CardId{})) {
        // Zero and the names for the ends of a range are no cards of their own.
        bool isMarker = member.value == 0 || member.name.ends_with("First") || member.name.ends_with("Last");
        if (isMarker) continue;
        EXPECT_EQ(album.cards->GetCard(CardId(member.value))->CardId(), CardId(member.value));
    }
    EXPECT_EQ(album.cards->GetCard(CardId::OrderlyLast), album.cards->GetRarityGroup(Rarity::Common).front());
}

TEST_F(CardsTest, ALevelMovesTheFactorUpToItsCap) {
    // 5 percent a level up to 30: level 7 would give 35 and stays at 30. The negative pair mirrors
    // it.
    CappedValue more{5, 30}, less{-5, -30};
    for (auto [level, term] : std::vector<std::pair<int, int>>{{0, 0}, {1, 5}, {6, 30}, {7, 30}}) {
        EXPECT_FLOAT_EQ(more.Factor(level), 1 + term / 100.f);
        EXPECT_FLOAT_EQ(less.Factor(level), 1 - term / 100.f);
    }

    Album album;
    Ref<Card> tips = album.cards->GetCard(CardId::Tips);
    EXPECT_EQ(album.Factor(CardId::Tips), 1);
    EXPECT_THAT(tips->StatsToDisplay(), ElementsAre(Card::StatText{Stat::Income, "+8%"}));  // what it would give
    int heard = 0;
    // Whoever hears of a change must already find the new factor. The steps are added, 8 and 8 to
    // 16 percent, not multiplied.
    Subscription changes =
        tips->OnChanged().Subscribe([&] { EXPECT_FLOAT_EQ(album.Factor(CardId::Tips), ++heard == 1 ? 1.08f : 1.16f); });
    tips->AddShards(1);
    // Six shards in all, which is level 2.
    tips->AddShards(5);
    EXPECT_EQ(heard, 2);
}

// A count, then the alias, the number and the shards of each card.
TEST_F(CardsTest, KeepTheirShardsInASave) {
    const std::string saved = "02 5F 4E 63 00 00 00 04 00 00 00 5F 4E 07 00 00 00 06 00 00 00";
    Ref<CardCollectionsStatus> status = Loaded<CardCollectionsStatus>(saved);
    EXPECT_EQ(Saved(*status), saved);

    Album album(status);
    EXPECT_EQ(album.cards->GetCard(CardId::Tips)->Level(), 2);
    EXPECT_EQ(status->data.front()->cardId, CardId(99));  // no longer made, but kept
    EXPECT_EQ(status->data.front()->shards, 4);
    // The collection works on the status it was given, so the new shard shows in what would be
    // saved next.
    album.cards->GetCard(CardId::Tips)->AddShards(1);
    EXPECT_EQ(status->data[1]->shards, 7);
}

TEST_F(CardsTest, BringTheirWorkersByKind) {
    Album album;
    EXPECT_THAT(album.cards->GetSpecialWorkers(), ElementsAre());
    // With a kind named, workers are listed even if their cards have no shards; without one, only
    // those the player has.
    EXPECT_EQ(album.cards->GetSpecialWorkers(AgentType::Orderly).size(), 11u);
    EXPECT_THAT(album.cards->GetSpecialWorkers(AgentType::Mentor), ElementsAre());
    album.cards->GetCard(CardId::Willie)->AddShards(1);
    ASSERT_EQ(album.cards->GetSpecialWorkers().size(), 1u);
    EXPECT_EQ(album.cards->GetSpecialWorkers().front()->ConfigId(), NameHash("WorkerWillieAgent"));

    auto doctor = album.cards->GetCard<DoctorStrangeScientistCard>(CardId::DoctorStrange);
    EXPECT_EQ(doctor->ModifiedOfflineTimeInHours(8, true), 8);
    doctor->AddShards(1);  // 10 % and 20 minutes
    // A tenth more than 8 hours is 8.8, and the 20 minutes come on top.
    EXPECT_FLOAT_EQ(doctor->ModifiedOfflineTimeInHours(8, false), 8.8f + 20 / 60.f);
    // With true only a tenth of the bonus is left: 1 percent and 2 minutes.
    EXPECT_FLOAT_EQ(doctor->ModifiedOfflineTimeInHours(8, true), 8.08f + 2 / 60.f);
}
