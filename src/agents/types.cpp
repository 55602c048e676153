#include "agents/types.h"

#include "agents/agent.h"
#include "agents/brain.h"
#include "agents/builders.h"
#include "agents/hang_around.h"
#include "agents/orderlies.h"
#include "agents/patrol.h"
#include "agents/rect_areas.h"
#include "agents/roaming.h"
#include "agents/staff_controller.h"
#include "core/register_type.h"
#include "modules/decor_facility.h"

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
    RegisterType<OrderliesGuild>();
    RegisterType<OrderliesSettings>();
    RegisterType<OrderlyController>();
    RegisterType<OrderliesRoomController>();

    Register<SpawnPoints>();
    Register<RectAreas>();
    Register<HangAroundBehaviour>();
    Register<HangAroundPhaseCreator>();
    Register<FakePhaseCreator>();
    Register<PatrolBehaviour>();
    Register<PatrolMechanic>();
    Register<DraftAgentsSpawner>();
    Register<DraftRoamingTaskSource>();
    Register<DraftRoamingSchedulePhaseCreator>();
}
