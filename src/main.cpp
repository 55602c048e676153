#include "app/all_types.h"
#include "app/app.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/flow/loop.h"
#include "engine/system/window.h"

int main() {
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
    Loop::Run();
    Loop::Stop();
    Window::Close();
}
