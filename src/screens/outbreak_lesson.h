#pragma once
#include "progression/scenario.h"

// The first outbreak: staged, watched, and won.

// The hospital stays calm until the lesson comes. Fires at once.
class OutbreakTutorialSetup : public ScenarioTrigger {
public:
    FIELDS();
    void Enable(Entity&) override;
};

// Two patients are free to riot. Who is missing for a good fight comes by himself.
class OutbreakTutorialTrigger : public ScenarioTrigger {
public:
    int minPatientsAmount = 5, minOrderliesAmount = 5;
    FIELDS(minPatientsAmount, minOrderliesAmount);
    void Enable(Entity&) override;

private:
    bool CanBegin() const;
};

class StartOutbreakStep : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// Keeps the view on the fight until it is over. From then on the hospital is on its own.
class FocusOnOutbreakStep : public InterruptibleState {
public:
    float focusSpeed = 200;  // units a second
    float zoom = 20;         // half the height that is seen
    FIELDS(focusSpeed, zoom);

private:
    void PerformState() override;
    void InterruptAndComplete() override { Fail(); }
    void Follow();
};
