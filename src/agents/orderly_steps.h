#pragma once
#include "core/state_machines/states.h"
#include "engine/base/fields.h"
#include "engine/base/math.h"

// A lesson about the first patient of a new game: see `Tutorial::TutorialMode`.

// Waits for him to stand in his gateway, and sends the nearest orderly. In a game that was loaded he is gone by then.
class AssignOnboardingTask : public InterruptibleState {
public:
    FIELDS();

private:
    void PerformState() override;
    void InterruptAndComplete() override { Fail(); }
};

// The orderly takes him to his bed, and the view follows them until the player looks elsewhere.
class StartEscorting : public InstantState {
public:
    vec2 offset{0};  // along x and z
    FIELDS(offset);
    void Enter(SequenceSSM& machine) override;
};
