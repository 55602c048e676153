/*
 * Starts the program as a player would, but off screen and with a data folder of its own, and
 * plays frames until the session is active. The constructor returns only in the game; the
 * destructor stops the loop, closes the window and removes the folder.
 */
#include "running_game.h"

#include <fmt/format.h>
#include <unistd.h>

#include <cstdlib>

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/saves/save_files.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/flow/loop.h"
#include "engine/system/files.h"
#include "engine/system/window.h"
#include "start/all_types.h"
#include "ui/ui_manager.h"

// Whoever answers the greeting behind the loading screen is never let in.
static bool IsGreeted() {
    return Game::GameInstanceController && Game::GameInstanceController->SessionState().Value() != SessionState::None;
}

// The order of the checks matters: the instance controller is used only once the cycle says that a
// session is active.
static bool IsInGame() {
    return App::GameCycleController && App::GameCycleController->State() == GameCycleState::SessionActive &&
           Game::GameInstanceController->IsInGame();
}

// Of this process alone: several may run at once, and none shall go on where another one is.
static std::filesystem::path Folder() {
    return std::filesystem::temp_directory_path() / fmt::format("wardkeeper_benchmark_{}", getpid());
}

RunningGame::RunningGame(std::vector<std::filesystem::path> content, bool isSeen, const std::filesystem::path& save) {
    // The 0 keeps a driver that the caller has chosen. XDG_DATA_HOME below is overwritten in any
    // case, and before the save is copied, so that a player's own saves stay untouched.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    std::filesystem::remove_all(Folder());
    setenv("XDG_DATA_HOME", Folder().c_str(), 1);
    if (!save.empty()) WriteFile(SaveFiles::PathOf("autosave"), ReadFile(save));
    Window::Open("Benchmark", {720, 1280});
    Loop::Start();
    static bool registered = (RegisterAllTypes(), true);
    (void)registered;
    Content::SetFolders(std::move(content));
    Engine::Start(isSeen);
    if (!isSeen) Engine::LeaveAlone();
    App::Start();
    auto frame = [] {
        Loop::Frame(0.03);
        if (IsGreeted()) UiManager::Instance()->AnswerWhatCameByItself();  // greetings and gifts
    };
    // Gives up after 10000 frames of 0.03 s, which are 300 s of the game.
    for (int i = 0; !IsInGame(); i++) {
        if (i == 10000) throw Error("The game has not begun: its log says why.");
        frame();
    }
    // Another 9 s for what comes up at the start.
    for (int i = 0; i < 300; i++) frame();
}

RunningGame::~RunningGame() {
    Loop::Stop();
    Window::Close();
    std::filesystem::remove_all(Folder());
}
