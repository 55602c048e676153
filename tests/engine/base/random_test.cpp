/*
 * Checks that Random keeps to its ranges, fills them evenly and repeats itself for the same seed.
 */
#include "engine/base/random.h"

#include <gtest/gtest.h>

TEST(Random, WholeNumbersStayBelowTheEnd) {
    Random random(1);
    int seen[3] = {};
    for (int i = 0; i < 3000; i++) seen[random.Int(-1, 2) + 1]++;
    for (int count : seen) EXPECT_NEAR(count, 1000, 150);
    EXPECT_EQ(random.Int(3, 4), 3);
    // An empty or reversed range gives its start.
    EXPECT_EQ(random.Int(0, 0), 0);
    EXPECT_EQ(random.Int(5, 2), 5);
    // This range is 4294967295 wide, more than a signed 32-bit number holds.
    EXPECT_LT(random.Int(INT32_MIN, INT32_MAX), INT32_MAX);
}

TEST(Random, FloatsFillTheirRange) {
    Random random(1);
    float low = 9, high = -9;
    for (int i = 0; i < 3000; i++) {
        float value = random.Float(-2, 3);
        low = std::min(low, value);
        high = std::max(high, value);
    }
    EXPECT_GE(low, -2);
    EXPECT_LE(high, 3);
    EXPECT_NEAR(low, -2, 0.01);
    EXPECT_NEAR(high, 3, 0.01);
}

TEST(Random, OneSeedGivesOneSequenceOnEveryMachine) {
    Random random(42);
    // Exact values pin the algorithm itself; another one would change what each seed gives.
    EXPECT_EQ(random.Int(0, 1000), 741);
    EXPECT_EQ(random.Int(0, 1000), 159);
    EXPECT_EQ(random.Int(0, 1000), 278);
}
