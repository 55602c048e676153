/*
 * Keeps the date and time of a center and calls back at chosen times of day. Each frame Advance
 * scales the seconds, adds them to the saved time and hands the stretch it crossed to Pass, which
 * splits it at midnight for Fire. The timers stay sorted by time of day, because PositionOf finds
 * its place by binary search. Time moves by itself only after both Activate and RunTime.
 */
#include "world/center_time.h"

#include <algorithm>

#include "app/time/time_scale.h"
#include "engine/base/log.h"
#include "engine/flow/loop.h"

using std::chrono::hours;
using std::chrono::minutes;

void CenterTimeController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<CenterTimeSettings>();
    if (!settings) throw Error("The clock of {} needs CenterTimeSettings in its blueprint.", to->ToString());
    status = to->GetOrAddComponent<CenterTimeStatus>();
}

void CenterTimeController::OnAfterCreated() {
    if (status->centerTime != DateTime{}) return;  // a game from before blueprints listed it
    // The interval counts days from 1, hence the day taken off: month 3 with 5 days and 8 hours
    // gives the 5th of March, 08:00.
    status->centerTime = Date(settings->year, settings->month, 1) + settings->timeInterval.TimeSpan() - hours(24);
}

void CenterTimeController::Activate() {
    perFrame = Loop::On(Phase::Update).Subscribe([this](float seconds) { Advance(seconds); });
}
void CenterTimeController::Deactivate() {
    perFrame.End();
    // Whoever still wants calls has to schedule them again after the next Activate.
    timers.clear();
}

// ---- time

float CenterTimeController::TotalTimeScale() const { return ::TimeScale::Scale * float(timeScale); }

TimeSpan CenterTimeController::CenterTimeOfDay() const {
    return CenterDateTime() - std::chrono::floor<std::chrono::days>(CenterDateTime());
}

TimeSpan CenterTimeController::ToRealTime(TimeSpan centerTime) const {
    // At a scale of 120, two center hours are 60 real seconds. With a scale of 0 the result is
    // zero, which avoids dividing by it.
    int scale = ToInt(TotalTimeScale());
    return scale > 0 ? centerTime / scale : TimeSpan();
}

void CenterTimeController::Advance(float seconds) {
    if (isPaused) return;
    TimeSpan left = Seconds(seconds * TotalTimeScale());
    while (left > TimeSpan()) {  // more than once when a frame took longer than a day
        // Pass sees only times of day, so a step of a whole day would look like none. With at most
        // 12 hours a wrap past midnight is always noticed: 30 hours go as 12, 12 and 6.
        TimeSpan previous = CenterTimeOfDay(), step = std::min(left, TimeSpan(hours(12)));
        status->centerTime += step;
        left -= step;
        Pass(previous, CenterTimeOfDay());
    }
}

void CenterTimeController::SetTime(TimeSpan timeOfDay) {
    TimeSpan previous = CenterTimeOfDay();
    // Going from 08:00 to 20:00 adds 12 hours and also calls what was scheduled in between.
    status->centerTime += timeOfDay - previous;
    Pass(previous, timeOfDay);
}

void CenterTimeController::Pass(TimeSpan from, TimeSpan to) {
    // From 23:00 to 01:00 becomes 23:00 to 24:00 and then 00:00 to 01:00.
    if (to >= from) return Fire(from, to);
    Fire(from, hours(24));
    Fire({}, to);
}

// ---- timestamps

size_t CenterTimeController::PositionOf(TimeSpan time) const {
    auto isEarlier = [](const Ref<IntradayTimestamp>& one, TimeSpan than) { return one->timeSpan < than; };
    return std::lower_bound(timers.begin(), timers.end(), time, isEarlier) - timers.begin();
}

void CenterTimeController::Fire(TimeSpan from, TimeSpan to) {
    // The start counts and the end does not, so adjoining stretches never call a timestamp twice:
    // one at 08:00 is left by a step that ends at 08:00 and called by the next.
    size_t first = PositionOf(from), last = PositionOf(to);
    if (first == last) return;
    // What the calls add waits for the next time.
    std::vector<Ref<IntradayTimestamp>> due(timers.begin() + first, timers.begin() + last);
    for (const Ref<IntradayTimestamp>& timestamp : due) {
        // The callback is copied because it may cancel its own timestamp, which empties the member
        // while the call is running. A cancelled timestamp is not called, only removed below.
        if (auto callback = timestamp->callback)
            Guard("a call by the clock", std::source_location::current(), [&] { callback(*timestamp); });
        if (!timestamp->repeat) std::erase(timers, timestamp);
    }
}

Ref<IntradayTimestamp> CenterTimeController::Schedule(TimeSpan timeOfDay, bool repeat,
                                                      IntradayTimestamp::Callback callback) {
    Ref<IntradayTimestamp> timestamp = Make<IntradayTimestamp>(timeOfDay, repeat, std::move(callback));
    // Inserting at its position keeps the list sorted. The time has to be below 24 hours, since
    // Fire looks no further.
    timers.insert(timers.begin() + PositionOf(timeOfDay), timestamp);
    return timestamp;
}

void CenterTimeController::ScheduleEveryHour(int minute, const IntradayTimestamp::Callback& callback) {
    // The timestamps are not returned, so the caller can't cancel them; they last until
    // Deactivate.
    for (int hour = 0; hour < 24; hour++) Schedule(hours(hour) + minutes(minute), true, callback);
}

Ref<IntradayTimestamp> CenterTimeController::ScheduleOnceAfterTime(TimeSpan span,
                                                                   IntradayTimestamp::Callback callback) {
    // At 23:50:40, a span of 30 minutes wraps to 00:20:40 and is cut to 00:20. Whole days in the
    // span are lost.
    TimeSpan at = (CenterTimeOfDay() + span) % TimeSpan(hours(24));
    return Schedule(std::chrono::floor<minutes>(at), false, std::move(callback));
}
