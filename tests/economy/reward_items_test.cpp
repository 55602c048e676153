/*
 * Authors two currency items and a parcel holding both, grants the parcel and checks what arrives
 * in a Purse. The types are registered first, since the JSON refers to them by name. The Purse has
 * to exist before Grant, because the rewards reach its controllers through the Game globals.
 */
#include "economy/reward_items.h"

#include "core/core_test.h"
#include "economy/purse.h"
#include "start/all_types.h"

using namespace Utilities;

class RewardItemsTest : public CoreTest {};

TEST_F(RewardItemsTest, AContainerGivesAllItHoldsSoManyTimes) {
    RegisterAllTypes();
    Author("Gems", R"({ "is": "EntityBlueprint", "controller": "CurrencyItemController",
        "components": [ { "is": "CurrencyItemSettings", "currency": "Gems" } ] })");
    Author("Cash", R"({ "is": "EntityBlueprint", "controller": "CurrencyItemController",
        "components": [ { "is": "CurrencyItemSettings", "currency": "Cash" } ] })");
    Author("Parcel", R"({ "is": "EntityBlueprint", "controller": "ItemContainerController",
        "components": [ { "is": "ItemContainerSettings", "rewards": [
            { "item": "Gems", "amount": { "value": 10 } },
            { "item": "Cash", "amount": { "mode": "Range", "minValue": 5, "maxValue": 6 } } ] } ] })");
    Purse purse;
    ItemInstanceData parcel(Blueprint(Content::Get<EntityBlueprint>("Parcel")), {.value = 2});
    parcel.Grant();
    // Two times 10 gems. Cash is 5 to 6 each time, so twice that lies between 10 and 12.
    EXPECT_EQ(purse.gems->GemsLeft(), 20);
    EXPECT_GE(purse.money->MoneyLeft(), 10);
    EXPECT_LE(purse.money->MoneyLeft(), 12);

    const auto& rewards = As<IContainerItem>(parcel.item)->Rewards();
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[1].amount.DisplayedValue(), "5-6");
    EXPECT_GT(parcel.item->Priority(), rewards[0].item->Priority());
    EXPECT_GT(rewards[0].item->Priority(), rewards[1].item->Priority());  // gems before cash
}
