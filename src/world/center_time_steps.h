#pragma once
#include "app/time/time_values.h"
#include "core/state_machines/states.h"
#include "engine/flow/cancel.h"
#include "engine/scene/wired_event.h"

class Label;
class Slider;

// What designers let happen by the clock of the center the player is in.

// Steps of lessons. The first two stop and start game time together with the clock.
class PauseTimeStep : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
class RunTimeStep : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
class SetTimeStep : public InterruptibleState {
public:
    IntradayTime time;
    FIELDS(time);

private:
    void PerformState() override;
};
class WaitIntradayTime : public InterruptibleState {  // not at all when it has passed today
public:
    IntradayTime time;
    FIELDS(time);

private:
    void PerformState() override;
};

struct TimeOfDayEntry {
    IntradayTime timeOfDay;
    float failChance = 0;  // 1: never
    WiredEvent events;
    FIELDS(timeOfDay, failChance, events);
};

// Calls what is wired to times of day, such as the lamps of an evening. Switched on, it first does what the latest time
// asks.
class TimeOfDayHandler : public Behaviour {
public:
    std::vector<TimeOfDayEntry> entries;  // the earliest first
    FIELDS(entries);

private:
    void OnEnable() override;
    void OnDisable() override { waiting.Cancel(); }
    Task<> ActivateWithClock();
    void Invoke(const TimeOfDayEntry& entry) const;
    CancelSource waiting;
};

// For developers: how fast the clock runs. 120 is the game's own speed.
class TechTimeScaler : public Behaviour {
public:
    int minScale = 0, maxScale = 5000;
    Weak<Slider> slider;
    Weak<Label> text;
    FIELDS(minScale, maxScale, slider, text);

private:
    void OnEnable() override;
    void OnUpdate(float) override;
};
