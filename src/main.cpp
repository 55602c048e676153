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
    Engine::RegisterTypes();
    Engine::Start();
    Subscriptions subscriptions;
    subscriptions += Loop::OnCloseRequest().Subscribe(Loop::Quit);
    subscriptions += Every(1, [before = int64_t(0)]() mutable {
        int64_t frames = Loop::FrameCount() - std::exchange(before, Loop::FrameCount());
        Window::SetTitle(fmt::format("Wardkeeper: {} frames a second", frames));
    });
    Loop::Run();
    Loop::Stop();
    Window::Close();
}
