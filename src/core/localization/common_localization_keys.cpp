/*
 * Turns durations into short localized text and looks up the words for them. Each unit word is
 * fetched by its key through Localize at the moment of the call, so nothing is kept here. Both
 * formatters split the span with Parts, start at the largest unit that isn't zero and show at most
 * that unit and the next smaller one. What is smaller still is cut off, not rounded.
 */
#include "core/localization/common_localization_keys.h"

#include "core/localization/localization.h"
#include "engine/base/number_text.h"

using CommonLocalizationKeys::HoursShort;
using CommonLocalizationKeys::MinutesShort;
using Localization::Localize;

namespace {

struct Parts {
    // A negative span counts as zero and a fraction of a second is dropped. 93784 seconds become 1
    // day, 2 hours, 3 minutes and 4 seconds.
    explicit Parts(TimeSpan span) {
        int64_t total = std::max(span, TimeSpan()) / std::chrono::seconds(1);
        days = total / 86400, hours = total / 3600 % 24, minutes = total / 60 % 60, seconds = total % 60;
    }
    int64_t days, hours, minutes, seconds;
};

std::string DaysShort() { return Localize("{common.days_short}"); }
std::string SecondsShort() { return Localize("{common.seconds_short}"); }

}  // namespace

std::string CommonLocalizationKeys::PerHour() { return Localize("{common.per_hour}"); }
std::string CommonLocalizationKeys::PerMinute() { return Localize("{common.per_minute}"); }
std::string CommonLocalizationKeys::HoursShort() { return Localize("{common.hours_short}"); }
std::string CommonLocalizationKeys::MinutesShort() { return Localize("{common.minutes_short}"); }
std::string CommonLocalizationKeys::Level() { return Localize("{common.level}"); }
std::string CommonLocalizationKeys::LevelShort() { return Localize("{common.level_short}"); }
std::string CommonLocalizationKeys::LevelShortLocalized(int level) { return fmt::format("{} {}", level, LevelShort()); }

std::string CommonLocalizationKeys::FromTimespan(TimeSpan span, bool fractionSeconds) {
    Parts in(span);
    if (in.days) return fmt::format("{}{} {}{}", in.days, DaysShort(), in.hours, HoursShort());
    if (in.hours) return fmt::format("{}{} {:02}{}", in.hours, HoursShort(), in.minutes, MinutesShort());
    if (in.minutes) return fmt::format("{}{} {:02}{}", in.minutes, MinutesShort(), in.seconds, SecondsShort());
    // Reached only below one minute. Parts has already dropped the fraction, so this takes the
    // span itself and has to keep negative values out once more.
    if (fractionSeconds) return UpTo(std::max(TotalSeconds(span), 0.0), 2) + SecondsShort();
    return fmt::format("{}{}", in.seconds, SecondsShort());
}

std::string CommonLocalizationKeys::TwoSectionsTime(TimeSpan span, bool insertSecondSectionIfZero, bool shortFormat) {
    std::string text;
    // The first section is a plain number, a later one is padded to two digits. Whether the text
    // is still empty decides it, so the larger unit must be added first.
    auto add = [&](int64_t number, std::string_view unit) {
        text += text.empty() ? fmt::format("{}", number) : fmt::format(" {:02}", number);
        if (!shortFormat) text += ' ';
        text += unit;
    };
    auto addHours = [&](int64_t hours) {
        add(hours, shortFormat ? HoursShort() : Localize(hours == 1 ? "{common.hour}" : "{common.hours}"));
    };
    auto addMinutes = [&](int64_t minutes) {
        add(minutes, shortFormat ? MinutesShort() : Localize("{common.minutes}"));
    };

    Parts in(span);
    if (in.days) {
        add(in.days, shortFormat ? DaysShort() : Localize(in.days == 1 ? "{common.day}" : "{common.days}"));
        // Only the next smaller unit is looked at: 2 days and 30 minutes give the days alone, or
        // the days and "00" hours on demand.
        if (in.hours || insertSecondSectionIfZero) addHours(in.hours);
    } else if (in.hours) {
        addHours(in.hours);
        if (in.minutes || insertSecondSectionIfZero) addMinutes(in.minutes);
    } else if (in.minutes) {
        addMinutes(in.minutes);
        if (in.seconds || insertSecondSectionIfZero) add(in.seconds, SecondsShort());
    } else {
        // A span of zero ends here and gives "0" with its unit, never an empty text. Seconds have
        // the short word in the long format too.
        add(in.seconds, SecondsShort());
    }
    return text;
}
