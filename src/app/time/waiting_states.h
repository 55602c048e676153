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
    ITimer::Callback OnTimer() {
        return [this](ITimer&) { Complete(); };
    }
    void Hold(Ref<SimpleTimer> timer) { work += Subscription(Make<Held>(std::move(timer))); }

private:
    // Cancels the timer with the wait.
    struct Held : Connection {
        explicit Held(Ref<SimpleTimer> timer) : timer(std::move(timer)) {}
        void End() override { timer->Cancel(); }
        Ref<SimpleTimer> timer;
    };
};

class WaitTimerState : public WaitForTimer {
public:
    explicit WaitTimerState(float seconds) : seconds(seconds) {}

private:
    void PerformState() override { Hold(Game::TimeSystem->AddTimer(seconds, OnTimer())); }
    float seconds;
};

class WaitDateTimeState : public WaitForTimer {
public:
    explicit WaitDateTimeState(DateTime dateTime) : dateTime(dateTime) {}

private:
    void PerformState() override { Hold(Game::TimeSystem->AddTimer(dateTime, OnTimer())); }
    DateTime dateTime;
};
