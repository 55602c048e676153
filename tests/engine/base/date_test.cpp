/*
 * Checks ticks, calendar parts, steps by months and fractions of seconds. A tick is 100
 * nanoseconds, so the half second in the first test adds 5,000,000 of them.
 */
#include "engine/base/date.h"

#include <cmath>

#include <gtest/gtest.h>

TEST(Date, CountsTicksSinceYearOne) {
    // What a time server answers: seconds since 1900.
    DateTime date = Date(1900, 1, 1) + Seconds(3'913'056'000.5);
    EXPECT_EQ(date.time_since_epoch().count(), 638'396'640'005'000'000);

    DateParts parts = PartsOf(Date(2024, 12, 31, 23, 59, 58) + Seconds(0.25));
    EXPECT_EQ(parts.year, 2024);
    EXPECT_EQ(parts.month, 12);
    EXPECT_EQ(parts.day, 31);
    EXPECT_EQ(parts.hour, 23);
    EXPECT_EQ(parts.minute, 59);
    EXPECT_EQ(parts.second, 58);
    EXPECT_EQ(parts.millisecond, 250);
    EXPECT_EQ(parts.dayOfYear, 366);
    EXPECT_EQ(parts.dayOfWeek, DayOfWeek::Tuesday);
    EXPECT_EQ(PartsOf(DateTime{}).year, 1);
}

TEST(Date, MonthsEndOnTheirLastDay) {
    struct {
        DateTime from;
        int months;
        DateTime to;
    } cases[] = {
        {Date(2023, 1, 31, 7), 1, Date(2023, 2, 28, 7)},
        {Date(2024, 1, 31), 1, Date(2024, 2, 29)},
        {Date(2024, 11, 30), 3, Date(2025, 2, 28)},
        {Date(2024, 3, 15), -15, Date(2022, 12, 15)},
    };
    // A day the new month lacks becomes its last one: 31 January gives 28 February, or 29 in a
    // leap year. Going back 15 months crosses two year ends.
    for (auto& one : cases) EXPECT_EQ(AddMonths(one.from, one.months), one.to);
}

TEST(Date, SecondsRoundToTheMillisecond) {
    using std::chrono::milliseconds;
    // 62.5 milliseconds is a tie and goes away from zero, on both sides.
    EXPECT_EQ(Seconds(0.0625), milliseconds(63));
    EXPECT_EQ(Seconds(-0.0625), milliseconds(-63));
    EXPECT_EQ(Seconds(1.0004), milliseconds(1000));
    EXPECT_EQ(Seconds(std::nan("")), TimeSpan{});
    // Far too large for the type, yet it must stay large and not wrap round.
    EXPECT_GT(Seconds(1e300), Seconds(1e9));
    EXPECT_EQ(TotalSeconds(Seconds(1.5)), 1.5);
}
