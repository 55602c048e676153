#include "modules/types.h"

#include "core/register_type.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/draw/sprite.h"
#include "modules/admissions.h"
#include "modules/block.h"
#include "modules/cell.h"
#include "modules/decor_facility.h"
#include "modules/dining_hall.h"
#include "modules/facilities_view.h"
#include "modules/facility_behaviour.h"
#include "modules/intensive_therapy.h"
#include "modules/interaction_facility.h"
#include "modules/junk.h"
#include "modules/labor_tool.h"
#include "modules/medical_office.h"
#include "modules/module_indicators.h"
#include "modules/module_scene.h"
#include "modules/module_steps.h"
#include "modules/progress_effect.h"
#include "modules/psychotherapy.h"
#include "modules/queue.h"
#include "modules/radiation_therapy.h"
#include "modules/rails.h"
#include "modules/resource_modules.h"
#include "modules/rising_effect.h"
#include "modules/sector.h"
#include "modules/stat_widgets.h"
#include "modules/ui_helper.h"
#include "modules/workshop.h"
#include "modules/yard.h"
#include "ui/progress_bars.h"
#include "ui/skin_switcher.h"

void RegisterModuleTypes() {
    RegisterType<ModuleStateComponent>();
    RegisterType<ConstructingComponent>();
    RegisterType<ConstructionSettings>();
    RegisterType<BasicModuleSettings>();
    RegisterType<FacilitiesSettings>();
    RegisterType<FacilitiesStatus>();

    RegisterType<EnergyModuleController>();
    RegisterType<WaterModuleController>();
    RegisterType<ResourceModuleStatusComponent>();
    RegisterAll<ResourceToolFacility, BigWaterDrillFacility>();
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
    RegisterType<DiningHallController>();
    RegisterType<IntensiveTherapyController>();
    RegisterType<IntensiveTherapySettings>();
    Register<IntensiveTherapyBehaviour>();
    RegisterType<MedicalOfficeController>();
    RegisterType<YardController>();
    RegisterType<WorkshopController>();
    RegisterType<WorkshopSettingsComponent>();
    Register<ToolFacility>();
    RegisterType<RadiationTherapyController>();
    RegisterType<RadiationTherapySettings>();
    Register<RadiationTherapyBehaviour>();
    Register<RadiationTherapyBed>();
    RegisterType<PsychotherapyController>();
    Register<PsychOffice>();
    RegisterType<JunkSettings>();
    Register<JunkController>();
    RegisterAll<DiningHallBehaviour, DiningDesk, DiningCooler, DiningTable, MedicalBed, BallInteractionHandler,
                JunkBehavior>();
    RegisterAll<StorageBehaviour, RemainedIndicator, StuffToggleBehaviour, TrolleyIndicatorRequester>();
    Register<FacilityBehaviour>();
    Register<FacilitiesViewConfig>();
    Register<InteractionFacilityBehaviour>();
    Register<DecorFacilityBehavior>();
    Register<ParticlesInteractionHandler>();
    Register<TweenInteractionHandler>();
    Register<ToggleWorldObjectHandler>();
    Register<ProgressEffect>();
    Register<NeedProgressGroup>();
    Register<NeedsProgressEffect>();
    Register<RisingEffect>();
    Register<QueueController>();
    Register<ConstructionBehaviour>();
    Register<ModuleInputHandler>();
    RegisterAll<ClickOnModule, FocusOnModule>();
    Register<ModuleIndicatorRequester>();
    Register<AvailableModuleIndicator>();
    Register<ConstructingIndicator>();
    Register<ModuleLackIndicator>();
    RegisterType<RailsSettingsComponent>();

    RegisterType<TherapistsGuild>();
    RegisterType<TherapistsSettings>();
    RegisterType<TherapistController>();
    RegisterType<PsychsGuild>();
    RegisterType<PsychsSettings>();
    RegisterType<PsychController>();

    Register<StatInfoGroup>();
    Register<StatDefinitionGroup>();

    Register<StatsUiConfig>();
}
