/*
 * Takes a center through its life: its status in a new game, download, load, preparation,
 * hand-over to the player and unloading. Some steps do their work in Enter and report
 * StateCompleted at once, others await a task, and the larger ones replace themselves with a list
 * of smaller steps. They share Game::CurrentCenter, which LoadCenterState sets once loading has
 * succeeded and UnloadCurrentCenterState clears at its end. The preparation steps use it without a
 * test, so they have to run between those two.
 */
#include "world/center_states.h"

#include <ranges>

#include "agents/outbreak.h"
#include "agents/staff_controller.h"
#include "app/assets/downloads.h"
#include "app/cycle/controller_of_game.h"
#include "app/cycle/controller_states.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_state.h"
#include "app/cycle/game_view_mode.h"
#include "app/cycle/stand_in_player.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "app/time/time_system.h"
#include "core/ecs/entity_streams.h"
#include "core/library/services_registry.h"
#include "core/state_machines/waiting_states.h"
#include "economy/cash_transport.h"
#include "economy/chain_of_offers.h"
#include "economy/money.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "events/event_helper.h"
#include "events/events_availability.h"
#include "modules/rails.h"
#include "modules/resource_modules.h"
#include "patients/patients_fellowship.h"
#include "progression/quest_days.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "services/content_catalog.h"
#include "ui/input_states.h"
#include "ui/loading_screen.h"
#include "ui/technical_message.h"
#include "ui/ui_states.h"
#include "world/camera_states.h"
#include "world/center_controller.h"
#include "world/center_offline.h"
#include "world/center_time.h"
#include "world/day_night.h"

void ResetCenterStatuses::Enter(SequenceSSM& machine) {
    // A type for which the game has no center is skipped. Center1 becomes NotActive; the others,
    // event centers included, become Locked.
    for (const EnumMember& member : MembersOf(CenterType{}))
        if (auto center = Game::GetCenter(CenterType(member.value)))
            center->SetStatus(center->CenterType() == CenterType::Center1 ? CenterStatus::NotActive
                                                                          : CenterStatus::Locked);
    machine.StateCompleted(*this);
}

void DownloadCenterAssetsState::PerformState() { Await(DownloadOrAsk()); }

Task<> DownloadCenterAssetsState::DownloadOrAsk() {
    // The same token serves the loop, the wait for the player and the pause, so a cancelled step
    // does not start another round.
    CancelToken dropped = cancel.Token();
    while (!dropped.IsCancelled()) {
        bool isHere = co_await Download();
        if (isHere) co_return;
        // Each round needs its own promise: one that an earlier answer has set would not make the
        // next round wait.
        Promise<> retry;
        TechMessageScreen::Ask(TechScreenMode::NoInternet, [retry]() mutable { retry.Set(); });
        co_await retry.Wait(dropped);
        // Leaves a pause between the answer and the next attempt, so that a download which fails
        // at once does not bring the question straight back.
        co_await Delay(1, dropped);
    }
}

Task<bool> DownloadCenterAssetsState::Download() {
    std::string label = CenterExtensions::ContentLabel(centerType);
    // Without a label there is nothing in the catalog to fetch, so the center counts as here.
    if (label.empty()) co_return true;
    try {
        int64_t missing = co_await ContentCatalog::Service().DownloadSize(label);
        if (missing == 0) co_return true;
    } catch (const std::exception& error) {
        // Failing to learn the size counts as a failed download: false makes DownloadOrAsk turn to
        // the player instead of ending the step with an error.
        Log::Warning("{}", error.what());
        co_return false;
    }
    auto download = DownloadOperationWrapper::FromLabel(label)->SetTimeout(7);
    // The task is kept and awaited only after the loading screen has been given the progress.
    // Awaited right here, the screen would get it when the download is already over.
    Task<DownloadResult> running = download->Run(cancel.Token());
    LoadingScreenInScene::Instance()->SetDownloadMode(download->Progress());
    DownloadResult result = co_await running;
    co_return result == DownloadResult::Succeeded;
}

void LoadCenterState::PerformState() { Await(Load()); }

Task<> LoadCenterState::Load() {
    // Cleared before anything can fail. If the center is missing or its Load throws, this stays
    // null, and UnloadCurrentCenterState then knows that there is nothing to take down.
    Game::CurrentCenter = nullptr;
    Weak<CenterController> center = Game::GetCenter(centerType);
    if (!center) throw Error("This game has no {}.", centerType);
    Dimension::SetCurrent(Game::GameState->Get(center->BoundedDimension()));
    co_await center->Load();
    // Set only after Load has finished, because others, such as TimeOfDayHandler, wait for this
    // pointer and use the center as soon as they find it.
    Game::CurrentCenter = center;
    Game::MoneyController = center->MoneyController();
    Game::GameInstanceController->SetCurrentCenterType(centerType);
    Game::GameInstanceController->OfferMaxRegularCenterType(centerType);
    if (Game::GameInstanceController->MaxRegularCenterType() > CenterType::Center1)  // he may have left before some
        TutorialHelper::MarkNewGameTutorialsAsCompleted(*Game::GameState->Get(DimensionName::General));
}

void LoadLastCenterState::Enter(SequenceSSM& machine) {
    CenterType last = Game::GameInstanceController->CurrentCenterType();
    // The type is read once and given to both steps, so what is loaded is what was downloaded.
    machine.ReplaceState({Make<DownloadCenterAssetsState>(last), Make<LoadCenterState>(last)});
}

// ---- preparation

void PrepareCurrentCenterState::Enter(SequenceSSM& machine) {
    // The lambdas capture nothing and look up Game::CurrentCenter when their turn comes. The order
    // matters: the center wakes first, staff and patients are set up before the time away is
    // calculated, and the clock starts only after that, so center time stands still throughout the
    // catching up.
    machine.ReplaceState({
        Make<TaskState>([] { return Game::CurrentCenter->Wake(); }),
        Make<WaitForFramesState>(1),
        Make<ActionState>([] {
            if (auto player = Utilities::ServicesRegistry::Get<IStandInPlayer>()) player->OnCenterLoad();
        }),
        // Before the time away is made up for: what was earned and cured meanwhile counts.
        Make<ActionState>([] { ControllerOfGame<PeriodicQuestsOfflineController>()->Load(); }),
        Make<ActionState>([] {
            CenterController& center = *Game::CurrentCenter;
            // Only the caps are calculated here. Consumption follows in a later step, when
            // construction has been restarted, the rails are active and the event state is
            // applied.
            center.Energy()->CalculateCap();
            center.Water()->CalculateCap();
            center.RestartConstruction(center.OfflineController()->AwayInterval());
        }),
        Make<ActivateRailsState>(),
        Make<ActionState>([] {
            ControllerOfGame<EventsAvailabilityController>()->EvaluateEventsAvailability();
            EventHelper::ApplyEventState();
        }),
        Make<ActionState>([] {
            Game::CurrentCenter->Energy()->CalculateConsumption();
            Game::CurrentCenter->Water()->CalculateConsumption();
        }),
        Make<WaitForFramesState>(2),
        Make<ActivateMechanicsState>(),
        Make<WaitForFramesState>(2),
        Make<TaskState>([] { return Game::CurrentCenter->StaffController()->InitStaff(); }),
        Make<TaskState>([] { return Game::CurrentCenter->PatientsFellowship()->InitPatients(); }),
        Make<ActionState>([] { Game::CurrentCenter->OfflineController()->CalculateOfflineProgress(); }),
        Make<ActionState>([] {
            // Brains start only now, so that staff and patients do not act on their own while the
            // offline progress is being calculated.
            Game::CurrentCenter->StaffController()->StartStaffBrains();
            Game::CurrentCenter->PatientsFellowship()->StartPatientsBrains();
            ControllerOfGame<CashTransportMechanic>()->RestartTransportation();
        }),
        Make<StartCenterTime>(),
        Make<InitMainControllersForEntityTypes>(InitMainControllersForEntityTypes::Lenient,
                                                std::vector{Scenario::ClassAlias}),
        Make<PrepareCameraState>(),
        Make<ActionState>([] { Game::TimeSystem->RunTime(); }),
        Make<EnableTutorialState>(),
        Make<SwitchChainOfOffersState>(),
    });
}

void ActivateMechanicsState::Enter(SequenceSSM& machine) {
    Game::CurrentCenter->Activate();
    machine.StateCompleted(*this);
}

void StartCenterTime::Enter(SequenceSSM& machine) {
    CenterTimeController& clock = *Game::CurrentCenter->CenterTimeController();
    // Both calls are needed: Activate subscribes the clock to the frames, but it is created paused
    // and would ignore them without RunTime. The day and night controller follows, as it reads the
    // time as soon as it is activated.
    clock.Activate();
    clock.RunTime();
    Game::CurrentCenter->WorldObject()->Get<DayNightMaterialsController>()->Activate(clock);
    machine.StateCompleted(*this);
}

void ProceedSwitchingToCenter::Enter(SequenceSSM& machine) {
    // A first visit gets the full game view and the session state InGame. On a return only the
    // resources show, with WelcomeBack on top and a session state to match. Either way the view is
    // requested before the loading screen is hidden, and input and saving are allowed after that.
    SequenceSSM::States steps = {Make<ShowUiElements>(
        UiElementType::GameView, isFirstLoad ? GameViewMode::Default : GameViewMode::ResourcesOnly)};
    if (!isFirstLoad) steps.push_back(Make<ShowUiElements>(UiElementType::WelcomeBack));
    steps.insert(steps.end(), {Make<HideLoadingScreen>(), Make<EnableInputState>(), Make<AllowSave>(),
                               Make<SetSessionState>(isFirstLoad ? SessionState::InGame : SessionState::WelcomeBack),
                               Make<ActivateOutbreakMechanic>()});
    machine.ReplaceState(std::move(steps));
}

// ---- unloading

void UnloadCurrentCenterState::Enter(SequenceSSM& machine) {
    // Time stops before anything is taken down. The time system is tested because this step can
    // also run when there is none.
    if (Game::TimeSystem) Game::TimeSystem->PauseTime();
    Weak<CenterController> center = Game::CurrentCenter;
    if (!center) return machine.StateCompleted(*this);  // a load that failed has none
    Ref<Dimension> dimension = Game::GameState->Get(center->BoundedDimension());
    // Goes from the outside in: listeners hear of the unloading while the center is still whole,
    // then controllers are disabled, rooms let go, people and mechanics are deactivated, and only
    // then is the center put to sleep and unloaded. The steps hold the center found above instead
    // of looking it up again.
    machine.ReplaceState({
        Make<ActionState>([] {
            if (auto player = Utilities::ServicesRegistry::Get<IStandInPlayer>()) player->OnCenterUnload();
            if (Tutorial::Instance) Tutorial::Instance->Reset();
            ControllerOfGame<PeriodicQuestsOfflineController>()->Unload();
            Game::OnCenterUnload.Publish();
        }),
        Make<DisableMainControllersForEntityTypes>(dimension, false, std::vector{Scenario::ClassAlias}),
        Make<PreUnloadCenterState>(dimension),
        Make<ActionState>([center] {
            center->StaffController()->DeactivateStaff();
            center->PatientsFellowship()->Deactivate();
            center->Deactivate();
        }),
        Make<ActionState>([center] {
            center->PutToSleep();
            center->Unload();
            // Cleared after Unload, so code that runs during the unloading can still reach the
            // center and its money.
            Game::CurrentCenter = nullptr;
            Game::MoneyController = nullptr;
        }),
        Make<WaitForFramesState>(2),
    });
}

void PreUnloadCenterState::Enter(SequenceSSM& machine) {
    // Runs from the last main controller to the first, against the order in which the bindings
    // list them. Those that are not a ModuleController are passed over.
    for (const Ref<MainController>& controller : dimension->Bindings()->GetAllMainControllers() | std::views::reverse)
        if (auto room = As<ModuleController>(controller)) room->OnPreCenterUnload();
    machine.StateCompleted(*this);
}
