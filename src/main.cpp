#include "app/all_types.h"
#include "app/startup/launch_config.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/flow/loop.h"
#include "engine/system/window.h"

int main(int argc, char** argv) {
    try {
        std::optional<LaunchConfig> launch = LaunchConfig::Read({argv + 1, argv + argc});
        if (!launch) return 0;
        Window::Open("Wardkeeper", {1280, 800});
        Loop::Start();
        RegisterAllTypes();
        Engine::Start();
        launch->Start();
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
        return 1;
    }
    Loop::Run();
    Loop::Stop();
    Window::Close();
}
