#include "agents/agent.h"

#include "agents/brain.h"
#include "core/ecs/entity_bindings.h"
#include "engine/world/trigger_volume.h"
#include "world/doors.h"
#include "world/equipment.h"
#include "world/movement.h"

SceneObject& IAgent::EffectsRoot() const { return MovementBehaviour().EffectsRoot(); }
::Animator& IAgent::Animator() const { return MovementBehaviour().Animator(); }
::NavAgent& IAgent::NavMeshAgent() const { return MovementBehaviour().NavMeshAgent(); }

void BaseAgentController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    speed = to->GetComponent<SpeedComponent>();
    if (!speed) throw Error("{} can't walk: its blueprint needs a SpeedComponent.", to->ToString());
}

::InstantiationInfo BaseAgentController::InstantiationInfo() const {
    if (!instantiationInfo) throw Error("{} was told no place to appear at.", Entity().ToString());
    return *instantiationInfo;
}

void BaseAgentController::PrimeInitialization() {
    SceneObject& body = *WorldObject();
    body.Add<TriggerBody>();
    body.Add<NavAgent>();
    body.Add<BaseOutdoorsHandler>();
    movement = body.Add<::MovementBehaviour>();
    Ref<::EquipmentController> equipment(body.Add<::EquipmentController>().Get());
    equipment->SetEntity(Ref(Entity()));
    LinkController(equipment);
    brain = GetOrCreateController<BrainController>(Entity());
}

::Gender BaseAgentController::Gender() const {
    Ref<GenderComponent> component = Entity().GetComponent<GenderComponent>();
    return component ? component->gender : ::Gender::Unknown;
}

SceneObject& BaseAgentController::Transform() const { return movement->Owner(); }
::MovementBehaviour& BaseAgentController::MovementBehaviour() const { return *movement; }

// Not kept: another skin may bring another one.
Ref<::EquipmentController> BaseAgentController::EquipmentController() const {
    return Ref(Transform().Get<::EquipmentController>().Get());
}
