#pragma once
#include "app/assets/world_object_source.h"
#include "modules/model_slot.h"
#include "world/interaction.h"
#include "world/navigation_check.h"

class InteractionTier;

// Scenery that idle people use: a chair, a shelf, a plant. It belongs to no room's equipment and has no levels.
class DecorFacilityBehavior : public Behaviour,
                              public IInteractable,
                              public IInteractionHandler,
                              public INavigationSource {
public:
    Ref<WorldObjectSource> source;  // its model
    Weak<InteractionInfo> interactionInfo;
    float interactionTime = 5;  // seconds
    FIELDS(source, interactionInfo, interactionTime);

    Task<> Prepare();  // nobody can use it before its model stands
    void Release();

    bool IsInteractionAvailable(int index = -1) const override;
    Ref<IStackState> Interact(IAgent& agent, float seconds = -1, int index = -1) override;
    void ForceFree(int index = -1) override;
    void OnStarted(IAgent& agent, InteractionInfo& spot) override;  // nobody drinks tea with a hammer

    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;

protected:
    void OnDisable() override { Release(); }

private:
    ModelSlot model;
    Ref<InteractionTier> interactionTier;
    bool isReady = false;
};
