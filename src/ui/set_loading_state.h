#pragma once
#include "core/state_machines/states.h"

// Moves the bar of the loading screen, and does not wait for it.
class SetLoadingState : public InstantState {
public:
    explicit SetLoadingState(float progress, bool reset = false) : progress(progress), reset(reset) {}
    void Enter(SequenceSSM& machine) override;

private:
    float progress;  // 0 to 1
    bool reset;      // empties it first
};
