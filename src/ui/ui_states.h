#pragma once
#include "core/state_machines/states.h"
#include "ui/ui_manager.h"

// Steps with which sequences show screens, hide them and wait for them.

// Asks for a screen with the priority of sequences, and is done when it is there or was refused.
class ShowUiElements : public InterruptibleState {
public:
    explicit ShowUiElements(UiElementType type, UiContext context = {})
        : command(UiCommand::FromType(type, std::move(context))) {}
    explicit ShowUiElements(UiElementInfo info, UiContext context = {})
        : command(UiCommand::FromInfo(std::move(info), std::move(context))) {}

protected:
    void PerformState() override;
    void InterruptAndComplete() override { Cancel(); }
    void Cancel() override;

private:
    Ref<UiCommand> command;
};

class HideUiState : public InstantState {
public:
    explicit HideUiState(UiElementType type) : type(type) {}
    void Enter(SequenceSSM& machine) override;

private:
    UiElementType type;
};

// Until no screen is being prepared.
class WaitForUiManagerReady : public InterruptibleState {
    void PerformState() override;
};

// Until a screen of this type has been closed; one that is not open yet is waited for.
class AwaitForUiElementHide : public InterruptibleState {
public:
    explicit AwaitForUiElementHide(UiElementType elementType) : elementType(elementType) {}
    UiElementType elementType;

private:
    void PerformState() override;
    void InterruptAndComplete() override { Cancel(); }
};

// The same for designers, who write these into lessons; and until a screen is open.
class AwaitForUiElementHideStep : public AwaitForUiElementHide {
public:
    AwaitForUiElementHideStep() : AwaitForUiElementHide(UiElementType::ModuleAvailableOrUnderConstruction) {}
    FIELDS(elementType);
};
class AwaitForUiElementShowStep : public InterruptibleState {
public:
    UiElementType elementType = UiElementType::ModuleAvailableOrUnderConstruction;
    FIELDS(elementType);

private:
    void PerformState() override;
    void InterruptAndComplete() override { Cancel(); }
};
