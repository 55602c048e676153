/*
 * Maps a count of 100 ns ticks since year 1 to calendar parts and back, leaving the calendar rules
 * to std::chrono. DayOf and StartOf are the bridge between the two: one finds the system day of a
 * tick count, the other the tick count of a midnight. The time of day is what remains after
 * subtracting that midnight.
 */
#include "engine/base/date.h"

#include <algorithm>
#include <cmath>

#include "engine/base/math.h"

using namespace std::chrono;

namespace {
constexpr sys_days firstDay = year(1) / January / 1;
using Days = duration<int64_t, days::period>;

// Floor, not truncation, so that a time before year 1 still belongs to the day that began before
// it and the remainder is never negative.
sys_days DayOf(DateTime date) { return firstDay + days(floor<Days>(date.time_since_epoch()).count()); }
DateTime StartOf(sys_days day) { return DateTime(Days((day - firstDay).count())); }
}  // namespace

DateParts PartsOf(DateTime date) {
    sys_days day = DayOf(date);
    year_month_day parts = day;
    hh_mm_ss time(date - StartOf(day));
    return {.year = int(parts.year()),
            .month = int(unsigned(parts.month())),
            .day = int(unsigned(parts.day())),
            .hour = int(time.hours().count()),
            .minute = int(time.minutes().count()),
            .second = int(time.seconds().count()),
            .millisecond = int(duration_cast<milliseconds>(time.subseconds()).count()),
            .dayOfYear = int((day - sys_days(parts.year() / January / 1)).count()) + 1,
            .dayOfWeek = DayOfWeek(weekday(day).c_encoding())};
}

DateTime Date(int y, int m, int d, int hour, int minute, int second) {
    // A day past the end of its month runs on into the next: 30 February 2023 becomes 2 March.
    // Hours, minutes and seconds are merely added, so 25 hours reach the next day too.
    return StartOf(year(y) / month(unsigned(m)) / day(unsigned(d))) + hours(hour) + minutes(minute) + seconds(second);
}

DateTime AddMonths(DateTime date, int count) {
    sys_days old = DayOf(date);
    year_month_day moved = year_month_day(old) + months(count);
    // Adding months keeps the day number, so 31 January 2024 plus one is the impossible 31
    // February, which becomes the 29th.
    if (!moved.ok()) moved = moved.year() / moved.month() / last;
    return StartOf(moved) + (date - StartOf(old));
}

TimeSpan Seconds(double seconds) {
    constexpr double longest = 9e14;  // in milliseconds; some 28,000 years
    // The limit keeps the conversion to ticks inside int64: 9e14 ms times 10,000 is 9e18, just
    // below the maximum of about 9.22e18.
    return milliseconds(ToInt64(std::clamp(std::round(seconds * 1000), -longest, longest)));
}

double TotalSeconds(TimeSpan span) { return duration<double>(span).count(); }
