#pragma once
#include "progression/scenario.h"

// What the lessons of the Rusty Wastelands are made of. Those about garages leave the garage they speak of on their
// entity, as its object in the scene.

// The first repair anywhere. The garage can be tapped and pointed at from then on.
class GarageRepairTrigger : public ScenarioTrigger {
public:
    FIELDS();
    void Enable(Entity& activator) override;
};

// Its car is ready at once.
class ForceRepairStep : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// Only once its car has left: who keeps it here hears nothing of its return.
class OnceCarHasLeftStep : public InstantState {
public:
    std::vector<Ref<ScenarioStep>> steps;
    FIELDS(steps);
    void Enter(SequenceSSM& machine) override;
};

// Somebody can drive: if everybody is away, another one is hired for nothing.
class EnsureOrderlyReadyForRaid : public InterruptibleState {
public:
    FIELDS();

private:
    void PerformState() override;
};

class EnsureNoOutbreakActiveOrWaitForOutbreakFinish : public InterruptibleState {
public:
    FIELDS();

private:
    void PerformState() override;
    void InterruptAndComplete() override { Fail(); }
};
