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
#include "start/developer_tools.h"
#include "start/launch_preset.h"
#include "start/start_up.h"
#include "start/tech_ui.h"

void App::RegisterTypes() {
    Register<AppInitializer>();
    Register<ProjectSceneLoader>();

    RegisterType<::ApplicationState>();
    Register<AppConfig>();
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

    Register<AssetPool>();
    Register<AutoReleaseToDatabase>();
    Register<WorldObjectSource>();
    Register<ProjectVersion>();
    RegisterType<VersionComponent>();
    Register<RemoteValuesPreset>();

    Register<ServerTimeSettings>();
    Register<::ServerTimeController>();
    RegisterType<TimeSystem>();
    RegisterType<SimpleTimer>();
    RegisterType<ManagedTimer>();
    RegisterType<DateTimeComponent>();
    RegisterType<TimeSpanComponent>();

    Register<LocalizationSettings>();
    Register<LocalizationSourceConfig>();
    Register<LocalizationDropdown>();
}

DateTime App::Time() { return ServerTimeController->ApproximateServerTime(); }
int32_t App::Version() { return VersionsController ? VersionsController->Version() : 0; }
