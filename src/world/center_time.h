#pragma once
#include "app/time/time_values.h"
#include "core/ecs/entity_controller.h"
#include "core/library/date_timer.h"
#include "engine/flow/subscription.h"

// When a new center opens for the first time.
class CenterTimeSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(CenterTimeSettings);
    FIELDS(year, month, timeInterval);
    int year = 1, month = 1;
    Utilities::TimeInterval timeInterval{1};  // the day of the month, and the time of that day
};

class CenterTimeStatus : public Component {
public:
    TYPE_ALIAS(CenterTimeStatus);
    SAVED(centerTime);
    DateTime centerTime;
};

// A call at a time of day. Its owner may cancel it; the clock forgets it when that time has passed.
class IntradayTimestamp : public Connection {
public:
    using Callback = std::function<void(IntradayTimestamp&)>;
    IntradayTimestamp(TimeSpan timeSpan, bool repeat, Callback callback)
        : timeSpan(timeSpan), repeat(repeat), callback(std::move(callback)) {}
    void Cancel() { callback = nullptr, repeat = false; }
    void End() override { Cancel(); }
    const TimeSpan timeSpan;  // since midnight

private:
    friend class CenterTimeController;
    bool repeat;
    Callback callback;
};

// The clock of a center. It runs while one plays there, 120 times as fast as ours: a day lasts 12 minutes.
class CenterTimeController : public EntityController {
public:
    TYPE_ALIAS(CenterTimeController);
    void SetEntity(const Ref<::Entity>& to) override;
    void OnAfterCreated() override;
    void Disable() override { Deactivate(); }

    void Activate();
    void Deactivate();  // drops all timestamps
    void RunTime() { isPaused = false; }
    void PauseTime() { isPaused = true; }

    DateTime CenterDateTime() const { return status->centerTime; }
    TimeSpan CenterTimeOfDay() const;
    void SetTime(TimeSpan timeOfDay);  // of the same date

    Ref<IntradayTimestamp> Schedule(TimeSpan timeOfDay, bool repeat, IntradayTimestamp::Callback callback);
    void ScheduleEveryHour(int minutes, const IntradayTimestamp::Callback& callback);
    Ref<IntradayTimestamp> ScheduleOnceAfterTime(TimeSpan span, IntradayTimestamp::Callback callback);  // whole minutes

    static float GameHours(float realHours) { return realHours * 120; }
    TimeSpan ToRealTime(TimeSpan centerTime) const;
    float TotalTimeScale() const;
    int timeScale = 120;

private:
    void Advance(float seconds);
    void Pass(TimeSpan from, TimeSpan to);
    void Fire(TimeSpan from, TimeSpan to);
    size_t PositionOf(TimeSpan time) const;

    Ref<CenterTimeSettings> settings;
    Ref<CenterTimeStatus> status;
    std::vector<Ref<IntradayTimestamp>> timers;  // by time
    Subscription perFrame;
    bool isPaused = true;
};
