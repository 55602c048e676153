/*
 * Each step switches the shared input controller to restricted or regular input and completes at
 * once.
 */
#include "world/input_states.h"

#include "world/input_controller.h"

void DisableInputState::Enter(SequenceSSM& machine) {
    InputController::Instance()->SwitchToRestricted();
    machine.StateCompleted(*this);
}

void EnableInputState::Enter(SequenceSSM& machine) {
    InputController::Instance()->SwitchToRegular();
    machine.StateCompleted(*this);
}
