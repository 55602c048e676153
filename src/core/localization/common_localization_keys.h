#pragma once
#include <string>

#include "engine/base/date.h"

// The words that every screen uses, and durations made of them.
namespace CommonLocalizationKeys {
std::string PerHour();
std::string PerMinute();
std::string HoursShort();
std::string MinutesShort();
std::string Level();
std::string LevelShort();
std::string LevelShortLocalized(int level);  // "5 lvl"

// "2d 5h", "3h 07m", "12m 00s", "45s"; with `fractionSeconds` also "4.25s".
std::string FromTimespan(TimeSpan span, bool fractionSeconds = false);
// The same with long words, "1 day 05 hours", unless `shortFormat`. A second part that is zero shows only on demand.
std::string TwoSectionsTime(TimeSpan span, bool insertSecondSectionIfZero, bool shortFormat);
}  // namespace CommonLocalizationKeys
