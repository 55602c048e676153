#pragma once
#include "modules/facilities_module.h"
#include "modules/interaction_facility.h"

class SectorController;

// Where the patients of a sector are outdoors: whatever is free there, but nothing twice in a row.
class YardController : public FacilitiesModuleController {
public:
    TYPE_ALIAS(YardController);
    ::ModuleType ModuleType() const override { return ::ModuleType::Yard; }
    int Number() const override;
    SectorController& Sector() const;
    Ref<IStackState> FindSomethingToDo(IAgent& agent);

private:
    float FacilityCostFactor() const override;
};

// The ball jumps when the foot hits it. Beside the ball's animator.
class BallInteractionHandler : public InteractionHandler {
    void OnBegin(IAgent& agent) override;
    void OnEnd() override { kicks.Clear(); }
    Subscriptions kicks;
};
