/*
 * Pins down how a time of day wraps at midnight, compares, prints, saves and is drawn at random.
 */
#include "app/time/time_values.h"

#include "core/core_test.h"

TEST(IntradayTimeTest, CountsWithinADay) {
    using Time = IntradayTime;
    EXPECT_EQ((Time{0, 0} - Time{0, 1}), (Time{23, 59}));
    EXPECT_EQ((Time{1, 10} - Time{23, 50}), (Time{1, 20}));
    EXPECT_EQ((Time{5, 30} - Time{5, 30}), (Time{0, 0}));
    // Minutes are not carried over: this is 0:90, and the hours are compared first.
    EXPECT_LT(Time::FromMinutes(90), (Time{1, 0}));
    EXPECT_EQ(Time::FromMinutes(90).TotalSeconds(), 5400);
    EXPECT_EQ((Time{9, 5}).ToString(), "9:5");
    EXPECT_EQ(Saved(Time{9, 5}), "09 05");
    EXPECT_EQ(DateTimeExtensions::ToIntradayTime(std::chrono::minutes(24 * 60 + 195)), (Time{3, 15}));

    // An end that is not after the start leaves just the start.
    for (Time end : {Time{9, 0}, Time{8, 0}}) EXPECT_EQ((Time{9, 0}).RandomInRange(end), std::chrono::hours(9));
    TimeSpan drawn = Time{8, 0}.RandomInRange({8, 1});
    EXPECT_TRUE(drawn >= std::chrono::hours(8) && drawn < std::chrono::hours(8) + std::chrono::minutes(1));
}
