/*
 * Turns a person entity into something that can walk, carry and decide. `SetEntity` comes first
 * and fetches the speed; `PrimeInitialization` then fits the body with movement and equipment,
 * links the equipment controller and creates the brain. Where he is and what is shown above him
 * are reached through the movement component kept there. The indicator mode drives his signs until
 * `DisableSendMessages` switches them off.
 */
#include "agents/agent.h"

#include "agents/brain.h"
#include "core/ecs/entity_bindings.h"
#include "engine/world/trigger_volume.h"
#include "ui/effects_manager.h"
#include "world/doors.h"
#include "world/equipment.h"
#include "world/movement.h"

SceneObject& IAgent::EffectsRoot() const { return MovementBehaviour().EffectsRoot(); }
::Animator& IAgent::Animator() const { return MovementBehaviour().Animator(); }
::NavAgent& IAgent::NavMeshAgent() const { return MovementBehaviour().NavMeshAgent(); }

// A blueprint without speed fails here, so `WalkSpeed` and `RunSpeed` can use the component
// unchecked.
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
    // `Transform` and `EffectsRoot` go through this member, so it must be set before the
    // subscription below, which asks for the effects root.
    movement = body.Add<::MovementBehaviour>();
    Ref<::EquipmentController> equipment(body.Add<::EquipmentController>().Get());
    equipment->SetEntity(Ref(Entity()));
    LinkController(equipment);
    brain = GetOrCreateController<BrainController>(Entity());
    untilAsleep = indicators.Subscribe([this](IndicatorMode mode) {  // they follow the mode, and stop without one
        // Signs that are already up follow the mode by themselves, so a change from one mode to
        // another must not show a second set.
        if (mode == IndicatorMode::Off || signs || !EffectsManager::Instance()) return;
        signs = EffectsManager::Instance()->Show("AgentIndicators", EffectsRoot(), Ref(this));
    });
}

void BaseAgentController::DisableSendMessages() {
    // Off reaches the signs through their own subscription to the mode, and they stop themselves.
    SetIndicatorsMode(IndicatorMode::Off);
    untilAsleep.End();  // what he still ends must not bring his signs back
    MainController::DisableSendMessages();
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
