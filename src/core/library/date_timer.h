#pragma once
#include <functional>

#include "core/serialization/encoding.h"
#include "engine/base/date.h"
#include "engine/base/fields.h"
#include "engine/base/object.h"
#include "engine/flow/subscription.h"

namespace Utilities {

// The clock of all timers. The application registers its own.
class ITimeService {
public:
    virtual DateTime Now() const = 0;

protected:
    ~ITimeService() = default;
};

// What the interface shows as a countdown.
class ITimer {
public:
    virtual DateTime FinishTime() const = 0;
    virtual TimeSpan TimeLeft() const = 0;
    virtual void Cancel() = 0;

protected:
    ~ITimer() = default;
};

// A designer's date and a designer's duration.
struct Date {
    int32_t year = 1, month = 1, day = 1, hours = 0, minutes = 0;
    FIELDS(year, month, day, hours, minutes);
    ::DateTime DateTime() const { return ::Date(year, month, day, hours, minutes); }
};
struct TimeInterval {
    int32_t days = 0, hours = 0, minutes = 0, seconds = 0;
    FIELDS(days, hours, minutes, seconds);
    int32_t TotalSeconds() const { return days * 86400 + hours * 3600 + minutes * 60 + seconds; }
    ::TimeSpan TimeSpan() const { return std::chrono::seconds(TotalSeconds()); }
};

// Calls back once when its finish passes. Its owner saves the two dates and starts it again after a load.
class DateTimer : public Object, public ITimer {
public:
    SAVED(startTime, finishTime);
    explicit DateTimer(DateTime start = {}, DateTime finish = {}) : startTime(start), finishTime(finish) {}
    void Start(std::function<void()> call);  // at once when the finish has passed
    void Cancel() override;
    void Complete();  // calls back now

    DateTime StartTime() const { return startTime; }
    void SetStartTime(DateTime to) { startTime = to; }
    DateTime FinishTime() const override { return finishTime; }
    void SetFinishTime(DateTime to) { finishTime = to; }  // for the next start
    TimeSpan TimeLeft() const override;                   // negative once it has passed

private:
    DateTime startTime, finishTime;
    std::function<void()> callback;
    Subscription sub;
};

}  // namespace Utilities

template <>
struct Encoding<Utilities::DateTimer> {  // without a number of its own
    static void Write(BinaryWriter& writer, const Utilities::DateTimer& timer) { timer.SaveBinary(writer); }
    static void Read(BinaryReader& reader, Utilities::DateTimer& timer) { timer.LoadBinary(reader); }
};
