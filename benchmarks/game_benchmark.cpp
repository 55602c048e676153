#include <benchmark/benchmark.h>

#include "engine/content/content.h"
#include "engine/flow/loop.h"
#include "engine/world/camera.h"
#include "engine/world/material.h"
#include "running_game.h"
#include "stand_ins.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

// The running game with its HUD open. Aims: the empty center takes less than 0.5 ms a frame, and it takes no memory
// while nothing changes. The whole first hospital at 720 x 1280 without a graphics card: 30 frames a second while the
// camera stands, 10 while it moves.

namespace {

void RunFrames(benchmark::State& state) {
    NoRasterizer none;
    long before = allocations;
    for (auto _ : state) Loop::Frame(0.01);
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());  // in each frame
}

void EmptyCenter(benchmark::State& state) {
    RunningGame game;
    RunFrames(state);
}
BENCHMARK(EmptyCenter)->Unit(benchmark::kMicrosecond)->Iterations(3000);

void OpenScreen(benchmark::State& state) {
    RunningGame game;
    UiManager::Instance()->ShowUiElement(UiElementType::Settings);
    for (int i = 0; i < 100; i++) Loop::Frame(0.03);
    RunFrames(state);
}
BENCHMARK(OpenScreen)->Unit(benchmark::kMicrosecond)->Iterations(3000);

void WholeHospitalWithoutGraphicsCard(benchmark::State& state) {
    enum { Stands, Pans, Zooms, NightFalls };
    RunningGame game({"content"}, true, "tests/app/saves/games/2.21.0/Grown.sve");
    Weak<Camera> camera = SceneObject::New("Camera")->Add<Camera>();
    auto lookAt = [&](vec3 ground) {
        quat rotation = Turn({45, 135, 0});
        camera->Owner().SetLocal({ground - rotation * vec3(0, 0, 500), rotation});
    };
    camera->size = 104;
    lookAt({55, 0, -53});
    float step = 0;
    auto frame = [&] {
        step += 0.1f;
        if (state.range(0) == Pans) lookAt({55 + 10 * std::sin(step / 3), 0, -53});
        if (state.range(0) == Zooms) camera->size = 90 + 10 * std::sin(step / 3);
        if (state.range(0) == NightFalls)
            Content::Get<Material>("World")->tintColor = Color(vec3(0.8f + 0.2f * std::cos(step / 10)), 1);
        Loop::Frame(0.03);
        glFinish();
    };
    for (int i = 0; i < 30; i++) frame();
    for (auto _ : state) frame();
    const char* titles[] = {"camera stands", "camera pans", "camera zooms", "night falls"};
    state.SetLabel(titles[state.range(0)]);
}
BENCHMARK(WholeHospitalWithoutGraphicsCard)
    ->DenseRange(0, 3)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(100)
    ->UseRealTime()
    ->MeasureProcessCPUTime();

}  // namespace
