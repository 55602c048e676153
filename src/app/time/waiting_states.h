#pragma once
#include "app/game.h"
#include "app/time/time_system.h"
#include "core/state_machines/states.h"
#include "engine/flow/loop.h"

// Steps that only wait. Interrupted, they end at once.

// In seconds of frame time, which also pass while game time stands still.
class WaitState : public InterruptibleState {
public:
    explicit WaitState(float time) : time(time) {}

private:
    void PerformState() override {
        work += After(time, [this] { Complete(); });
    }
    float time;
};

class WaitForFramesState : public InterruptibleState {
public:
    explicit WaitForFramesState(int frames) : frames(frames) {}

private:
    void PerformState() override {
        work += AfterFrames(frames, [this] { Complete(); });
    }
    int frames;
};

class WaitForCancellationState : public InterruptibleState {
    void PerformState() override {}
};

// Until a timer of the game is over.
class WaitForTimer : public InterruptibleState {
protected:
    void InterruptAndComplete() override {
        DropTimer();
        Complete();
    }
    void Cancel() override {
        DropTimer();
        Fail();
    }
    ITimer::Callback OnTimer() {
        return [this](ITimer&) { Complete(); };
    }
    Ref<SimpleTimer> timer;

private:
    void DropTimer() {
        if (timer) timer->Cancel();
    }
};

class WaitTimerState : public WaitForTimer {
public:
    explicit WaitTimerState(float seconds) : seconds(seconds) {}

private:
    void PerformState() override { timer = Game::TimeSystem->AddTimer(seconds, OnTimer()); }
    float seconds;
};

class WaitDateTimeState : public WaitForTimer {
public:
    explicit WaitDateTimeState(DateTime dateTime) : dateTime(dateTime) {}

private:
    void PerformState() override { timer = Game::TimeSystem->AddTimer(dateTime, OnTimer()); }
    DateTime dateTime;
};
