#pragma once
#include "core/state_machines/states.h"
#include "engine/base/fields.h"

// What lessons tell analytics about how far the players get.

class SendTutorialStartedEvent : public InstantState {  // the first lesson of a new game
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
class SendTutorialCompletedEvent : public InstantState {  // the last one
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// A step of all lessons together, by three numbers that are read as one. Nothing for 0, 0, 0.
class SendGenericTutorialEvent : public InstantState {
public:
    int devToDevScenario = 10, devToDevChapter = 10, devToDevStep = 10;
    FIELDS(devToDevScenario, devToDevChapter, devToDevStep);
    void Enter(SequenceSSM& machine) override;
};

// A step of this one.
class AuxiliaryTutorialEvent : public InstantState {
public:
    int step = 10;
    FIELDS(step);
    void Enter(SequenceSSM& machine) override;
};
