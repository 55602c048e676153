#pragma once
#include "core/state_machines/states.h"

// While a sequence changes what the player could touch.
class DisableInputState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
class EnableInputState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
