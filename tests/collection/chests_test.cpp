/*
 * Opens chests in bulk and compares what came out with what the settings promise. A roll takes the
 * settings of a chest and the statistic of its type, which carries the streak without luck from
 * one chest to the next. So the statistic has to live through saving, and saves that end before
 * the later types must still load. The helpers find the content a result was made from and turn
 * the growing chance into an average share.
 */
#include "collection/chest_opening.h"
#include "core/core_test.h"
#include "core/ecs/entity_builder.h"
#include "start/all_types.h"

using testing::ElementsAre;

namespace {

class ChestsTest : public EngineTest {
protected:
    ChestsTest() {
        RegisterAllTypes();
        Content::SetFolders({});
    }
    static const ChestConfig& Chest(ChestType type) {
        auto settings = Content::Get<EntityBuilder>("GameInstance")->GetComponent(ChestsSettings::ClassAlias);
        return As<ChestsSettings>(settings)->GetChestConfig(type);
    }
};

// Which of the contents it was: luck only recolours common stacks, so their first number tells.
size_t ContentOf(const ChestConfig& chest, const ChestOpeningResult& result) {
    auto isCommon = [](const auto& stack) { return stack.rarity == Rarity::Common; };
    // Each kind of luck turned one common stack into a better one, so adding both back gives the
    // count before: 1 common stack left after both means 3 in the settings.
    auto common = std::ranges::count_if(result.shards, isCommon) + result.rareLuck + result.epicLuck;
    for (size_t i = 0; i < chest.contents.size(); i++) {
        const std::vector<ShardsInfo>& stacks = chest.contents[i].contentConfig.shards;
        // Tells contents apart as long as no two of a chest agree in both numbers.
        if (stacks.size() == result.shards.size() && std::ranges::count_if(stacks, isCommon) == common) return i;
    }
    ADD_FAILURE() << "no content of " << chest.Name() << " is like this";
    return 0;
}

// How often one is lucky when the chance grows by a step with each chest that was not.
double LuckyShare(const LuckSettings& settings) {
    // Adds up the chances that each chest of a streak is still reached, which gives the average
    // number of chests for one lucky one. With chances of 50 and then 100 percent that is 1 + 0.5
    // = 1.5, a share of two thirds.
    double chests = 0, unlucky = 1;
    for (int streak = 0; streak < settings.stepsToDefinitelyGetLucky; streak++) {
        chests += unlucky;
        unlucky *= 1 - settings.ActualLuck(true, streak) / 100.0;
    }
    return 1 / chests;
}

Ref<RegularChestsStatusComponent> FromSave(std::string_view bytes, int version = ProjectVersion::People) {
    BinaryReader reader(bytes, {.version = version});
    auto status = Make<RegularChestsStatusComponent>();
    status->LoadBinary(reader);
    return status;
}

}  // namespace

TEST_F(ChestsTest, HoldWhatTheirSettingsPromise) {
    constexpr int openings = 10000;
    for (ChestType type : {ChestType::Common, ChestType::Improved, ChestType::Expert, ChestType::Extraordinary}) {
        SCOPED_TRACE(NameOf(type));
        const ChestConfig& chest = Chest(type);
        auto status = Make<RegularChestsStatusComponent>();
        std::map<Rarity, int> shards;
        std::vector<int> contents(chest.contents.size());
        int rare = 0, epic = 0, total = 0, sinceRare = 0, longestWait = 0;
        for (int i = 0; i < openings; i++) {
            // Saving and loading in the middle of a streak must change neither the shares nor the
            // longest wait.
            if (i % 100 == 0) status = FromSave(Bytes(Saved(*status)));
            Ref<ChestOpeningResult> result = RollPreliminaryResult(chest, status->GetStatistic(type));
            contents[ContentOf(chest, *result)]++;
            rare += result->rareLuck;
            epic += result->epicLuck;
            // The lucky chest itself counts: two without luck and then a lucky one are a wait of
            // 3.
            longestWait = std::max(longestWait, ++sinceRare);
            if (result->rareLuck) sinceRare = 0;
            for (const ShardResult& stack : result->shards) {
                EXPECT_GT(stack.shards, 0);
                shards[stack.rarity] += stack.shards;
                total += stack.shards;
            }
        }
        fmt::print("{:14} lucky: {:.1f} % rare, {:.1f} % epic; shards in each:", fmt::format("{}", type),
                   rare * 100.0 / openings, epic * 100.0 / openings);
        for (auto [rarity, count] : shards) fmt::print(" {} {:.2f}", rarity, double(count) / openings);
        fmt::print("\n");

        int weights = 0;
        for (const ChestContentInfo& content : chest.contents) weights += content.weight;
        // A share measured over 10000 draws has a standard deviation of at most 0.005, so 0.015
        // leaves room for three of them.
        for (size_t i = 0; i < contents.size(); i++)
            EXPECT_NEAR(contents[i] / double(openings), chest.contents[i].weight / double(weights), 0.015);
        int each = chest.Amount(Rarity::None);
        // Only an amount that is not negative is held against the total.
        EXPECT_TRUE(each < 0 || total == each * openings);
        bool rolls = type != ChestType::Extraordinary;
        EXPECT_NEAR(rare / double(openings), rolls ? LuckyShare(chest.rareLuckSettings) : 0, 0.015);
        // Over so many chests the worst streak has to come up once, and none may be longer than
        // the settings allow.
        EXPECT_TRUE(!rolls || longestWait == chest.rareLuckSettings.stepsToDefinitelyGetLucky);
    }
}

TEST_F(ChestsTest, TheFirstIsAlwaysLucky) {
    // The fresh status is a temporary that lives to the end of this statement, long enough for the
    // roll.
    Ref<ChestOpeningResult> first =
        RollPreliminaryResult(Chest(ChestType::Expert), Make<RegularChestsStatusComponent>()->GetStatistic({}));
    EXPECT_TRUE(first->rareLuck && first->epicLuck);
    std::vector<Rarity> rarities;
    for (const ShardResult& stack : first->shards) rarities.push_back(stack.rarity);
    // Luck made one of them rare and one epic, which leaves a single common stack.
    EXPECT_THAT(rarities, ElementsAre(Rarity::Common, Rarity::Rare, Rarity::Rare, Rarity::Rare, Rarity::Epic,
                                      Rarity::Epic));  // three common ones by the settings
}

// Seven bytes for each type; older saves end before the later types.
TEST_F(ChestsTest, StatisticsFitOldSaves) {
    auto status = Make<RegularChestsStatusComponent>();
    // Types 3 and 4 share one statistic, so the numbers are added: 4 + 5 = 9. The seven types
    // therefore make six entries, 42 bytes in all.
    for (int type : {0, 1, 2, 3, 4, 20, 21}) status->GetStatistic(ChestType(type)).chestsOpened += type + 1;
    std::string bytes = Bytes(Saved(*status));
    ASSERT_EQ(bytes.size(), 42u);
    struct Case {
        int version;
        size_t read;
        int extraordinary, event_2;
    };
    // Each version gets just the bytes its saves had: three entries, five, or all six. What is not
    // there has to stay at zero.
    for (auto [version, read, extraordinary, event_2] :
         std::vector<Case>{{4999, 21, 0, 0}, {19999, 35, 9, 0}, {20000, 42, 9, 22}}) {
        Ref<RegularChestsStatusComponent> old = FromSave(std::string_view(bytes).substr(0, read), version);
        EXPECT_EQ(old->GetStatistic(ChestType::Expert).chestsOpened, 3);
        EXPECT_EQ(old->GetStatistic(ChestType::ExtraordinaryEvent2).chestsOpened, extraordinary);
        EXPECT_EQ(old->GetStatistic(ChestType::Event_2_Chest).chestsOpened, event_2);
    }
}
