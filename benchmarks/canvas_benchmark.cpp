/*
 * Measures one frame of the user interface in two parts: layout and batching of a long list, and
 * the drawing of a popup until GL is done. Both open the shared window, start the loop and fill
 * the scene before the timed passes, which then repeat nothing but the calls under test. The loop
 * is stopped after the last pass.
 */
#include <cstdlib>

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/content/content.h"
#include "engine/flow/loop.h"
#include "engine/system/window.h"
#include "stand_ins.h"
#include "start/all_types.h"

namespace {

void OpenWindow() {
    static bool open = false;
    // The old value comes back: false on the first call, which goes on, and true on later ones,
    // which return.
    if (std::exchange(open, true)) return;
    // The 0 keeps a driver already set in the environment. The variable must be there before the
    // window opens.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Window::Open("Benchmark", {720, 1280});
    RegisterAllTypes();
}

// A list of 250 rows with two pictures and six texts each: 2,000 graphics, all in sight.
void FillScreen() {
    Weak<SceneObject> canvas = SceneObject::New("Canvas");
    canvas->Add<Rect>();
    canvas->Add<Canvas>();
    auto add = [](SceneObject& parent, vec2 at, vec2 size) -> SceneObject& {
        SceneObject& object = *SceneObject::New("Part", &parent);
        Rect& rect = *object.Add<Rect>();
        rect.position = at;
        rect.sizeDelta = size;
        return object;
    };
    for (int i = 0; i < 250; i++) {
        SceneObject& row = add(*canvas, {i % 5 * 210 - 420, i / 5 * 36 - 880}, {200, 32});
        row.Add<Image>();
        add(row, {0, 0}, {30, 30}).Add<Image>();
        row.Add<LayoutGroup>();
        for (int k = 0; k < 6; k++) {
            Label& label = *add(row, {k * 20, 0}, {30, 30}).Add<Label>();
            label.text = "Row " + std::to_string(k);
            label.fontSize = 10;
        }
    }
}

}  // namespace

static void LayoutAndBatchingOf2000Graphics(benchmark::State& state) {
    OpenWindow();
    Loop::Start();
    FillScreen();
    // One round before the count begins, so that what the first layout and batches allocate is not
    // charged to the frames.
    Layout::Run();
    Interface::Prepare();
    long before = allocations;
    for (auto _ : state) {
        Layout::Run();
        Interface::Prepare();
    }
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());  // in each frame
    Loop::Stop();
}
BENCHMARK(LayoutAndBatchingOf2000Graphics)->Unit(benchmark::kMicrosecond);

// With the rasteriser, which is a part of the processor's work where there is no graphics card.
static void DrawAScreen(benchmark::State& state) {
    OpenWindow();
    Loop::Start();
    Weak<SceneObject> popup = Instantiate(Content::Get<Template>("Popup")->Root());
    for (auto _ : state) {
        Interface::Prepare();
        Interface::Draw();
        // Waits for GL to finish, or a pass could end with its drawing still under way.
        glFinish();
    }
    Loop::Stop();
}
BENCHMARK(DrawAScreen)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
