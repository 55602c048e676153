#pragma once
#include "modules/interaction_facility.h"

// A piece of scenery that idle people use: a sofa, a dart board. It is there with its room; nobody buys or raises it.
//   "Sofa": { "DecorFacilityBehavior": { "source": "OldSofa", "interactionInfo": "/Approach0" }, ... }
class DecorFacilityBehavior : public Behaviour, public IInteractable, public INavigationSource {
public:
    Ref<WorldObjectSource> source;
    Weak<InteractionInfo> interactionInfo;
    float interactionTime = 5;  // seconds
    FIELDS(source, interactionInfo, interactionTime);

    Task<> Prepare();  // once the room stands
    bool IsInteractionAvailable(int index = -1) const override;
    Ref<IStackState> Interact(IAgent& agent, float seconds = -1, int index = -1) override;
    void ForceFree(int) override { interactionInfo->ForceFree(); }

    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;

private:
    void OnDisable() override { model.Clear(); }
    ModelSlot model;
    bool isReady = false;
};
