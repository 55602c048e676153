#include "modules/yard.h"

#include "agents/hang_around.h"
#include "core/util/world_object_extensions.h"
#include "modules/sector.h"
#include "world/animation_commands.h"

SectorController& YardController::Sector() const { return dynamic_cast<SectorController&>(*Parent()); }
int YardController::Number() const { return Sector().Number(); }
float YardController::FacilityCostFactor() const { return Sector().FacilityCostFactor(); }

Ref<IStackState> YardController::FindSomethingToDo(IAgent& agent) {
    if (Weak<IInteractable> found = FindSomethingToUse(agent)) return found->Interact(agent);
    agent.lastInteraction = nullptr;
    return WorldObject()->Get<HangAroundBehaviour>()->FindSomethingToDo(agent);
}

void BallInteractionHandler::OnBegin(IAgent& agent) {
    auto hit = WorldObjectExtensions::GetOrAddComponent<AnimationsCallbackReceiver>(agent.Transform());
    kicks += hit->OnCallback().Subscribe([this](const std::string& text) {
        if (text == "football_hit") AnimationCommandBuffer::PlayState(Owner().Get<Animator>(), AnimHashes::Action);
    });
}
