#include "modules/inner_modules.h"

#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_references.h"
#include "core/shell.h"
#include "modules/module_controller.h"

Ref<ModuleController> IModuleContainer::LoadModule(ModuleController& parent, RefContext context, const ModuleInfo& info,
                                                   SceneObject& place) {
    Ref<Entity> entity = GetRef(parent.Entity(), context);
    if (!entity) {
        entity = Shell::GetDimension(parent.Entity().DimensionName())->CreateEntity(info.config.ID());
        AddRef(parent.Entity(), entity, context);
    }
    Ref<ModuleController> module = MainControllerOf<ModuleController>(*entity);
    Place(*module, parent, info.state, place);
    return module;
}

// What new hospitals begin with stands in the older ones, too.
void IModuleContainer::Place(ModuleController& module, ModuleController& parent, ModuleState state,
                             SceneObject& place) {
    module.SetParent(parent);
    if (!parent.IsBuilt()) state = ModuleState::NotAvailable;
    if (module.FirstTimeInitialization() || state == ModuleState::Built) module.SetInitialState(state);
    module.InjectWorldObject(place);
}
