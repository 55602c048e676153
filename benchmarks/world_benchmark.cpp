/*
 * Measures what the painter costs for a crowd among rooms. Stage owns window, painter, camera and
 * people; Walk moves them and Draw prepares and submits a frame. Some frames are drawn for real
 * first, then NoRasterizer takes the drawing away and only Draw is timed.
 */
#include <cstdlib>

#include <benchmark/benchmark.h>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/flow/loop.h"
#include "engine/system/window.h"
#include "engine/world/camera.h"
#include "engine/world/painter.h"
#include "stand_ins.h"
#include "start/all_types.h"

// 300 animated people among 100 rooms: prepared and submitted in under 1.5 ms, and in well under 100 calls.

namespace {

struct Stage {
    explicit Stage(float size) {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        Loop::Start();
        Window::Open("Benchmark", {720, 1280});
        // Made after the window and, in the destructor, reset before it closes, since it needs the
        // window's graphics context. That is why it is an optional.
        painter.emplace();
        static bool registered = (RegisterAllTypes(), true);
        (void)registered;
        Content::SetFolders({"content", "tests/content"});
        camera = SceneObject::New("Camera")->Add<Camera>();
        camera->size = size;
        LookAt({55, 0, -53});
    }
    ~Stage() {
        painter.reset();
        Loop::Stop();
        Window::Close();
    }
    void LookAt(vec3 ground) {
        quat rotation = Turn({45, 135, 0});
        // Moves the camera 500 back along its own line of sight, so that it looks at this point.
        camera->Owner().SetLocal({ground - rotation * vec3(0, 0, 500), rotation});
    }
    void AddPeople(int count) {
        const char* roles[] = {"PatientIll", "Orderly", "Cook",      "Janitor",
                               "Scientist",  "Builder", "Therapist", "PatientCured"};
        for (int i = 0; i < count; i++) {
            Ref<Template> role = Content::Get<Template>(roles[i % 8]);
            // Twenty in a row, and integer division spreads the rows over a depth of 100: of 300
            // people, number 45 stands at x = 10 + 5 * 5 = 35 and z = -5 - 200 / 16 = -17.
            Pose pose{{10 + i % 20 * 5, 0, -5 - i / 20 * 100 / (count / 20 + 1)}, Turn({0, float(i * 77), 0})};
            people.push_back(Instantiate(role->Root(), {.world = pose}));
        }
    }
    void Walk() {
        step += 0.1f;
        for (Weak<SceneObject>& one : people) {
            one->SetPosition(one->Local().position + vec3(0.02f, 0, 0));
            for (const Ref<SceneObject>& part : one->Children())
                if (part->Name().starts_with("leg")) part->SetRotation(Turn({30 * std::sin(step), 0, 0}));
        }
    }
    void Draw() {
        painter->Prepare(*camera, Window::Size());
        painter->Draw();
    }

    std::optional<Painter> painter;
    Weak<Camera> camera;
    std::vector<Weak<SceneObject>> people;
    float step = 0;
};

void PeopleAmongRooms(benchmark::State& state) {
    Stage stage(60);
    Ref<Template> room = Content::Get<Template>("RoomKitchen");
    for (int i = 0; i < 100; i++)
        Instantiate(room->Root(), {.world = Pose{{i % 10 * 18 - 30, 0, i / 10 * 15 - 120}, {1, 0, 0, 0}}});
    stage.AddPeople(300);
    // What is done only for the first frames stays out of the time.
    for (int i = 0; i < 5; i++) stage.Walk(), stage.Draw();
    NoRasterizer none;
    int calls = DrawList::calls;
    for (auto _ : state) {
        state.PauseTiming();
        stage.Walk();
        state.ResumeTiming();
        stage.Draw();
    }
    state.counters["calls"] = benchmark::Counter(double(DrawList::calls - calls), benchmark::Counter::kAvgIterations);
}
BENCHMARK(PeopleAmongRooms)->Unit(benchmark::kMicrosecond);

}  // namespace
