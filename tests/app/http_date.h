/*
 * Writes a moment as the text of an HTTP date header.
 */
#pragma once
#include "engine/base/date.h"

// "Mon, 01 Jan 2024 12:00:00 GMT"
inline std::string HttpDate(DateTime date) {
    DateParts in = PartsOf(date);
    // Three letters each, so March starts at (3 - 1) * 3 = 6.
    constexpr std::string_view months = "JanFebMarAprMayJunJulAugSepOctNovDec";
    return fmt::format("{}, {:02} {} {} {:02}:{:02}:{:02} GMT", NameOf(in.dayOfWeek).substr(0, 3), in.day,
                       months.substr((in.month - 1) * 3, 3), in.year, in.hour, in.minute, in.second);
}
