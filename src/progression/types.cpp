#include "progression/types.h"

#include "engine/content/register.h"
#include "progression/autopilot_actions.h"

void RegisterProgressionTypes() {
    Register<AutopilotConfig>();
    Register<BuildModules>();
    Register<UpgradeFacilities>();
    Register<BuyChest>();
    Register<Relocate>();
    Register<TestAction>();
}
