#pragma once
#include "modules/facility_behaviour.h"
#include "world/interaction.h"
#include "world/navigation_check.h"

class InteractionTier;

// Equipment that people use, at one place or at several: a bed, a stove, a table. A visit lasts as long as its level
// says. A piece with rules of its own derives from it and overrides what its visitors cause:
//
//   class DiningCooler : public InteractionFacilityBehaviour {
//       void OnCompleted(IAgent& agent, InteractionInfo& spot) override { ... and call the base }
//   };
//
// In its scene it names its spots; whoever needs one asks the piece:
//   "Stove": { "InteractionFacilityBehaviour": { "tiers": [null, "Stove"], "interactionInfos": ["Approach0"] }, ... }
//   if (stove.IsInteractionAvailable()) machine.PushState(stove.Interact(cook));
class InteractionFacilityBehaviour : public FacilityBehaviour,
                                     public IInteractable,
                                     public IInteractionHandler,
                                     public INavigationSource {
public:
    std::vector<Weak<InteractionInfo>> interactionInfos;
    MORE_FIELDS(FacilityBehaviour, interactionInfos);

    bool IsInteractionAvailable(int index = -1) const override;
    Ref<IStackState> Interact(IAgent& agent, float seconds = -1, int index = -1) override;
    void ForceFree(int index = -1) override;

    void OnStarted(IAgent& agent, InteractionInfo& spot) override;  // shows how far he is

    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;

protected:
    void OnAwake() override;
    void OnPostLoadedTier() override;
    void OnPreReleaseTier() override;

    // Takes a free spot for him, -1 any, and remembers this as what he used last.
    InteractionInfo& Choose(IAgent& agent, int index);

private:
    Weak<InteractionTier> interactionTier;
};

// ---- what the equipment itself does meanwhile

// On the model of a level: moves it while somebody works at it, and tells the handlers below it.
class InteractionTier : public Behaviour, public IInteractionHandler {
public:
    void OnStarted(IAgent& agent, InteractionInfo& spot) override;
    void OnCompleted(IAgent& agent, InteractionInfo& spot) override;
    void OnInterrupted(IAgent& agent, InteractionInfo& spot) override;
};

// Reacts to somebody at one spot, or at any: -1. It stands somewhere below the `InteractionTier`.
class InteractionHandler : public Behaviour {
public:
    int infoIndex = -1;
    FIELDS(infoIndex);
    virtual void OnBegin(IAgent& agent) = 0;
    virtual void OnEnd() = 0;  // he is done, or was interrupted
};

class ParticlesInteractionHandler : public InteractionHandler {
public:
    void OnBegin(IAgent& agent) override;
    void OnEnd() override;
};

class ToggleWorldObjectHandler : public InteractionHandler {
public:
    std::vector<Weak<SceneObject>> worldObjects;
    MORE_FIELDS(InteractionHandler, worldObjects);
    void OnBegin(IAgent& agent) override;
    void OnEnd() override;
};

// The sound of the SoundEmitter beside it.
class AudioInteractionHandler : public InteractionHandler {
public:
    void OnBegin(IAgent& agent) override;
    void OnEnd() override;
};
