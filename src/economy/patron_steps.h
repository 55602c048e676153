#pragma once
#include "core/state_machines/states.h"
#include "progression/scenario.h"

// What lessons have to do with the sponsor.

class PatronCallTrigger : public ScenarioTrigger {  // as soon as he has an offer
public:
    FIELDS();
    void Enable(Entity&) override;
};

class EnsurePatronAvailable : public InstantState {  // he calls now
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
