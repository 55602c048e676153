/*
 * Lets a state machine show, hide and await screens through `UiManager`.
 */
#include "ui/ui_states.h"

#include "engine/flow/loop.h"

void ShowUiElements::PerformState() {
    // The callback is set before enqueueing, as a disabled manager answers at once. It moves on
    // even if nothing was shown.
    command->SetPriority(100)->Persistent()->Callback([this](UIElement*) {
        if (stateMachine) stateMachine->ReplaceState(Make<WaitForUiManagerReady>());
    });
    command->EnqueueCommand();
}

void ShowUiElements::Cancel() {
    command->Cancel();
    Fail();
}

void HideUiState::Enter(SequenceSSM& machine) {
    UiManager::Instance()->HideUiElement(type);
    machine.StateCompleted(*this);
}

void WaitForUiManagerReady::PerformState() {
    work += UiManager::Instance()->OnNotPreparing().Subscribe([this] { Complete(); });
}

void AwaitForUiElementHide::PerformState() {
    work += UiManager::Instance()->OnAfterHide().Subscribe([this](const Ref<UIElement>& element) {
        if (element->UiElementType() == elementType) Complete();
    });
}

void AwaitForUiElementShowStep::PerformState() {
    auto look = [this] {
        if (UiManager::Instance()->IsShowing(elementType)) Complete();
    };
    // Polling is set up before the first look, which may complete the step at once.
    work += EveryFrames(1, look);
    look();
}
