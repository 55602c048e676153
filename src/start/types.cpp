/*
 * Hands the types of the start folder to the type registry, all from one function that takes no
 * input and returns nothing.
 */
#include "start/types.h"

#include "core/register_type.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/controls/slider.h"
#include "start/autopilot.h"
#include "start/autopilot_actions.h"
#include "start/developer_tools.h"
#include "start/launch_preset.h"
#include "start/start_up.h"
#include "start/tech_ui.h"

// Nothing here discovers types by itself: a new class in the headers above has to be added to this
// list by hand, or this function leaves it unregistered. The same goes for a class that is renamed
// or removed, whose line must change along with it.
void RegisterStartTypes() {
    Register<AppInitializer>();
    Register<ProjectSceneLoader>();
    Register<LaunchPreset>();
    Register<LoadCenter>();
    Register<SetGems>();
    Register<AddCash>();
    Register<SetCharacters>();
    Register<ResetCards>();
    Register<OpenChests>();
    Register<HireManagers>();
    Register<UnlockPremium>();
    Register<SetCustomTime>();
    Register<BeginChain>();
    Register<BeginOffers>();
    Register<DraftFpsCounter>();
    Register<ScreenshotRig>();
    Register<MeshInfoTool>();
    Register<TechUi>();
    Register<TechButton>();
    Register<TechSelector>();
    Register<TechLogs>();
    Register<TechTimeSkipSelector>();

    Register<AutopilotConfig>();
    Register<BuildModules>();
    Register<HeedSigns>();
    Register<SaveForRooms>();
    Register<UpgradeFacilities>();
    RegisterAll<ClaimQuest, CompleteQuests, ManageBuilders, ManageStaffAmount, UsePatron, UseVipCampaign>();
    Register<BuyChest>();
    Register<UseVehicles>();
    Register<FollowRoad>();
    Register<Relocate>();
    Register<TestAction>();
}
