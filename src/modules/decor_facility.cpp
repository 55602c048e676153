#include "modules/decor_facility.h"

#include "agents/agent.h"
#include "engine/flow/task.h"

Task<> DecorFacilityBehavior::Prepare() {
    Weak<SceneObject> loaded = co_await model.Fill(source, Owner());
    if (Weak<InteractionTier> tier = loaded ? loaded->Get<InteractionTier>() : nullptr) {
        interactionInfo->targetAnimator = loaded->Get<Animator>();
        interactionInfo->AddHandler(tier);
    }
    isReady = true;
}

bool DecorFacilityBehavior::IsInteractionAvailable(int) const { return isReady && !interactionInfo->IsOccupied(); }

Ref<IStackState> DecorFacilityBehavior::Interact(IAgent& agent, float seconds, int) {
    agent.lastInteraction = *this;
    return InteractionBuilder(*interactionInfo).Build(agent, seconds < 0 ? interactionTime : seconds);
}

NavigationDestinations DecorFacilityBehavior::Destination() const {
    return {NavigationExtensions::PointDestination(interactionInfo->Owner())};
}
