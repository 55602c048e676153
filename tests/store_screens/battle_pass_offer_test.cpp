/*
 * Checks how the offer of a battle pass sums up its rewards before they are shown. The fixture
 * registers the types and writes small blueprints as JSON: five cards with a rarity and one
 * currency. The test hands rewards made of them to Merged, together with one card for each of
 * three rarities, and compares names, amounts and order.
 */
#include "store_screens/battle_pass_offer.h"

#include "core/core_test.h"
#include "economy/reward_items.h"
#include "start/all_types.h"

using namespace Utilities;
using testing::ElementsAre;
using testing::Pair;

class PassOfferTest : public CoreTest {
protected:
    PassOfferTest() {
        RegisterAllTypes();
        for (auto [name, rarity] : {std::pair("Common", "Common"),
                                    {"Rare", "Rare"},
                                    {"Epic", "Epic"},
                                    {"RareFind", "Rare"},
                                    {"Legend", "Legendary"}})
            Author(name, fmt::format(R"({{ "is": "EntityBlueprint", "controller": "CardItemController",
                "components": [ {{ "is": "CardItemSettings", "rarity": "{}" }} ] }})",
                                     rarity));
        // This text doesn't go through fmt::format, so its braces stand single.
        Author("Gems", R"({ "is": "EntityBlueprint", "controller": "CurrencyItemController",
            "components": [ { "is": "CurrencyItemSettings", "currency": "Gems" } ] })");
    }
    static Blueprint Of(const char* name) { return Blueprint(Content::Get<EntityBlueprint>(name)); }
    static ItemInstanceData Some(const char* name, int amount) { return {Of(name), {.value = amount}}; }
};

TEST_F(PassOfferTest, EqualRewardsAreShownAsOne) {
    // A range and a fixed amount add up at both ends: 5 to 10 and 100 make 105-110.
    ItemInstanceData range(Of("Gems"), {.mode = AmountMode::Range, .minValue = 5, .maxValue = 10});
    std::vector<std::pair<std::string, std::string>> shown;
    // RareFind 10 and Rare 15 come out as Rare 25, because the second list names Rare for that
    // rarity. It names no legendary card, so Legend keeps its own name.
    for (const ItemInstanceData& reward : BattlePassOfferScreen::Merged(
             {Some("RareFind", 10), Some("Epic", 5), range, Some("Rare", 15), Some("Legend", 1), Some("Gems", 100)},
             {Of("Common"), Of("Rare"), Of("Epic")}))
        shown.emplace_back(reward.blueprint.Config()->Name(), reward.amount.DisplayedValue());
    EXPECT_THAT(shown,
                ElementsAre(Pair("Gems", "105-110"), Pair("Legend", "1"), Pair("Epic", "5"), Pair("Rare", "25")));
}
