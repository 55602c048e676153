/*
 * Measures what moves in the world: animation, walking agents, path search, the navigation mesh
 * and trigger volumes. BuildCenter lays out a ground with a grid of walled rooms, and InRoom gives
 * the middle of a room by its number, so agents and paths can be spread over the center by simple
 * arithmetic. The timed passes call the systems directly instead of running whole frames.
 */
#include <benchmark/benchmark.h>

#include "engine/base/name_hash.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/flow/loop.h"
#include "engine/world/animator.h"
#include "engine/world/motion.h"
#include "engine/world/nav_agent.h"
#include "engine/world/renderer.h"
#include "engine/world/trigger_volume.h"
#include "start/all_types.h"

// One core of the desktop this is built on: 300 walking agents < 0.3 ms a frame, and as many animated people with them;
// a path across a center of 300 x 300 units with 100 rooms < 0.2 ms, its whole mesh < 0.8 s.

namespace {

// The object gets its position and components before it enters the scene, so it is complete when
// the scene first sees it.
void Put(const char* name, vec3 at, auto fill) {
    Ref<SceneObject> object = SceneObject::Build(name);
    object->SetPosition(at);
    fill(*object);
    SceneObject::Enter(object, nullptr);
}

void PutWall(vec3 at, vec3 size) {
    Put("wall", at, [&](SceneObject& object) { object.Add<NavObstacle>()->size = size; });
}

// Ground with 100 rooms of 20 x 20, each with a door.
void BuildCenter() {
    Loop::Start();
    Motion::Start();
    Put("ground", vec3(0), [](SceneObject& object) {
        object.Add<Shapes>()->shapes = {{.size = {300, 0.1f, 300}}};
        object.Add<NavFloor>();
    });
    for (int room = 0; room < 100; room++) {
        // Ten by ten rooms, 30 units apart: room 37 lies at x = 75, z = -45. The height of 2 is
        // half that of a wall.
        vec3 at(room % 10 * 30 - 135, 2, room / 10 * 30 - 135);
        PutWall(at + vec3(0, 0, -10), {20, 4, 0.5});
        PutWall(at + vec3(10, 0, 0), {0.5, 4, 20});
        PutWall(at + vec3(-10, 0, 0), {0.5, 4, 20});
        // The front wall comes in two pieces, from -10.25 to -1.75 and from 1.75 to 10.25, which
        // leaves a door 3.5 wide.
        PutWall(at + vec3(-6, 0, 10), {8.5, 4, 0.5});
        PutWall(at + vec3(6, 0, 10), {8.5, 4, 0.5});
    }
}

// Numbers from 100 on wrap around, so 137 is the same place as 37. Callers can pass any number
// that is not negative.
vec3 InRoom(int room) { return {room % 10 * 30 - 135, 0, room / 10 % 10 * 30 - 135}; }

void AnimatedPeople(benchmark::State& state) {
    static bool registered = (RegisterAllTypes(), true);
    (void)registered;
    Loop::Start();
    Motion::Start();
    Content::SetFolders({"content"});
    Ref<Template> person = Content::Get<Template>("Person");
    // The last argument runs from 0 to 299/300, so that no two people are given the same one.
    for (int i = 0; i < 300; i++) Instantiate(person->Root())->Get<Animator>()->Play(NameHash("Walk"), float(i) / 300);
    for (auto _ : state) Animator::AdvanceAll(0.016f);
    Loop::Stop();
}
BENCHMARK(AnimatedPeople)->Unit(benchmark::kMicrosecond);

void WalkingAgents(benchmark::State& state) {
    BuildCenter();
    std::vector<Weak<NavAgent>> agents;
    // Three agents begin in each room, as 300 numbers wrap around 100 rooms.
    for (int i = 0; i < 300; i++) {
        Weak<SceneObject> object = SceneObject::New("agent");
        object->SetPosition(InRoom(i));
        agents.push_back(object->Add<NavAgent>());
        agents.back()->speed = 0.5f;
    }
    int frame = 0;
    for (auto _ : state) {
        // The search for paths is kept out of the timing, which is for the walking alone. The
        // counter is already 1 at the first search, so agent 2 is sent from room 2 to room 75.
        if (frame++ % 2000 == 0) {
            state.PauseTiming();
            for (int i = 0; i < 300; i++) agents[i]->Follow(agents[i]->PathTo(InRoom(i * 37 + frame)));
            state.ResumeTiming();
        }
        NavAgent::AdvanceAll(0.016f);
    }
    Loop::Stop();
}
BENCHMARK(WalkingAgents)->Unit(benchmark::kMicrosecond);

void FindPathThroughTheCenter(benchmark::State& state) {
    BuildCenter();
    int i = 0;
    // From room 0 to 50, from 1 to 87, and so on. The goal is never the room of the start, because
    // 36 * i + 50 is not a multiple of 100 for any i.
    for (auto _ : state) benchmark::DoNotOptimize(NavMesh::FindPath(InRoom(i), InRoom(i * 37 + 50), 0xFFFF)), i++;
    Loop::Stop();
}
BENCHMARK(FindPathThroughTheCenter)->Unit(benchmark::kMicrosecond);

void BuildWholeMesh(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        BuildCenter();
        state.ResumeTiming();
        // The one call that is timed: placing the ground and the walls is paused, and the work on
        // the mesh that waits for a request falls in here.
        NavMesh::Version();
    }
    Loop::Stop();
}
BENCHMARK(BuildWholeMesh)->Unit(benchmark::kMillisecond);

void DoorsAmongPeople(benchmark::State& state) {
    Loop::Start();
    for (int i = 0; i < 100; i++) Put("door", InRoom(i), [](SceneObject& object) { object.Add<TriggerVolume>(); });
    // Steps of 7 reach every room, as 7 and 100 share no factor: each door has three bodies in its
    // room.
    for (int i = 0; i < 300; i++) Put("body", InRoom(i * 7), [](SceneObject& object) { object.Add<TriggerBody>(); });
    for (auto _ : state) TriggerVolume::AdvanceAll();
    Loop::Stop();
}
BENCHMARK(DoorsAmongPeople)->Unit(benchmark::kMicrosecond);

}  // namespace
