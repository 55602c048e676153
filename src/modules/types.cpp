#include "modules/types.h"

#include "core/register_type.h"
#include "engine/draw/sprite.h"
#include "modules/facilities_view.h"
#include "modules/facility_behaviour.h"
#include "modules/module_scene.h"
#include "modules/resource_modules.h"

void RegisterModuleTypes() {
    RegisterType<ModuleStateComponent>();
    RegisterType<ConstructingComponent>();
    RegisterType<ConstructionSettings>();
    RegisterType<BasicModuleSettings>();
    RegisterType<FacilitiesSettings>();
    RegisterType<FacilitiesStatus>();

    RegisterType<EnergyModuleController>();
    RegisterType<WaterModuleController>();
    RegisterType<GenericModuleController>();
    Register<GenericModuleBehaviour>();
    Register<FacilityBehaviour>();
    Register<FacilitiesViewConfig>();
    Register<ConstructionBehaviour>();
    Register<ModuleInputHandler>();
}
