#pragma once
#include <string>

#include "core/state_machines/states.h"
#include "engine/scene/scene_object.h"
#include "ui/input_object.h"

// What sequences and lessons do with the player's touches.

// While the game is loaded, or closed.
class DisableInputState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
class EnableInputState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};

// In lessons: only what is allowed can be touched, until they say otherwise or end.
class DisableInput : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
class EnableInput : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// Lets the touches of one object through meanwhile.
class AddAllowedObjectForInput : public InstantState {
public:
    explicit AddAllowedObjectForInput(SceneObject& allowed) : allowed(allowed) {}
    void Enter(SequenceSSM& machine) override;

private:
    Weak<SceneObject> allowed;
};
class RemoveAllowedObjectForInput : public InstantState {
public:
    explicit RemoveAllowedObjectForInput(SceneObject& restricted) : restricted(restricted) {}
    void Enter(SequenceSSM& machine) override;

private:
    Weak<SceneObject> restricted;
};

// Until the player has touched one thing. If nothing else may be touched, that lasts until a later `EnableInput`.
class InteractWithObjectState : public InstantState {
public:
    InteractWithObjectState(std::string inputObjectTag, bool restrictOtherInteractions)
        : inputObjectTag(std::move(inputObjectTag)), restrictOtherInteractions(restrictOtherInteractions) {}
    InteractWithObjectState(InputObject& inputObject, bool restrictOtherInteractions)
        : restrictOtherInteractions(restrictOtherInteractions), inputObject(inputObject) {}
    void Enter(SequenceSSM& machine) override;

private:
    std::string inputObjectTag;
    bool restrictOtherInteractions;
    Weak<InputObject> inputObject;
};
class InteractWithObject : public InstantState {
public:
    LessonTag inputObjectTag;
    bool restrictOtherInteractions = true;
    FIELDS(inputObjectTag, restrictOtherInteractions);
    void Enter(SequenceSSM& machine) override;
};

// Until a finger taps anywhere or the back key is pressed. One that lies there already doesn't count.
class WaitForAnyClickState : public InterruptibleState {
public:
    explicit WaitForAnyClickState(bool orScreen = false) : orScreen(orScreen) {}

private:
    void PerformState() override;
    bool orScreen;  // that the player opens
};
