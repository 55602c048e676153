#include "modules/types.h"

#include "core/register_type.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/draw/sprite.h"
#include "modules/admissions.h"
#include "modules/block.h"
#include "modules/cell.h"
#include "modules/decor_facility.h"
#include "modules/facilities_view.h"
#include "modules/facility_behaviour.h"
#include "modules/module_indicators.h"
#include "modules/interaction_facility.h"
#include "modules/module_scene.h"
#include "modules/progress_effect.h"
#include "modules/queue.h"
#include "modules/rails.h"
#include "modules/resource_modules.h"
#include "modules/sector.h"
#include "ui/progress_bars.h"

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
    RegisterType<AdmissionsController>();
    Register<AdmissionsBehaviour>();
    Register<GatewayFacility>();
    RegisterType<SectorController>();
    RegisterType<SectorModulesSettings>();
    Register<SectorBehaviour>();
    RegisterType<BlockController>();
    RegisterType<BlockModulesSettings>();
    Register<BlockBehaviour>();
    RegisterType<CellController>();
    Register<CellBehaviour>();
    Register<CellBedBehaviour>();
    Register<FacilityBehaviour>();
    Register<FacilitiesViewConfig>();
    Register<InteractionFacilityBehaviour>();
    Register<DecorFacilityBehavior>();
    Register<ParticlesInteractionHandler>();
    Register<ToggleWorldObjectHandler>();
    Register<ProgressEffect>();
    Register<QueueController>();
    Register<ConstructionBehaviour>();
    Register<ModuleInputHandler>();
    Register<ModuleIndicatorRequester>();
    Register<AvailableModuleIndicator>();
    Register<ConstructingIndicator>();
    Register<ModuleReadyIndicator>();
    RegisterType<RailsSettingsComponent>();
}
