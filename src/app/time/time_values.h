#pragma once
#include <compare>

#include "core/ecs/component.h"
#include "engine/base/date.h"
#include "engine/base/fields.h"

// A time of day, or a number of minutes. Saved in two bytes.
struct IntradayTime {
    TYPE_ALIAS(IntradayTime);
    int32_t hours = 0, minutes = 0;
    FIELDS(hours, minutes);
    void SaveBinary(BinaryWriter& writer) const { writer.Write(uint8_t(hours), uint8_t(minutes)); }
    void LoadBinary(BinaryReader& reader) {
        hours = reader.Read<uint8_t>();
        minutes = reader.Read<uint8_t>();
    }

    static IntradayTime FromMinutes(int32_t minutes) { return {0, minutes}; }  // not folded into hours
    auto operator<=>(const IntradayTime&) const = default;
    IntradayTime operator-(const IntradayTime& earlier) const;  // within one day: 1:10 - 23:50 is 1:20
    int32_t TotalSeconds() const { return hours * 3600 + minutes * 60; }
    TimeSpan ToTimeSpan() const { return std::chrono::seconds(TotalSeconds()); }
    std::string ToString() const { return fmt::format("{}:{}", hours, minutes); }
    TimeSpan RandomInRange(const IntradayTime& end) const;  // to the second; this one when the end is not later
};

namespace DateTimeExtensions {
IntradayTime ToIntradayTime(TimeSpan span);  // without its whole days
std::string ToClock(TimeSpan timeOfDay);     // "09:05"
}  // namespace DateTimeExtensions

class DateTimeComponent : public Component {
public:
    TYPE_ALIAS(DateTimeComponent);
    SAVED(dateTime);
    FIELDS();
    DateTime dateTime;
};

class TimeSpanComponent : public Component {
public:
    TYPE_ALIAS(TimeSpanComponent);
    SAVED(timeSpan);
    TimeSpan timeSpan{};
};
