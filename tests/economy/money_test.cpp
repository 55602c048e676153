/*
 * Checks how cash and gems are added, spent and kept within limits, both through the controllers
 * and through PlayerResources. PlayerResources is handed only the cost, so a Purse has to be built
 * before it is asked. The fixture writes each gems message down as text, which lets a test compare
 * sign, amount and new balance in one go.
 */
#include "economy/money.h"

#include "app/app.h"
#include "economy/price.h"
#include "economy/purse.h"
#include "services/dev_to_dev.h"
#include "stage/engine_test.h"

using testing::ElementsAre;

class MoneyTest : public EngineTest {
protected:
    MoneyTest() {
        heard = App::MessageBroker.Receive<GemsBalanceMessage>().Subscribe([this](GemsBalanceMessage message) {
            messages.push_back(fmt::format("{}{} = {}", message.isAdded ? "+" : "-", message.delta, message.gems));
        });
    }
    std::vector<std::string> messages;
    // Declared after messages and so destroyed before it, while the vector its callback writes to
    // still exists.
    Subscription heard;
};

TEST_F(MoneyTest, APriceIsPaidWholeOrNotAtAll) {
    Purse purse(100, 7);
    std::vector<float> balances;
    // Subscribing delivers the current balance at once, which is why the list begins with 100
    // before anything is spent.
    Subscription watch = purse.money->Money().Subscribe([&](float cash) {
        balances.push_back(cash);
        EXPECT_EQ(purse.entity->GetComponent<MoneyStatusComponent>()->money, cash);  // a save now would be right
    });

    EXPECT_FALSE(PlayerResources::CanSpendCost(CostInfo::Cash(101)));
    EXPECT_FALSE(PlayerResources::TrySpendCost(CostInfo::Cash(101)));
    EXPECT_FALSE(PlayerResources::TrySpendCost(CostInfo::Gems(8)));
    EXPECT_THAT(balances, ElementsAre(100));
    EXPECT_THAT(messages, ElementsAre());

    EXPECT_TRUE(PlayerResources::CanSpendCost(CostInfo::Cash(100)));
    EXPECT_TRUE(PlayerResources::TrySpendCost(CostInfo::Cash(100)));
    EXPECT_TRUE(PlayerResources::TrySpendCost(CostInfo::Gems(7)));
    EXPECT_THAT(balances, ElementsAre(100, 0));
    EXPECT_THAT(messages, ElementsAre("-7 = 0"));
    EXPECT_EQ(purse.entity->GetComponent<GemsStatusComponent>()->gems, 0);
    // An unknown currency throws; it is not refused quietly like a price that is too high.
    EXPECT_THROW((void)PlayerResources::TrySpendCost({Currency(5), 1}), Error);
}

TEST_F(MoneyTest, ALossTakesNoMoreThanThereIs) {
    Purse purse(10.5f);
    purse.money->AddMoney(2.25f);
    // Floats hold 10.5 + 2.25 exactly, so the comparison can be exact. The whole number is cut to
    // 12, not rounded to 13.
    EXPECT_EQ(purse.money->MoneyLeft(), 12.75f);
    EXPECT_EQ(purse.money->MoneyLeftInt(), 12);
    purse.money->AddMoney(-100);
    EXPECT_EQ(purse.money->MoneyLeft(), 0);

    purse.gems->AddGems(5, CurrencyAccrualType::Bought);
    EXPECT_THAT(messages, ElementsAre("+5 = 5"));
}

TEST_F(MoneyTest, APurseHoldsNothingThatIsNoSum) {
    constexpr float most = std::numeric_limits<float>::max();
    // NaN and -5 are read as 0. The other purse starts at its limits, so a gain must stop there:
    // 2147483646 + 5 gives 2147483647 and doesn't overflow.
    Purse broken(NAN, -5), full(most, INT_MAX - 1);
    EXPECT_EQ(broken.money->MoneyLeft(), 0);
    EXPECT_EQ(broken.gems->GemsLeft(), 0);
    full.money->AddMoney(most);
    full.gems->AddGems(5, CurrencyAccrualType::Earned);
    EXPECT_EQ(full.money->MoneyLeft(), most);
    EXPECT_EQ(full.gems->GemsLeft(), INT_MAX);
    EXPECT_THROW(full.money->AddMoney(NAN), Error);
    // Paying -1 would otherwise add 1, and NaN would pass a bare test for "price > balance", which
    // is false for it.
    for (float sum : {-1.f, NAN}) EXPECT_FALSE(full.money->TrySpendMoney(sum));
    EXPECT_FALSE(full.gems->TrySpendGems(-1));
    EXPECT_EQ(full.money->MoneyLeft(), most);
}

TEST_F(MoneyTest, CashPricesComeBeforeGemsPrices) {
    std::vector<CostInfo> prices = {CostInfo::Gems(5), CostInfo::Cash(900), CostInfo::Cash(100)};
    // Currency decides first and the amount second, so 900 cash still stands before 5 gems.
    std::ranges::sort(prices);
    EXPECT_THAT(prices, ElementsAre(CostInfo::Cash(100), CostInfo::Cash(900), CostInfo::Gems(5)));
}
