/*
 * Steps that lock and unlock touches through the `InputController`. Most change it and complete at
 * once. The two that wait for a given object replace themselves with further states, and
 * `WaitForAnyClickState` watches the pointer every frame.
 */
#include "ui/input_states.h"

#include "core/state_machines/waiting_states.h"
#include "engine/input/input.h"
#include "ui/input_controller.h"
#include "ui/ui_manager.h"

void DisableInputState::Enter(SequenceSSM& machine) {
    InputController::Instance()->SetClosed(true);
    machine.StateCompleted(*this);
}

void EnableInputState::Enter(SequenceSSM& machine) {
    // Both locks must go: `SetClosed(false)` alone would leave a lesson's restriction in force.
    InputController::Instance()->SetClosed(false);
    InputController::Instance()->SwitchToRegular();  // whatever a lesson had locked before
    machine.StateCompleted(*this);
}

void DisableInput::Enter(SequenceSSM& machine) {
    InputController::Instance()->SwitchToRestricted();
    machine.StateCompleted(*this);
}

void EnableInput::Enter(SequenceSSM& machine) {
    InputController::Instance()->SwitchToRegular();
    machine.StateCompleted(*this);
}

void AddAllowedObjectForInput::Enter(SequenceSSM& machine) {
    // The object may have been destroyed since the step was made; the sequence goes on all the
    // same.
    if (allowed) InputController::Instance()->AddAllowed(*allowed);
    machine.StateCompleted(*this);
}

void RemoveAllowedObjectForInput::Enter(SequenceSSM& machine) {
    if (restricted) InputController::Instance()->RemoveAllowed(*restricted);
    machine.StateCompleted(*this);
}

void InteractWithObjectState::Enter(SequenceSSM& machine) {
    // The tag is looked up when the step begins, unless an object was given to the constructor.
    if (!inputObject) inputObject = InputController::Instance()->GetInputObject(inputObjectTag);
    if (!inputObject)
        return machine.StateFailed(*this,
                                   ProjectError::Message(inputObjectTag + " – нет такого объекта для взаимодействия"));
    if (!restrictOtherInteractions) return machine.ReplaceState(inputObject->Await());
    SceneObject& object = inputObject->Owner();
    // Locks before it allows, and waits with the object already open. The removal comes a frame
    // after the wait and doesn't unlock, so afterwards this object is closed too.
    machine.ReplaceState({Make<DisableInput>(), Make<AddAllowedObjectForInput>(object), inputObject->Await(),
                          Make<WaitForFramesState>(1), Make<RemoveAllowedObjectForInput>(object)});
}

void InteractWithObject::Enter(SequenceSSM& machine) {
    // Objects register in `OnStart`; the two frames give one that was just created time to be
    // found by its tag.
    machine.ReplaceState(
        {Make<WaitForFramesState>(2), Make<InteractWithObjectState>(inputObjectTag, restrictOtherInteractions)});
}

void WaitForAnyClickState::PerformState() {
    work += InputController::Instance()->OnBackButton().Subscribe([this] { Complete(); });
    work += EveryFrames(1, [this, hasBegun = false]() mutable {
        // A release counts after a press seen by this state, so a finger already down at the start
        // is ignored when it lifts.
        hasBegun = hasBegun || Input::PointerDown();
        if ((hasBegun && Input::PointerUp()) || (orScreen && UiManager::Instance()->IsReading())) Complete();
    });
}
