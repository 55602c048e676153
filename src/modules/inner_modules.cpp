/*
 * Finds or creates the entity of an inner room, then ties it to its parent, its equipment, its
 * state and its place in the scene. Saved and newly made rooms take the same path through Place.
 */
#include "modules/inner_modules.h"

#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_references.h"
#include "core/shell.h"
#include "modules/module_components.h"
#include "modules/module_controller.h"

Ref<ModuleController> IModuleContainer::LoadModule(ModuleController& parent, RefContext context, const ModuleInfo& info,
                                                   SceneObject& place) {
    Ref<Entity> entity = GetRef(parent.Entity(), context);
    if (!entity) {
        entity = Shell::GetDimension(parent.Entity().DimensionName())->CreateEntity(info.config.ID());
        // The reference makes later loads find this entity instead of creating another one.
        AddRef(parent.Entity(), entity, context);
    }
    Ref<ModuleController> module = MainControllerOf<ModuleController>(*entity);
    Place(*module, parent, info, place);
    return module;
}

// What a game has not begun to build yet comes with the equipment that it is designed with today.
static void EquipAsDesigned(Entity& room, EntityBuilder& design) {
    auto designed = CastTo<FacilitiesStatus>(design.GetComponent(FacilitiesStatus::ClassAlias));
    if (designed) room.GetOrAddComponent<FacilitiesStatus>()->facilityTiers = designed->facilityTiers;
}

// What new hospitals begin with stands in the older ones, too.
void IModuleContainer::Place(ModuleController& module, ModuleController& parent, const ModuleInfo& info,
                             SceneObject& place) {
    module.SetParent(parent);
    // Asked before the state is set below, so the answer still reflects what the room was before
    // this call.
    if (!module.IsBuiltOrConstructing()) EquipAsDesigned(module.Entity(), *info.config.Config());
    ModuleState state = parent.IsBuilt() ? info.state : ModuleState::NotAvailable;
    // Other saved rooms keep their state; only a designed state of Built, under a built parent, is
    // applied again on later loads.
    if (module.FirstTimeInitialization() || state == ModuleState::Built) module.SetInitialState(state);
    module.InjectWorldObject(place);
}
