/*
 * Starts the game, runs it and turns failures into an exit code. Run claims the data folder before
 * it prepares it or logs there, opens the window while the content names are listed on another
 * thread, registers the types, and then starts the engine and the launch. main reads the options,
 * reports what is thrown, and closes the loop and the window either way.
 */
#include <csignal>
#include <cstdlib>
#include <future>
#include <thread>

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/flow/loop.h"
#include "engine/system/desktop.h"
#include "engine/system/files.h"
#include "engine/system/log_file.h"
#include "engine/system/second_start.h"
#include "engine/system/window.h"
#include "services/firebase.h"
#include "start/all_types.h"
#include "start/launch_config.h"
#include "start/start_up.h"

static void Run(const LaunchConfig& launch) {
    // An unseen start gives up at the first refusal. A seen one goes on for about ten seconds, 100
    // waits of 100 milliseconds, while the other doesn't answer.
    for (int tries = 0; !ClaimDataFolder(); tries++) {
        if (launch.IsSeen() && SecondStart::Tell()) return Log::Info("Wardkeeper is running already: here it is.");
        if (!launch.IsSeen() || tries == 100)
            throw Error("Wardkeeper is running already. Two of them would overwrite each other's game.");
        std::this_thread::sleep_for(std::chrono::milliseconds(100));  // it is closing: who does answers no more
    }
    SecondStart second(Window::ComeForward);  // at once: some click twice
    launch.PrepareDataFolder();
    KeepLogIn(DataFolder() / "Wardkeeper.log");
    FirebaseManager::ReportErrors();
    // Must precede Window::Open, since SDL reads it when its video starts. The 1 replaces a value
    // set outside.
    if (!launch.IsSeen()) setenv("SDL_VIDEODRIVER", "offscreen", 1);
    std::future<void> listing = std::async(std::launch::async, [] { Content::Names(); });  // while the driver is loaded
    Window::Open("Wardkeeper", {1536, 960}, {432, 768});
    if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN)  // its terminal goes, and nobody said `nohup`: as if he had closed it
        std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    Loop::Start();
    RegisterAllTypes();
    // Waits for the listing and throws here what it threw, so the engine doesn't start before the
    // names are there.
    listing.get();
    Engine::Start(launch.IsSeen());
    launch.Start();
    launch.Run();
}

int main(int argc, char** argv) {
    int result = 0;
    bool isStarting = false;
    try {
        std::optional<LaunchConfig> launch = LaunchConfig::Read({argv + 1, argv + argc});
        // Stays false when Read throws, so a wrong option is logged and opens no message box.
        isStarting = launch && launch->IsSeen();
        if (launch) Run(*launch);
        if (launch && StartHasFailed()) result = 1;
    } catch (const std::exception& error) {
        if (isStarting) ShowMessageBox(error.what());
        else Log::Error("{}", error.what());  // a mistyped option, or nobody looks
        result = 1;
    }
    // Also reached after an error, even one thrown before the loop was started or the window
    // opened.
    Loop::Stop();
    Window::Close();
    return result;
}
