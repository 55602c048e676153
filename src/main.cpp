#include "app/all_types.h"
#include "app/app.h"
#include "app/startup/launch_preset.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "engine/system/window.h"

int main(int argc, char** argv) {
    try {
        Window::Open("Wardkeeper", {1280, 800});
    } catch (const Error& error) {
        Log::Error("{}", error.what());
        return 1;
    }
    Loop::Start();
    RegisterAllTypes();
    Engine::Start();
    App::Start();
    if (argc == 3 && argv[1] == std::string("--preset")) LaunchPreset::ApplyOnceInGame(argv[2]).Forget();
    Loop::Run();
    Loop::Stop();
    Window::Close();
}
