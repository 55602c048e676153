/*
 * Measures how long it takes to show the QuitGame screen and run one frame with it, on the bare
 * interface without a game.
 */
#include <cstdlib>

#include <benchmark/benchmark.h>

#include "engine/canvas/interface.h"
#include "engine/flow/loop.h"
#include "engine/tween/tween.h"
#include "start/all_types.h"
#include "ui/ui_manager.h"

// A screen of usual size opens in under 2 ms once its content was read.

namespace {
void OpenAndCloseAScreen(benchmark::State& state) {
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    RegisterAllTypes();
    Loop::Start();
    StartTweens();
    Instantiate(Content::Get<Template>("Interface")->Root());
    UiManager::Instance()->Initialize();
    // Held through all rounds, so that reading the content stays out of the time.
    Ref<Template> keep = Content::Get<Template>("QuitGame");
    for (auto _ : state) {
        UiManager::Instance()->ShowUiElement(UiElementType::QuitGame);
        Loop::Frame(0.01);
        state.PauseTiming();
        // Destroyed off the clock, so that each round has to open the screen anew.
        Destroy(UiManager::Instance()->GetActiveUiElement(UiElementType::QuitGame)->Owner());
        state.ResumeTiming();
    }
    Loop::Stop();
}
BENCHMARK(OpenAndCloseAScreen)->Unit(benchmark::kMillisecond);
}  // namespace
