/*
 * Takes the program from its first picture to the running game. App::Start connects Shell to the
 * states and message brokers and shows the first scene; App::Initialize then runs one sequence of
 * states, through which the project scene, consent, server time, audio, services and saves come in
 * that order. The steps fill the static members of App, which later steps use and App::Stop lets
 * go of. If the sequence completes, the game cycle continues; if not, the player is offered
 * another attempt, or the program ends with a message.
 */
#include "start/start_up.h"

#include <set>

#include <fmt/ranges.h>

#include "app/app.h"
#include "app/assets/downloads.h"
#include "app/cycle/cycle_events.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_state.h"
#include "app/game.h"
#include "app/saves/all_saves_controller.h"
#include "app/saves/application_state.h"
#include "app/saves/versions.h"
#include "app/time/server_time.h"
#include "core/library/services_registry.h"
#include "core/localization/localization.h"
#include "core/shell.h"
#include "core/state_machines/waiting_states.h"
#include "engine/base/log.h"
#include "engine/draw/text/font.h"
#include "engine/draw/text/letters.h"
#include "engine/engine.h"
#include "engine/system/desktop.h"
#include "services/content_catalog.h"
#include "start/platform_steps.h"
#include "ui/audio.h"
#include "ui/set_loading_state.h"
#include "ui/technical_message.h"
#include "ui/ui_manager.h"

namespace {

// Tells in one line of the log what the time went into.
class StartTimes : public Object {
public:
    // Stands after the steps it measures: with laps at 1.2 s and 1.5 s, the second adds 300 ms
    // under its name. The first counts from the start of the program. Each state holds a reference
    // to this object, which keeps it alive until the sequence is done.
    Ref<IStackState> Lap(const char* name) {
        return Make<ActionState>([this, self = Ref(this), name] {
            double now = ProgramAge();
            laps += fmt::format("{}{} {:.0f} ms", laps.empty() ? "" : ", ", name, (now - last) * 1000);
            last = now;
        });
    }
    // The total is the time of the last lap, not of this call.
    void Log() { Log::Info("Started in {:.2f} s: {}", last, laps); }

private:
    double last = 0;
    std::string laps;
};

}  // namespace

void AppInitializer::OnStart() { App::Initialize(); }

Task<> ProjectSceneLoader::Load() {
    std::vector<Task<>> loading;
    // All are started before any is waited for.
    for (const Address<Template>& asset : assets) loading.push_back(LoadAsset(asset.name));
    co_await All(std::move(loading));
}

Task<> ProjectSceneLoader::LoadAsset(std::string name) {
    if (loaded.contains(name)) co_return;
    co_await Content::LoadScene(name);
    // Noted only after loading has succeeded, so another attempt skips what is there and loads the
    // rest.
    loaded.insert(name);
}

// None for a game that is not running.
static Ref<Dimension> GetDimension(DimensionName name) {
    bool ofApplication = name == DimensionName::Application || name == DimensionName::AppTemp;
    if (!ofApplication) return Game::GameState ? Game::GameState->Get(name) : nullptr;
    if (!App::ApplicationState) return nullptr;
    return name == DimensionName::AppTemp ? App::ApplicationState->temp : App::ApplicationState->application;
}

void App::Start() {
    Shell::GetDimension = GetDimension;
    Shell::GetDimensionBroker = [](DimensionName name) -> ::MessageBroker& {
        // Rests on the order of the enum: names up to AppTemp use the application's broker, later
        // ones the game's. A new dimension has to be placed accordingly.
        return name <= DimensionName::AppTemp ? MessageBroker : Game::MessageBroker;
    };
    Shell::Version = Version;
    // Static, so the subscriptions outlive this function; cleared first, so a second start doesn't
    // subscribe everything twice.
    static Subscriptions untilEnd;
    untilEnd.Clear();
    untilEnd += Loop::OnEnd().Subscribe(Stop);
    untilEnd += Loop::OnCloseRequest().Subscribe([] {
        // Until the saves step has made the controller there is no game to quit, and the loop ends
        // directly.
        if (GameCycleController) GameCycleController->QuitGame();
        else Loop::Quit();
    });
    untilEnd += AfterFrames(2, [] { Log::Info("First picture after {:.2f} s", ProgramAge()); });

    Localization::LocalizeLabels();
    Instantiate(Content::Get<Template>("FirstScene")->Root());
    LoadingScreenInScene::Instance()->Show({});
}

void App::Stop() {
    // The game goes first, while the application's controllers still exist. Clearing isInited at
    // the end lets Initialize do its work again.
    Game::Disable();
    GameCycleController = nullptr;
    AllSavesController = nullptr;
    ApplicationState = nullptr;
    LocalizationController::Instance = nullptr;
    VersionsController = nullptr;
    Config = nullptr;
    Utilities::ServicesRegistry::Unregister<Utilities::ITimeService>();
    isInited = false;
}

static bool hasFailed = false;
bool StartHasFailed() { return hasFailed; }

// While the loading picture shows, so that no frame of the game waits for a letter to be drawn.
static void PrepareLettersOfLanguage() {
    // The views point into the language's own texts, so nothing is copied until the join. The
    // digits go in as one entry, whether or not a text has them.
    std::set<std::string_view> letters{"0123456789"};
    for (const auto& [key, text] : Localization::Current().CurrentLanguage()->entries)
        for (size_t at = 0, next; at < text.size(); at = next) {
            // Bytes of the form 10xxxxxx continue a letter: for C3 A9 the second byte gives 0x80
            // under the mask, so both are taken as one.
            auto isInside = [&] { return next < text.size() && (text[next] & 0xC0) == 0x80; };  // a letter in UTF-8
            for (next = at + 1; isInside();) next++;
            letters.insert(std::string_view(text).substr(at, next - at));
        }
    for (std::string_view font : {"TextFont", "TitleFont"})
        PrepareLetters(Content::Get<Font>(font)->file, fmt::format("{}", fmt::join(letters, "")));
}

static void TellOfFailure() {
    // The screen needs the UiManager and its texts the localization. If either is absent, a plain
    // message box has to do, and there is no second attempt.
    if (UiManager::Instance() && LocalizationController::Instance)
        return TechMessageScreen::Ask(TechScreenMode::Failure, App::Initialize);
    ShowMessageBox("Wardkeeper could not start. Nothing of your hospital is lost. What went wrong is in the log.");
    hasFailed = true;
    Loop::Quit();
}

void App::Initialize() {
    // Set only in the last step, so after a failure the whole sequence can run again.
    if (isInited) return;
    auto times = Make<StartTimes>();
    SequenceSSM::CreateAndRun(
        {
            times->Lap("window and first scene"),
            Make<TaskState>([] { return ProjectSceneLoader::Instance()->Load(); }),
            Make<ActionState>([] { VersionsController = Make<::VersionsController>(); }),
            Make<ClearCacheAfterUpdateState>(),
            times->Lap("project scene"),
            Make<SetLoadingState>(0.2f),
            PlatformSteps::UMPConsentAndInitAppLovin(),
            times->Lap("consent"),
            Make<ActionState>([] {
                ContentCatalog::Service().Start();
                UiManager::Instance()->Initialize();
                ServerTimeController = ::ServerTimeController::Instance();
                // Unseen, nobody waits for a picture, so the work is spared.
                if (Engine::IsSeen()) PrepareLettersOfLanguage();
            }),
            Make<SetLoadingState>(0.25f),
            Make<UpdateServerTimeIfRequired>(),
            Make<EnsureServerTimeReceived>(),
            Make<ActionState>([] {
                // Registered once the server time has been dealt with, and before the platform
                // steps, whose toy till reads this service.
                Utilities::ServicesRegistry::Register<Utilities::ITimeService>(
                    Ref<Utilities::ITimeService>(ServerTimeController.Get()));
            }),
            times->Lap("server time"),
            Make<SetLoadingState>(0.35f),
            Make<WaitForFramesState>(1),
            Make<ActionState>([] { Audio::Instance()->Initialize(); }),
            times->Lap("audio"),
            Make<CompositeState>(PlatformSteps::All()),
            times->Lap("services"),
            Make<WaitForFramesState>(1),
            Make<SetLoadingState>(0.38f),
            Make<LoadOrCreateAppState>(),
            Make<ActionState>([] {
                // Of the two, GameCycleController is set last, so if it is there,
                // AllSavesController is too. Another attempt keeps both.
                if (GameCycleController) return;  // from an attempt that failed later on
                AllSavesController = Make<::AllSavesController>();
                GameCycleController = Make<::GameCycleController>();
            }),
            Make<SaveApplicationState>(),
            Make<ActionState>(SendTimePlayedEvent),
            times->Lap("saves"),
            Make<SetLoadingState>(0.42f),
            Make<ActionState>([] {
                // Set before the event goes out, so its listeners already find the app
                // initialized.
                isInited = true;
                OnAppInited.Publish();
                Audio::Instance()->OnAppInited();
            }),
        },
        {times.Get(), [times](SequenceSSM& start) {
             // This is also called when the sequence stopped early. Only a completed one is sure
             // to have made the GameCycleController used below.
             if (!start.IsCompleted()) return TellOfFailure();
             times->Log();
             GameCycleController->Continue();
         }});
}
