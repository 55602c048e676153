/*
 * Drives the game from start to end as lists of steps, which Run hands to one sequence at a time.
 * A load or a new game is Close, Open and Enter in that order; they differ in what fills the game
 * state and in what is shown first. A move between hospitals keeps the game and exchanges just the
 * hospital. When a sequence is over its callback makes a backup, reports a failure or starts the
 * next one. The callbacks of loads, new games and moves check isQuitting, so that they start
 * nothing new while the program closes.
 */
#include "app/cycle/game_cycle.h"

#include "agents/outbreak.h"
#include "app/app.h"
#include "app/cycle/cloud_choice.h"
#include "app/cycle/controller_of_game.h"
#include "app/cycle/controller_states.h"
#include "app/cycle/cycle_events.h"
#include "app/cycle/game_config.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_state.h"
#include "app/cycle/game_view_mode.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "app/saves/all_saves_controller.h"
#include "app/saves/config_values.h"
#include "app/saves/patches.h"
#include "app/time/server_time.h"
#include "collection/skins.h"
#include "core/ecs/set_current_dimension.h"
#include "core/state_machines/waiting_states.h"
#include "engine/base/log.h"
#include "engine/flow/loop.h"
#include "engine/system/desktop.h"
#include "engine/system/second_start.h"
#include "engine/system/window.h"
#include "events/event_helper.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "services/ad_screen.h"
#include "services/cloud_saves.h"
#include "services/dev_to_dev.h"
#include "services/game_event.h"
#include "ui/audio.h"
#include "ui/effects_manager.h"
#include "ui/input_controller.h"
#include "ui/input_states.h"
#include "ui/loading_screen.h"
#include "ui/set_loading_state.h"
#include "ui/ui_manager.h"
#include "ui/ui_states.h"
#include "world/center_controller.h"
#include "world/center_states.h"

namespace {

constexpr double overlayWindow = 5, reloadAfter = 120, reloadAfterOverlay = 300;  // seconds

// Every game has these: `GameConfig` names their blueprints.
const std::vector<TypeAlias> gameWideTypes = {TypeAlias::GameInstance, TypeAlias::CenterController};
const std::vector<TypeAlias> centerTypes = {TypeAlias::CenterController};  // an event brings its own

Ref<IStackState> Call(std::function<void()> action) { return Make<ActionState>(std::move(action)); }
Ref<IStackState> Steps(SequenceSSM::States steps) { return Make<CompositeState>(std::move(steps)); }
Ref<IStackState> Progress(float progress, bool reset = false) { return Make<SetLoadingState>(progress, reset); }

// Takes the running game apart, if there is one.
class CloseSessionState : public InstantState {
    void Enter(SequenceSSM& machine) override {
        if (!Game::GameState) return machine.StateCompleted(*this);
        // These steps take the place of this state in the running sequence, so what follows in the
        // outer list waits for them. The hospital and the controllers go before Game::Disable,
        // since they are part of the game that it ends.
        machine.ReplaceState({
            Make<HideUiState>(UiElementType::All),
            Progress(0.2f, true),
            Make<TurnOffEffects>(),
            Make<UnloadCurrentCenterState>(),
            Make<DisableAllControllersInDimension>(DimensionName::GameTemp),
            Make<DisableAllControllersInDimension>(DimensionName::General),
            Call(Game::Disable),
            Make<WaitState>(0.6f),
        });
    }
};

class LoadingGameStateState : public InstantState {
public:
    explicit LoadingGameStateState(Ref<SaveMeta> save) : save(std::move(save)) {}
    void Enter(SequenceSSM& machine) override {
        // The save is read when the step is entered, not when the list is built, so the old game
        // is already closed by then. On an error Game::GameState isn't set here, and the error
        // reaches OnLoaded through the failed sequence.
        SaveMeta::Data read = save->ReadSaveData();
        if (read.error) return machine.StateFailed(*this, read.error);
        Game::GameState = read.gameState;
        machine.StateCompleted(*this);
    }

private:
    Ref<SaveMeta> save;
};

// All events, and the hospitals of those that the player has been to.
Ref<IStackState> WakeEvents() {
    using enum InitMainControllersForEntityTypes::Strictness;
    SequenceSSM::States steps{Make<InitMainControllersForEntityTypes>(Lenient, EventHelper::ControllerTypes())};
    for (DimensionName hospital : EventHelper::Dimensions()) {
        steps.push_back(Make<SetCurrentDimension>(hospital));
        steps.push_back(Make<InitMainControllersForEntityTypes>(Lenient, centerTypes));
    }
    // The loop leaves the last hospital current. Open goes on to create the tutorial, which
    // belongs to the general dimension.
    steps.push_back(Make<SetCurrentDimension>(DimensionName::General));
    return Steps(std::move(steps));
}

// A new game is an empty one that lacks everything.
void CompleteGameState() {
    // Runs for loaded games too, and must follow the step that sets Game::GameState, which is used
    // here without a check.
    Game::GameState->Get(DimensionName::General)->FollowBlueprints();
    for (DimensionName name : EventHelper::Dimensions()) Game::GameState->Get(name)->FollowBlueprints();
    for (const EntityCreationInfo& info : Content::Only<GameConfig>()->entityCreationInfos)
        Shell::GetDimension(info.dimensionName)->ClaimEntity(info.config.ID());
    Content::Only<PatchesConfig>();  // only older saves need it, but designers hear of its mistakes now
}

// From here on there is a game, though an empty one.
void OpenGame() {
    App::Config = Content::Only<RemoteValuesPreset>();
    Game::Initialize();
    Audio::Instance()->OnGameInited(
        Game::MessageBroker.Receive<IncomeMessage>().Map([](const IncomeMessage& message) { return message.amount; }));
}

void LogSessionStart() { QelAnalytics::Log(GenericEvent<AnalyticsMask::Default>("session_start_custom")); }

}  // namespace

GameCycleController::GameCycleController() : cloud(Make<CloudChoice>()) {
    gameSaver.EnablePeriodicalSaves();
    subscriptions += onNewGameStarted.Subscribe([this] { failures.Forget(); });
    subscriptions += onSessionStart.Subscribe(
        [this] { subscriptions += AfterFrames(1, [] { Log::Info("In the game after {:.2f} s", ProgramAge()); }); });
    subscriptions += Loop::OnFocus().Subscribe([this](bool focused) { OnFocus(focused); });
    AskCloudAgain().Forget();
}

bool GameCycleController::Run(SequenceSSM::States steps, SequenceSSM::Callback whenOver, std::source_location place) {
    // Nothing is queued: a refused request loses its steps and its callback, so a caller that
    // depends on them has to look at the result, as QuitGame does.
    if (IsRunning()) return false;
    sequence = SequenceSSM::Create(std::move(steps), std::move(whenOver), nullptr, place);
    // The temporary Ref holds this sequence while it starts: its callback may call Run again and
    // overwrite the member, which could otherwise destroy the object in the middle of Start.
    Ref(sequence)->Start();  // its end may begin the next
    return true;
}

bool GameCycleController::IsInGame() const {
    // Stricter than SessionActive: after a load the session state is WelcomeBack, and during a
    // move it is Relocation, so neither counts as being in the game.
    return state == GameCycleState::SessionActive && Game::GameInstanceController &&
           Game::GameInstanceController->IsInGame();
}

Ref<IStackState> GameCycleController::Become(GameCycleState to) {
    return Call([this, to] {
        // Publishes on a change only. The state starts as SessionClosed, so the Close of the very
        // first load announces nothing, while one out of a running game tells the listeners once.
        if (std::exchange(state, to) == to) return;
        (to == GameCycleState::SessionActive ? onSessionStart : onSessionClosed).Publish();
    });
}

// ---- the way from one game into the next

// There is no game any more, and the time is known.
Ref<IStackState> GameCycleController::Close() {
    // Saving and input stop before anything is taken apart, so that no half-dismantled game is
    // written. SessionClosed is announced before CloseSessionState, because its listeners may
    // still use the game. The time is settled last, and the next game needs it as soon as its
    // controllers wake.
    return Steps({
        Progress(0.53f),
        Make<ForbidSave>(),
        Make<DisableInputState>(),
        Become(GameCycleState::SessionClosed),
        Make<CloseSessionState>(),
        Make<WaitForFramesState>(1),
        Progress(0.55f),
        Make<UpdateServerTimeIfRequired>(),
        Make<EnsureServerTimeReceived>(),
        Make<WaitForFramesState>(1),
    });
}

// `fill` brings what is saved of a game. Then all is awake that belongs to no hospital. `begin` is what only a new game
// goes through, before its first lesson is made.
Ref<IStackState> GameCycleController::Open(Ref<IStackState> fill, bool tutorialMode, SequenceSSM::States begin) {
    // The order matters: Game is initialized before a state is put into it, gaps are filled before
    // the controllers wake, and the time system is the first of these. TutorialMode is set before
    // the tutorial is made; a load leaves it false by the default argument. For a load `begin` is
    // empty, so center statuses are reset for new games alone.
    return Steps({
        Call(OpenGame),
        std::move(fill),
        Call(CompleteGameState),
        Make<WaitForFramesState>(1),
        Progress(0.6f),
        Make<SetCurrentDimension>(DimensionName::GameTemp),
        Make<InitOrCreate>(TypeAlias::TimeSystem),
        Make<SetCurrentDimension>(DimensionName::General),
        Make<InitMainControllersForEntityTypes>(InitMainControllersForEntityTypes::Strict, gameWideTypes),
        WakeEvents(),
        Call([tutorialMode] { Tutorial::TutorialMode = tutorialMode; }),
        Make<InitOrCreate>(TypeAlias::Tutorial),
        Steps(std::move(begin)),
        Make<LoadGlobalTutorialState>(),
        Call([] { ControllerOfGame<SkinsMechanicController>()->Activate(); }),
        Call(EventHelper::ResolveEventStatus),
    });
}

// The hospital where the player is wakes, and he sees it. Who is new here sees as much of the interface as `firstView`
// says.
Ref<IStackState> GameCycleController::Enter(std::optional<int> firstView) {
    // An empty `firstView` means a loaded game: resources only, the welcome-back window and the
    // session state WelcomeBack. A new game passes a view and is InGame at once, without a
    // greeting.
    SequenceSSM::States view{
        Make<ShowUiElements>(UiElementType::GameView, firstView.value_or(GameViewMode::ResourcesOnly))};
    if (!firstView) view.push_back(Make<ShowUiElements>(UiElementType::WelcomeBack));
    // Saving and input, which Close took away, are given back near the end, when the hospital is
    // prepared, the loading screen is gone and the session counts as active. Moving them up would
    // let a half-loaded game be saved or touched.
    return Steps({
        Progress(0.75f),
        Make<LoadLastCenterState>(),
        Make<WaitForFramesState>(1),
        Progress(0.9f),
        Make<PrepareCurrentCenterState>(),
        Progress(0.95f),
        Make<CompositeState>(std::move(view)),
        Make<WaitForFramesState>(5),
        Make<HideLoadingScreen>(),
        Become(GameCycleState::SessionActive),
        Make<AllowSave>(),
        Make<EnableInputState>(),
        Make<SetSessionState>(firstView ? SessionState::InGame : SessionState::WelcomeBack),
        Make<ActivateOutbreakMechanic>(),
        Call(LogSessionStart),
    });
}

// ---- games

void GameCycleController::Continue(bool resetLoading) {
    // The choice is made in the callback, after the wait for the cloud, when this sequence is over
    // and the chosen game can start its own. Unreadable saves lead to an offer and not straight to
    // a new game, because NewGame sets them aside.
    Run({Progress(0.48f, resetLoading), cloud->Await()},
        {this, [this](SequenceSSM&) {
             if (Ref<SaveMeta> save = App::AllSavesController->PreferredAutoSave()) CloudChoice::Continue(save);
             else if (App::AllSavesController->HasUnreadable()) failures.OfferNewGame();
             else NewGame();
         }});
}

void GameCycleController::HotLoadGame(Ref<SaveMeta> save) {
    if (!save) return;
    Run(
        {
            Close(),
            Open(Make<LoadingGameStateState>(save)),
            Enter({}),
        },
        {this, [this, save](SequenceSSM& load) { OnLoaded(load, save); }});
}

void GameCycleController::NewGame(bool tutorialMode) {
    // Setting the unreadable saves aside is a step of the sequence and isn't done before Run, so a
    // refused request leaves them where they are.
    Run(
        {
            Call([] { App::AllSavesController->SetUnreadableAside(); }),
            Close(),
            Call(DevToDevManager::ResetUserProperties),
            Open(Call([] { Game::GameState = Make<GameState>(); }), tutorialMode,
                 {Make<ResetCenterStatuses>(), Make<ResolveNewGameTutorials>(tutorialMode)}),
            Enter(tutorialMode ? GameViewMode::Hidden : GameViewMode::Default),
        },
        {this, [this](SequenceSSM& newGame) { OnNewGame(newGame); }});
}

void GameCycleController::OnLoaded(const SequenceSSM& load, const Ref<SaveMeta>& save) {
    if (isQuitting) return;
    if (!load.IsCompleted()) return failures.OnLoadFailed(load.Error(), save);
    failures.Forget();
    try {
        // The backup is made after the save has proved to load, so a broken one doesn't get this
        // far. Cloud saves and backups themselves are left out. A failed copy is just logged,
        // because the game is already open.
        if (!save->IsCloud() && !save->IsBackup()) App::AllSavesController->SaveToBackup(*save);
    } catch (const std::exception& error) {
        Log::Warning("There is no new backup of the save: {}", error.what());
    }
    failures.TellOfNewerCloud();
}

void GameCycleController::OnNewGame(const SequenceSSM& newGame) {
    // Publishing comes first, since the subscription in the constructor makes `failures` forget;
    // the other way round it would wipe out what OnNewGameFailed has just been told. It is
    // published even if the new game failed.
    onNewGameStarted.Publish();
    if (isQuitting) return;
    if (!newGame.IsCompleted()) failures.OnNewGameFailed(newGame.Error());
}

bool GameCycleController::CanSwitchToCenter(bool force) const {
    // Force lifts just the outbreak rule: even a forced move is refused while the player is
    // greeted or another sequence runs.
    return IsInGame() && !IsRunning() && (force || !OutbreakController::IsOutbreakHere());
}

void GameCycleController::SwitchToCenter(CenterType to, bool force) {
    Weak<CenterController> target = Game::GetCenter(to);
    // A center that doesn't exist, the one the player is in and a forbidden move are dropped
    // silently, before an event is sent or a save is made.
    if (!target || target == Game::CurrentCenter || !CanSwitchToCenter(force)) return;
    // Read now and carried along, because the last steps still need to know whether this is a
    // first visit, and by then the center has been loaded.
    bool isFirstLoad = !target->EverLoaded();
    if (isFirstLoad && CenterExtensions::IsRegular(to)) TellCenterUnlocked(*target);
    QelAnalytics::Log(RelocationEvent(*target));
    gameSaver.TryCreateAutoSave(true);  // whatever happens on the way, nothing is lost
    // Game::GameState stays and Become isn't called, so a move fires neither onSessionClosed nor
    // onSessionStart. Who needs to hear of it listens for RelocationMessage.
    Run(
        {
            Make<ForbidSave>(),
            Make<DisableInputState>(),
            Make<SetSessionState>(SessionState::Relocation),
            Make<HideUiState>(UiElementType::All),
            Progress(0.2f, true),
            Make<TurnOffEffects>(),
            Make<UnloadCurrentCenterState>(),
            Call(EventHelper::ResolveEventStatus),
            Progress(0.75f),
            Make<DownloadCenterAssetsState>(to),
            Progress(0.9f),
            Make<LoadCenterState>(to),
            Make<PrepareCurrentCenterState>(),
            Progress(0.95f),
            Make<ProceedSwitchingToCenter>(isFirstLoad),
            Call([this, to, isFirstLoad] {
                Game::MessageBroker.Publish(RelocationMessage{to, isFirstLoad});
                App::MessageBroker.Publish(RelocationMessage{to, isFirstLoad});
                gameSaver.TryCreateAutoSave(true);  // who leaves while he is greeted comes back here
            }),
        },
        {this, [this](SequenceSSM& move) {
             if (move.IsCompleted() || isQuitting) return;
             // The old hospital may already be unloaded when a move fails, so there is no way back
             // into it. Continue starts over from the preferred save instead, which is why one is
             // made before the move.
             ReportFailure({ProjectErrors::Relocation, move.Error() ? move.Error()->message : ""});
             Continue(true);
         }});
}

void GameCycleController::QuitGame() {
    if (std::exchange(isQuitting, true)) return Loop::Quit();  // nothing is left to save: why wait
    AdScreen::LeaveAny();                                      // seen to its end, it pays
    // Also while the player is greeted: his hospital earns meanwhile, and what he is owed is saved with it.
    if (!IsInGame() && !gameSaver.ShouldSave()) {
        SecondStart::Ignore();
        return Loop::Quit();
    }
    // The closing steps need Run to be free, so what is under way is cancelled. As isQuitting is
    // already set, the callback of a load or a move doesn't answer with another one.
    if (IsRunning()) sequence->Cancel();
    // The warning counts as given if an earlier save failed and the dialog is on the screen. A
    // first failed save therefore opens the dialog and the game goes on; quitting again from there
    // tries once more to save, and ends the program even if that fails.
    bool isWarned = gameSaver.HasFailed() && UiManager::Instance()->IsShowing(UiElementType::QuitGame);
    bool isUnsaved = gameSaver.TryCreateAutoSave(true, true) == SaveResult::Failed;
    Window::SetUnsaved(isUnsaved);
    if (isUnsaved && !isWarned) {
        // Without this the player's second request would take the short way at the top and quit
        // without another attempt to save.
        isQuitting = false;
        return UiCommand::FromType(UiElementType::QuitGame)->Force()->IgnorePreparing()->EnqueueCommand();
    }
    gameSaver.DisablePeriodicalSaves();
    SecondStart::Ignore();
    SequenceSSM::States closing = {Make<ForbidSave>(), Make<DisableInputState>(), Become(GameCycleState::SessionClosed),
                                   Make<CloseSessionState>()};
    if (!Run(std::move(closing), [](SequenceSSM&) { Loop::Quit(); })) Loop::Quit();
}

// ---- the cloud, where it was too slow before

Task<> GameCycleController::AskCloudAgain() {
    co_await When([this] { return CloudSavesManager::IsReady().Value() && IsInGame() && !IsRunning(); });
    // If the cloud was there in time, Continue has already waited for it and chosen with it in
    // view.
    if (cloud->CameInTime()) co_return;
    Run(
        {
            Make<ForbidSave>(),
            Make<DisableInputState>(),
            cloud->Await(),
        },
        {this, [this](SequenceSSM&) {
             // Undoes ForbidSave and DisableInputState however the sequence ended. No step does
             // it, so without these two lines the player would be left in a game that takes no
             // input.
             gameSaver.AllowSave();
             InputController::Instance()->SetClosed(false);
             if (isQuitting) return;
             failures.TellOfNewerCloud();
             CloudChoice::CompareWithRunningGame();
         }});
}

// ---- the focus

void GameCycleController::DontLoadOnFocus() { overlayClaimTime = Loop::RealTime(); }

void GameCycleController::OnFocus(bool focused) {
    if (!focused) {
        // The claim is used up here: one made at 100 s explains a loss at 103 s, being within 5 s.
        // The next loss without a new claim finds -1e9 and counts as an ordinary one.
        lostFocusToOverlay = Loop::RealTime() - std::exchange(overlayClaimTime, -1e9) <= overlayWindow;
        // With nothing to save and nothing running the loss isn't noted: lostFocusInGame stays
        // empty, and the return leads to no load.
        if (!gameSaver.ShouldSave() && !IsRunning()) return;
        lostFocusInGame = Loop::RealTime();
        AdScreen::LeaveSeen();  // it pays now: the load on his return would take it along
        gameSaver.TryCreateAutoSave(true);
        return;
    }
    bool toOverlay = std::exchange(lostFocusToOverlay, false);
    std::optional<double> lost = std::exchange(lostFocusInGame, {});
    // Being away for 200 s leads to a load after an ordinary loss, as it exceeds 120, but not
    // after an ad or a purchase, where the limit is 300.
    if (lost && Loop::RealTime() - *lost > (toOverlay ? reloadAfterOverlay : reloadAfter)) LoadOnceOver(*lost).Forget();
}

DateTime GameCycleController::PlayerWasHere() {
    const Ref<GameCycleController>& cycle = App::GameCycleController;
    if (!cycle || !cycle->awaySince) return App::Time();
    // Real seconds are turned into a date by going back from now: with awaySince at 1000 and the
    // real time at 1180, the result is App::Time() less 180 s.
    return App::Time() - Seconds(Loop::RealTime() - *cycle->awaySince);
}

// A hospital that was open before the player left is saved as of then. One that opens later counts the time by itself,
// and a load that has failed waits for him.
Task<> GameCycleController::LoadOnceOver(double leftAt) {
    Weak<CenterController> hospital = Game::CurrentCenter;
    // If awaySince is set, an earlier return is still waiting below, and one load is enough.
    if (awaySince || !hospital) co_return;
    auto isStillThere = [&] {
        // Asked again after the wait: meanwhile the sequence may have failed, taken the player to
        // another hospital or been cut short by quitting.
        return state == GameCycleState::SessionActive && !isQuitting && hospital == Game::CurrentCenter;
    };
    if (IsRunning()) {
        // From here PlayerWasHere gives the moment of leaving. It has to stay set until the save
        // below is made; cleared earlier, the hospital would be saved as of now and the load would
        // find no absence to make up for.
        awaySince = leftAt;
        co_await When([this] { return !IsRunning(); });
        if (isStillThere()) gameSaver.TryCreateAutoSave(false);
        awaySince.reset();
    }
    if (isStillThere()) CloudChoice::Continue(App::AllSavesController->PreferredAutoSave());
}
