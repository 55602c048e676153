/*
 * Sets up a playable hospital for screen tests and takes it down again. The constructor connects
 * the global hooks and services, creates the clock, the game, the tutorial and the center in one
 * dimension, then loads the rooms from another and opens the main view. LoadRooms and UnloadRooms
 * belong together: Reload runs both around an exchange of the rooms, and the destructor ends with
 * the second. Much of this is reached through globals, so the setup has to come in this order and
 * the destructor has to clear what it leaves there.
 */
#include "screens/hospital_test.h"

#include "agents/brain.h"
#include "agents/mentors.h"
#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_view_mode.h"
#include "app/game.h"
#include "app/saves/config_values.h"
#include "app/saves/versions.h"
#include "app/time/server_time.h"
#include "app/time/time_system.h"
#include "collection/staff_skin.h"
#include "core/ecs/ecf.h"
#include "core/ecs/entity_bindings.h"
#include "core/library/services_registry.h"
#include "core/serialization/binary_serializer.h"
#include "engine/canvas/canvas.h"
#include "engine/flow/task.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "modules/cell.h"
#include "modules/rails.h"
#include "patients/patients_fellowship.h"
#include "progression/contracts.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "screens/module_available.h"
#include "screens/module_built.h"
#include "world/camera_controller.h"
#include "world/center_offline.h"
#include "world/center_time.h"

HospitalTest::HospitalTest(ivec2 window, CenterType type)
    : UiTest(window), rooms(Make<Dimension>(DimensionName(type))) {
    Shell::Version = [] { return ProjectVersion::Plain; };
    // Reads rooms at each call, so after Reload it hands out the new dimension. Names other than
    // that of the rooms lead to the general one.
    Shell::GetDimension = [this](DimensionName name) { return name == rooms->DimensionName() ? rooms : general; };
    // One broker for all dimensions, so what a test publishes on Game::MessageBroker is heard in
    // the rooms as well.
    Shell::GetDimensionBroker = [](DimensionName) -> MessageBroker& { return Game::MessageBroker; };
    Dimension::SetCurrent(general);
    for (const std::string& label : Content::Labels()) Content::SetOpen(label, true);
    App::Config = Content::Only<RemoteValuesPreset>();

    App::ServerTimeController = SceneObject::New("Clock")->Add<ServerTimeController>();
    // The same clock as App::ServerTimeController, so both ways of asking for the time agree.
    Utilities::ServicesRegistry::Register<Utilities::ITimeService>(
        Ref<Utilities::ITimeService>(App::ServerTimeController.Get()));
    timeSystem = ECF::CreateWithNewEntity<TimeSystem>(general);
    timeSystem->Initialize().Forget();
    timeSystem->RunTime();
    Game::TimeSystem = timeSystem;

    game = MainControllerOf<GameInstanceController>(*general->CreateEntity(NameHash("GameInstance")));
    game->Initialize().Forget();
    Game::GameInstanceController = game;
    gems = Ref(Game::GemsController.Get());
    // Adds the difference, so there are 40 whatever the game starts with: from 15 it adds 25, from
    // 50 it takes 10.
    gems->AddGems(40 - gems->GemsLeft(), {});

    ECF::CreateWithNewEntity<Tutorial>(general)->Initialize().Forget();
    // Before the center and its view exist, so that the lessons for a new game count as done when
    // they appear.
    TutorialHelper::MarkNewGameTutorialsAsCompleted(*general);

    std::string event = fmt::format("{}Controller", type);
    // Only a center whose content has such a builder gets a controller for its event.
    if (Content::Get<EntityBuilder>(event))
        MainControllerOf(*general->CreateEntity(NameHash(event)))->Initialize().Forget();

    center = MainControllerOf<CenterController>(*general->CreateEntity(NameHash(fmt::format("{}Blueprint", type))));
    center->Initialize().Forget();
    center->SetStatus(CenterStatus::Active);
    Game::CurrentCenter = center;
    Game::MoneyController = center->MoneyController();
    center->MoneyController()->AddMoney(2500 - center->MoneyController()->MoneyLeftInt());  // what tests count on
    LoadRooms();
    Manager().ShowUiElement(UiElementType::GameView, GameViewMode::Default);
    Wait(0.5);
}

// Screens go first, as they show rooms, and rooms go while the center and the clock still work.
// The hooks are cleared last.
HospitalTest::~HospitalTest() {
    Manager().HideAllElements();
    UnloadRooms();
    Game::GameInstanceController = nullptr;
    game->Entity().Disable();
    timeSystem->Entity().Disable();
    center->Entity().Disable();
    for (const Weak<BaseEventController>& event : EventHelper::Events()) event->Entity().Disable();
    // This hook holds a pointer to the fixture and must not outlive it.
    Shell::GetDimension = {};
    Shell::Version = [] { return 0; };
    App::Config = nullptr;
    Utilities::ServicesRegistry::Unregister<Utilities::ITimeService>();
}

// Used for the first visit, with no time away, and again by Reload. Expects that center is
// initialised and that rooms holds the dimension to show.
void HospitalTest::LoadRooms(TimeSpan away) {
    center->TakeScene(*Instantiate(Content::Get<Template>(NameOf(center->CenterType()))->Root()));
    for (const Ref<ModuleController>& room : center->InnerModules()) room->Initialize().Forget();
    if (auto workshops = center->GetMechanic<WorkshopsMechanicController>()) workshops->Initialize().Forget();
    // After the rooms are initialised, because caps and consumption are worked out from what
    // stands in them.
    center->Energy()->CalculateCap();
    center->Water()->CalculateCap();
    center->Energy()->CalculateConsumption();
    center->Water()->CalculateConsumption();
    SequenceSSM::CreateAndRun({Make<ActivateRailsState>()});
    center->RestartConstruction(away);
    if (auto contracts = center->GetMechanic<ContractsController>()) contracts->Activate();  // events have none
    center->StaffController()->Activate();
    for (const Ref<GuildController>& guild : center->StaffController()->AvailableGuilds())
        for (const Address<Template>& look : guild->Look()->Config().sources)
            clothes.push_back(Content::Get<Template>(look.name));  // at hand, or the staff would have to wait for them
    center->StaffController()->InitStaff().Forget();
    center->PatientsFellowship()->InitPatients().Forget();
    // Only when both staff and patients are there, since a brain starts to act at once.
    center->StaffController()->StartStaffBrains();
    center->PatientsFellowship()->StartPatientsBrains();
}
// Rooms hear of the end twice: first while staff and patients are still active, to prepare, and
// then, once these have stopped, to be disabled.
void HospitalTest::UnloadRooms() {
    Game::OnCenterUnload.Publish();
    for (const Ref<ModuleController>& room : center->InnerModules()) room->OnPreCenterUnload();
    if (auto contracts = center->GetMechanic<ContractsController>()) contracts->Disable();
    if (auto workshops = center->GetMechanic<WorkshopsMechanicController>()) workshops->Disable();
    center->CenterTimeController()->Deactivate();
    center->StaffController()->DeactivateStaff();
    center->PatientsFellowship()->Deactivate();
    for (const Ref<ModuleController>& room : center->InnerModules()) room->Disable();
    center->StaffController()->Deactivate();
    center->Unload();
}
// Takes the bytes of a saved rooms dimension. The center, the clock and the gems stay the same
// objects; only the rooms are replaced. The absence counts in two places: 20 hours away sets the
// last visit to 20 hours ago and is also passed on to the construction.
void HospitalTest::Reload(const std::string& savedRooms, TimeSpan away) {
    UnloadRooms();
    rooms = BinarySerializerRuntime::LoadFromBytes<Dimension>(savedRooms);
    center->OfflineController()->SetLastSeen(App::Time() - away);
    LoadRooms(away);
}

// The blueprint must exist in the current rooms, as the result is not checked. After Reload, ask
// again instead of keeping the old reference.
ModuleController& HospitalTest::Room(const std::string& blueprint) {
    return *MainControllerOf<ModuleController>(*rooms->GetEntityByBlueprint(NameHash(blueprint)));
}

PatientController& HospitalTest::Settle(CellController& cell) {
    Ref<PatientController> patient = center->PatientsFellowship()->CreatePatient(cell.Info());
    // The place has to be known before Initialize, and the patient has to belong to the cell
    // before the brain starts.
    patient->SetInstantiationInfo({Pose{cell.SpawnPoint()}});
    patient->Initialize().Forget();
    patient->Community().SettleDownPatientOnline(*patient);
    patient->Brain()->StartBrain();
    return *patient;
}

void HospitalTest::Open(const std::string& blueprint) {
    // Brings the room to the middle of the window, where the tap goes: (135, 240) in a window of
    // 270 by 480. The two frames let the camera get there first.
    CameraController::FocusOn(Room(blueprint).WorldObject()->World().position);
    RunFrames(2);
    Tap(vec2(Canvas::WindowSize()) * 0.5f);
    Wait(1);
}

void HospitalTest::KeepSightOf(const ModuleController& room, const std::string& name) {
    // Without pictures neither the camera moves nor time passes, so a test must not count on
    // either.
    if (!Picture::AreWanted()) return;
    CameraController::FocusOn(room.WorldObject()->World().position);
    Wait(1);
    Keep(name);
}

// Null when neither a plot nor a built room has its screen open.
Ref<ModuleController> HospitalTest::ShownRoom() {
    if (auto plot = Manager().GetActiveUiElement<ModuleAvailableScreen>()) return plot->Module();
    if (auto built = Manager().GetActiveUiElement<ModuleBuiltScreen>()) return built->Module();
    return nullptr;
}
