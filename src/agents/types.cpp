/*
 * Makes the classes behind the staff, their guilds, the outbreak and people's idle behaviour known
 * to the type registry, so that data can name them. One function does it in a straight run of
 * template calls, with no condition, no result and no state of its own. The calls take the classes
 * as template arguments, which is why headers from so many features meet here. Whatever creates
 * such objects from a save or from content relies on this having run before.
 */
#include "agents/types.h"

#include "agents/agent.h"
#include "agents/agent_indicators.h"
#include "agents/brain.h"
#include "agents/builders.h"
#include "agents/cooks.h"
#include "agents/fighting.h"
#include "agents/hang_around.h"
#include "agents/janitors.h"
#include "agents/labor.h"
#include "agents/mentors.h"
#include "agents/orderlies.h"
#include "agents/orderly_steps.h"
#include "agents/outbreak.h"
#include "agents/patrol.h"
#include "agents/rect_areas.h"
#include "agents/roaming.h"
#include "agents/scientists.h"
#include "agents/staff_controller.h"
#include "core/register_type.h"
#include "engine/canvas/image.h"
#include "engine/sound/sound.h"
#include "modules/decor_facility.h"
#include "modules/psychotherapy.h"
#include "modules/radiation_therapy.h"
#include "ui/progress_bars.h"

// A class that is absent from this list still compiles, for nothing here looks for gaps. A new
// controller, settings or status class that data names has to be added by hand, together with its
// header.
void RegisterAgentTypes() {
    RegisterType<SpeedComponent>();
    RegisterType<GenderComponent>();
    RegisterType<BrainController>();

    RegisterType<StaffController>();
    RegisterType<BasicGuildSettings>();
    RegisterType<GuildStatusComponent>();
    RegisterType<ScheduleController>();
    RegisterType<ScheduleSettings>();
    RegisterType<BuildersGuild>();
    RegisterType<BuildersSettings>();
    RegisterType<BuilderController>();
    RegisterType<BuildersRoomController>();
    RegisterType<KitchenController>();
    RegisterType<CooksGuild>();
    RegisterType<CooksSettings>();
    RegisterType<CookController>();
    RegisterType<LaboratoryController>();
    RegisterType<ScientistsGuild>();
    RegisterType<ScientistsSettings>();
    RegisterType<ScientistController>();
    RegisterType<MaintenanceController>();
    RegisterType<JanitorsGuild>();
    RegisterType<JanitorsSettings>();
    RegisterType<JanitorController>();
    RegisterType<LaborStatusComponent>();
    RegisterType<WorkshopsMechanicController>();
    RegisterType<MentorsGuild>();
    RegisterType<MentorsSettings>();
    RegisterType<MentorController>();
    // One call can take several classes: these five phase creators are registered as if each had
    // its own line.
    RegisterAll<CraftFoodPhaseCreator, DeliveringTheFoodsPhaseCreator, CraftMedsPhaseCreator,
                DeliveringTheMedsPhaseCreator, TreatmentPhaseCreator>();
    RegisterType<OrderliesGuild>();
    RegisterType<OrderliesSettings>();
    RegisterType<OrderlyController>();
    RegisterType<OrderliesRoomController>();
    RegisterAll<AssignOnboardingTask, StartEscorting>();

    RegisterType<OutbreakController>();
    RegisterType<OutbreakGlobalSettings>();
    RegisterType<OutbreakGlobalStatus>();
    RegisterType<OutbreakSectorSettings>();
    RegisterType<OutbreakSectorStatus>();
    RegisterAll<OutbreakBehaviour, FightingController, HpBar>();

    // From here on the classes go through Register and no longer through RegisterType. The two are
    // different templates, so look at both before moving a class from one form to the other.
    Register<AgentIndicators>();
    Register<AggressionIndicatorConfig>();
    Register<SpawnPoints>();
    Register<RectAreas>();
    Register<HangAroundBehaviour>();
    Register<HangAroundPhaseCreator>();
    Register<FakePhaseCreator>();
    Register<PatrolBehaviour>();
    Register<PatrolMechanic>();
    Register<DraftAgentsSpawner>();
    Register<DraftGoToYouCellsPhaseCreator>();
    Register<DraftRoamingTaskSource>();
    Register<DraftRoamingSchedulePhaseCreator>();
}
