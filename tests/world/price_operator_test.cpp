/*
 * Checks price changes that are cut toward zero to multiples of m, for both pairs of fields.
 */
#include "world/price_operator.h"

#include <gtest/gtest.h>

TEST(PriceOperatorTest, PricesGrowInWholeSteps) {
    struct Case {
        float k;
        int m, price, expected;
    };
    // 0.1 of 1234 is 123.4, cut to 120; -10 is cut to -7; an m of 0 changes nothing.
    for (const Case& one :
         {Case{0.1f, 5, 1234, 1354}, Case{-0.25f, 10, 1000, 750}, Case{-0.1f, 7, 100, 93}, Case{3, 0, 1234, 1234}}) {
        PriceOperator first{.k1 = one.k, .m1 = one.m}, second{.k2 = one.k, .m2 = one.m};
        EXPECT_EQ(first.Operate(one.price, false), one.expected);
        EXPECT_EQ(second.Operate(one.price, true), one.expected);
        EXPECT_EQ(second.Operate(one.price, false), one.price);
    }
}
