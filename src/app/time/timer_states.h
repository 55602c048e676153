#pragma once
#include "core/state_machines/states.h"
#include "engine/base/date.h"

// Steps that wait by the game's clock, which stands still while a center loads. For frame time there is `WaitState`.

class WaitTimerState : public InterruptibleState {
public:
    explicit WaitTimerState(float seconds) : seconds(seconds) {}  // shorter in a faster game

private:
    void PerformState() override;
    float seconds;
};

class WaitDateTimeState : public InterruptibleState {
public:
    explicit WaitDateTimeState(DateTime dateTime) : dateTime(dateTime) {}

private:
    void PerformState() override;
    DateTime dateTime;
};
