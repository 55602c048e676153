#pragma once
#include "modules/facility_behaviour.h"
#include "world/interaction.h"
#include "world/navigation_check.h"

class InteractionHandler;

// Equipment while its model stands: the model's animator, if it has one, plays a spot's `targetState` with whoever is
// there, and the handlers anywhere below the equipment react.
class InteractionTier final : public Object, public IInteractionHandler {
public:
    InteractionTier(const SceneObject& equipment, const SceneObject& model, std::vector<Weak<InteractionInfo>> spots);
    ~InteractionTier() override;
    void OnStarted(IAgent& agent, InteractionInfo& spot) override;
    void OnCompleted(IAgent& agent, InteractionInfo& spot) override;
    void OnInterrupted(IAgent& agent, InteractionInfo& spot) override { OnCompleted(agent, spot); }

private:
    std::vector<Weak<InteractionInfo>> spots;
    std::vector<Weak<InteractionHandler>> handlers;
};

// Equipment that people use, at one place or at several: a bed, a stove, a table. A visit lasts as long as its level
// says. A piece with rules of its own derives from it and overrides what its visitors cause:
//
//   class DiningCooler : public InteractionFacilityBehaviour {
//       void OnCompleted(IAgent& agent, InteractionInfo& spot) override { ... and call the base }
//   };
//
//   if (stove.IsInteractionAvailable()) machine.PushState(stove.Interact(cook));
class InteractionFacilityBehaviour : public FacilityBehaviour,
                                     public IInteractable,
                                     public IInteractionHandler,
                                     public INavigationSource {
public:
    std::vector<Weak<InteractionInfo>> interactionInfos;  // none named: those of its children, in their order
    MORE_FIELDS(FacilityBehaviour, interactionInfos);

    bool IsInteractionAvailable(int index = -1) const override;
    Ref<IStackState> Interact(IAgent& agent, float seconds = -1, int index = -1) override;
    void ForceFree(int index = -1) override;

    // A visit shows how far it is. What patients use does them good, once they are done.
    void OnStarted(IAgent& agent, InteractionInfo& spot) override;
    void OnCompleted(IAgent& agent, InteractionInfo& spot) override;
    void OnInterrupted(IAgent& agent, InteractionInfo& spot) override;

    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;

protected:
    void OnAwake() override;
    void OnPostLoadedTier() override;
    void OnPreReleaseTier() override;

    virtual FacilityTier EffectOn(IAgent&) const { return CurrentTierInfo(); }

    // A free spot for him, -1 any; remembers this as what he used last.
    InteractionInfo& Choose(IAgent& agent, int index);

private:
    Ref<InteractionTier> interactionTier;
};

// ---- what equipment does meanwhile; each stands anywhere below it

// Reacts to somebody at one spot, or at any: -1.
class InteractionHandler : public Behaviour {
public:
    int infoIndex = -1;
    FIELDS(infoIndex);
    bool Heeds(const InteractionInfo& spot) const { return infoIndex < 0 || infoIndex == spot.Index; }
    void Begin(IAgent& agent);
    void End(IAgent& agent);  // also for one who never began: he was interrupted on his way

protected:
    virtual void OnBegin(IAgent& agent) = 0;
    virtual void OnEnd() = 0;  // nobody is left there: they are done, or were interrupted
    void OnDisable() override;

private:
    std::vector<const IAgent*> visitors;  // not those who were there before this was
};

// Particles below it, which are authored switched off: they begin with the first visit.
class ParticlesInteractionHandler : public InteractionHandler {
    void OnBegin(IAgent& agent) override;
    void OnEnd() override;
    void OnDisable() override;
};

// Small movements below it, such as a `RotationTween` with `startOnStart` off. Afterwards all is where it was.
class TweenInteractionHandler : public InteractionHandler {
    void OnBegin(IAgent& agent) override;
    void OnEnd() override;
};

class ToggleWorldObjectHandler : public InteractionHandler {
public:
    std::vector<Weak<SceneObject>> worldObjects;
    MORE_FIELDS(InteractionHandler, worldObjects);

private:
    void OnBegin(IAgent& agent) override;
    void OnEnd() override;
};
