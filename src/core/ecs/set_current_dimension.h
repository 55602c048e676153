#pragma once
#include "core/ecs/dimension.h"
#include "core/shell.h"
#include "core/state_machines/states.h"

// A step: from here on new entities go to this dimension.
class SetCurrentDimension : public InstantState {
public:
    explicit SetCurrentDimension(DimensionName dimensionName) : dimensionName(dimensionName) {}
    void Enter(SequenceSSM& machine) override {
        Dimension::SetCurrent(Shell::GetDimension(dimensionName));
        machine.StateCompleted(*this);
    }

private:
    DimensionName dimensionName;
};
