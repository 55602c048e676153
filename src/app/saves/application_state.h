#pragma once
#include "core/ecs/dimension.h"
#include "core/state_machines/states.h"

// What belongs to this installation and not to one game. Read and written once in each run.
class ApplicationState : public IBinarySerializable {
public:
    TYPE_ALIAS(ApplicationState);
    SAVED(application);
    Ref<Dimension> application = Make<Dimension>(DimensionName::Application);
    const Ref<Dimension> temp = Make<Dimension>(DimensionName::AppTemp);  // never saved
};

class LoadOrCreateAppState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
class SaveApplicationState : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
