/*
 * Splits spans into hours and minutes, subtracts times of day across midnight and draws a random
 * time from a range.
 */
#include "app/time/time_values.h"

#include "engine/base/random.h"

IntradayTime DateTimeExtensions::ToIntradayTime(TimeSpan span) {
    // Seconds are dropped and whole days fall away: 25:10:40 becomes 1:10.
    auto minutes = std::chrono::floor<std::chrono::minutes>(span).count();
    return {int32_t(minutes / 60 % 24), int32_t(minutes % 60)};
}

std::string DateTimeExtensions::ToClock(TimeSpan timeOfDay) {
    auto minutes = timeOfDay / std::chrono::minutes(1);
    return fmt::format("{:02}:{:02}", minutes / 60, minutes % 60);
}

IntradayTime IntradayTime::operator-(const IntradayTime& earlier) const {
    int32_t m = minutes - earlier.minutes, h = hours - earlier.hours;
    // For 1:10 - 23:50 the minutes go from -40 to 20 and borrow an hour, and the hours go from -23
    // to 1.
    if (m < 0) m += 60, h--;
    if (h < 0) h += 24;
    return {h, m};
}

TimeSpan IntradayTime::RandomInRange(const IntradayTime& end) const {
    if (*this >= end) return ToTimeSpan();
    return std::chrono::seconds(Chance().Int(TotalSeconds(), end.TotalSeconds()));
}
