#pragma once
#include <chrono>
#include <cstdint>

#include "engine/base/enum.h"

// Dates count steps of 100 ns since 1 January of year 1, without a time zone. `DateTime{}` means "none".
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
using DateTime = std::chrono::time_point<struct Calendar, TimeSpan>;

ENUM(DayOfWeek, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday);

struct DateParts {
    int year, month, day;  // from 1
    int hour, minute, second, millisecond;
    int dayOfYear;  // from 1
    DayOfWeek dayOfWeek;
};
DateParts PartsOf(DateTime date);
DateTime Date(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
DateTime AddMonths(DateTime date, int months);  // 31 January plus one is the last of February

TimeSpan Seconds(double seconds);  // to the nearest millisecond, halves away from zero
double TotalSeconds(TimeSpan span);
