/*
 * Registers the classes of the program's shell, from the running game and its save patches to
 * assets and time, and tells the rest of the program the time and the version. The two getters
 * store nothing: they pass the question on to controllers held in static members of App. Their
 * answers therefore depend on how far the start-up has come.
 */
#include "app/app.h"

#include "app/assets/world_object_source.h"
#include "app/cycle/game_config.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_state.h"
#include "app/cycle/old_records.h"
#include "app/saves/all_saves_controller.h"
#include "app/saves/application_state.h"
#include "app/saves/config_values.h"
#include "app/saves/patches.h"
#include "app/saves/versions.h"
#include "app/time/network_time.h"
#include "app/time/server_time.h"
#include "app/time/time_system.h"
#include "app/time/time_values.h"
#include "core/localization/localization.h"
#include "core/localization/localization_dropdown.h"
#include "core/register_type.h"
#include "core/scene/asset_pool.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/controls/slider.h"

void App::RegisterTypes() {
    // The leading colons are needed: inside App the plain name finds the static member
    // ApplicationState, which is a variable and cannot be a template argument.
    RegisterType<::ApplicationState>();
    Register<AppConfig>();

    Register<GameConfig>();
    RegisterType<GameState>();
    RegisterType<GameInstanceController>();
    RegisterType<GameInstanceComponent>();
    RegisterType<GameInstanceSettings>();
    RegisterType<GameInstanceStatus>();
    RegisterType<RateAppStatusComponent>();
    RegisterType<CloudReminderComponent>();
    RegisterType<GameTimeComponent>();
    RegisterType<CenterTypeComponent>();
    RegisterType<ExistingSpecialPatientsComponent>();
    Register<SaveGameHideHandler>();
    RegisterAll<ForbidSaveStep, AllowSaveStep>();
    Register<PatchesConfig>();
    Register<SobakiPatch>();
    Register<MatreshkaPatch>();
    Register<NapalmPatch>();
    Register<CamelPatch>();
    Register<PeoplePatch>();
    Register<WholePatch>();
    Register<LessonsPatch>();

    Register<WorldObjectSource>();
    Register<ProjectVersion>();
    RegisterType<VersionComponent>();
    Register<RemoteValuesPreset>();

    Register<ServerTimeSettings>();
    // App has a member of this name too, so the colons pick the class here as well.
    Register<::ServerTimeController>();
    RegisterType<TimeSystem>();
    RegisterType<SimpleTimer>();
    RegisterType<ManagedTimer>();
    RegisterType<DateTimeComponent>();
    RegisterType<TimeSpanComponent>();
}

// Asks the controller anew at each call. It has to be set by then, as there is no value to fall
// back on.
DateTime App::Time() { return ServerTimeController->ApproximateServerTime(); }
// Zero means not known yet, so a comparison of versions has to wait for the controller: 21700
// against 0 would look like an update.
int32_t App::Version() { return VersionsController ? VersionsController->Version() : 0; }
