/*
 * Lets idle agents use a single piece of scenery once its model has loaded. Prepare fills the
 * model slot and opens the spot, Interact builds the agent's visit, and Release closes it again,
 * also on disabling.
 */
#include "modules/decor_facility.h"

#include "agents/agent.h"
#include "engine/flow/task.h"
#include "modules/interaction_facility.h"

Task<> DecorFacilityBehavior::Prepare() {
    Weak<SceneObject> object = co_await model.Fill(source, Owner());
    if (object) interactionTier = Make<InteractionTier>(Owner(), *object, std::vector{interactionInfo});
    interactionInfo->AddHandler(*this);
    // Set last, so nobody is let in while the model is still loading.
    isReady = true;
}

void DecorFacilityBehavior::Release() {
    // A second call does nothing, as when disabling follows a release.
    if (!std::exchange(isReady, false)) return;
    // Dropped before the model whose object it was made with.
    interactionTier = nullptr;
    model.Clear();
}

bool DecorFacilityBehavior::IsInteractionAvailable(int) const { return isReady && !interactionInfo->IsOccupied(); }

Ref<IStackState> DecorFacilityBehavior::Interact(IAgent& agent, float seconds, int) {
    agent.lastInteraction = *this;
    // Negative means the default of 5 seconds; 0 is passed on as it is.
    return InteractionBuilder(*interactionInfo).Build(agent, seconds < 0 ? interactionTime : seconds);
}

void DecorFacilityBehavior::OnStarted(IAgent& agent, InteractionInfo&) { agent.EquipmentController()->PutToolsAside(); }

void DecorFacilityBehavior::ForceFree(int) { interactionInfo->ForceFree(); }

NavigationDestinations DecorFacilityBehavior::Destination() const {
    return {NavigationExtensions::PointDestination(interactionInfo->Owner())};
}
