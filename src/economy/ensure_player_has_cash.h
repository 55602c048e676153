#pragma once
#include "core/state_machines/states.h"
#include "engine/base/fields.h"

// Makes up for what a player has spent before a lesson needs it.
class EnsurePlayerHasCash : public InstantState {
public:
    int cash = 0;
    FIELDS(cash);
    void Enter(SequenceSSM& machine) override;
};
