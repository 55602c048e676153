#pragma once
#include "app/app_screens.h"
#include "core/state_machines/states.h"

// Moves the bar of the loading screen, and does not wait for it.
class SetLoadingState : public InstantState {
public:
    explicit SetLoadingState(float progress, bool reset = false) : progress(progress), reset(reset) {}
    void Enter(SequenceSSM& machine) override {
        AppScreens::ShowLoading(progress, reset);
        machine.StateCompleted(*this);
    }

private:
    float progress;
    bool reset;
};
