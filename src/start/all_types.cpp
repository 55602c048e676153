/*
 * Registers the types of the engine, then those of the core, the app and the folders of the game,
 * in one fixed order.
 */
#include "start/all_types.h"

#include "agents/types.h"
#include "app/app.h"
#include "collection/types.h"
#include "core/core.h"
#include "economy/types.h"
#include "engine/engine.h"
#include "events/types.h"
#include "modules/types.h"
#include "patients/types.h"
#include "progression/types.h"
#include "screens/types.h"
#include "services/types.h"
#include "start/types.h"
#include "store_screens/types.h"
#include "ui/types.h"
#include "world/types.h"

void RegisterAllTypes() {
    static bool done = false;
    // The flag is set before the work starts, so a second call returns at once, even one made
    // while the first still runs.
    if (std::exchange(done, true)) return;
    Engine::RegisterTypes();
    Core::RegisterTypes();
    App::RegisterTypes();
    RegisterServiceTypes();
    RegisterEconomyTypes();
    RegisterCollectionTypes();
    RegisterModuleTypes();
    RegisterAgentTypes();
    RegisterPatientTypes();
    RegisterUiTypes();
    RegisterWorldTypes();
    RegisterScreenTypes();
    RegisterStoreScreenTypes();
    RegisterProgressionTypes();
    RegisterEventTypes();
    RegisterStartTypes();
}
