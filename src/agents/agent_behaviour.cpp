/*
 * Lets somebody without a brain appear and fits his body for walking and carrying. `Appear` only
 * adds the behaviour to the new copy; `OnAwake` adds the rest and keeps the movement, which
 * `MovementBehaviour` needs.
 */
#include "agents/agent_behaviour.h"

#include "engine/scene/instantiate.h"
#include "engine/world/trigger_volume.h"
#include "world/equipment.h"
#include "world/movement.h"

Weak<AgentBehaviour> AgentBehaviour::Appear(const Template& look, SceneObject& place) {
    return Instantiate(look.Root(), {.parent = &place})->Add<AgentBehaviour>();
}

void AgentBehaviour::OnAwake() {
    Owner().Add<TriggerBody>();
    Owner().Add<NavAgent>();
    movement = Owner().Add<::MovementBehaviour>();
    Owner().Add<::EquipmentController>();
}

::MovementBehaviour& AgentBehaviour::MovementBehaviour() const { return *movement; }

// Looked up on each call, since only the movement is kept.
Ref<::EquipmentController> AgentBehaviour::EquipmentController() const {
    return Ref(Owner().Get<::EquipmentController>().Get());
}
