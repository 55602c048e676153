#pragma once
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

// Asks in every frame.
class WaitUntilState : public InterruptibleState {
public:
    explicit WaitUntilState(std::function<bool()> condition) : condition(std::move(condition)) {}

private:
    void PerformState() override {
        if (condition()) return Complete();
        work += EveryFrames(1, [this] {
            if (condition()) Complete();
        });
    }
    std::function<bool()> condition;
};

class WaitForCancellationState : public InterruptibleState {
    void PerformState() override {}
};
