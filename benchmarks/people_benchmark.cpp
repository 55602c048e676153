/*
 * Puts people with real brains, movement and looks into a bare world of rooms and measures them
 * without the rest of the game. Hospital builds that world, hires the people and is also their
 * source of tasks: a brain asks it for work, gets a Work that leads to a free spot, and the
 * counters begun, finished and cancelled follow what becomes of it. Visit wraps a Hospital so that
 * it is closed at the end of each benchmark.
 */
#include <benchmark/benchmark.h>

#include "agents/agent.h"
#include "agents/brain.h"
#include "core/core.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/shell.h"
#include "core/state_machines/waiting_states.h"
#include "core/util/collections.h"
#include "engine/content/content.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/scene_loop.h"
#include "engine/tween/tween.h"
#include "engine/world/motion.h"
#include "engine/world/renderer.h"
#include "engine/world/trigger_volume.h"
#include "start/all_types.h"
#include "world/doors.h"
#include "world/interaction.h"

// One core of the desktop this is built on: 300 people who walk, choose and work < 1 ms a frame; somebody who only
// waits costs nothing but his movement; a task that ends and the next that begins, without a path, < 20 us.

namespace {

class Person : public BaseAgentController {
public:
    TYPE_ALIAS(TestMainController);
    ::AgentType AgentType() const override { return ::AgentType::Builder; }
    // Time of the frame in which he was first seen without a task, or -1 while he has one.
    double idleSince = -1;
};

Weak<SceneObject> Put(vec3 at) {
    Weak<SceneObject> object = SceneObject::New("thing");
    object->SetPosition(at);
    return object;
}

// Ground with 100 rooms of 20 x 20, each with a sliding door and four places to work at.
class Hospital : public Object, public ITaskSource {
public:
    Hospital() {
        // The types are registered once per process, though the benchmarks make several hospitals.
        static bool registered = (RegisterAllTypes(), true);
        (void)registered;
        Loop::Start();
        SceneLoop::Start();
        StartTweens();
        Motion::Start();
        Content::SetFolders({"content"});
        Shell::GetDimension = [this](DimensionName) { return dimension; };
        Dimension::SetCurrent(dimension);
        Weak<SceneObject> ground = Put(vec3(0));
        ground->Add<Shapes>()->shapes = {{.size = {300, 0.1f, 300}}};
        ground->Add<NavFloor>();
        for (int room = 0; room < 100; room++) {
            // Rooms stand 30 apart, ten in a row: room 37 is at x = 7 * 30 - 135 = 75 and z = 3 *
            // 30 - 135 = -45. The height of 2 is half that of a wall, so walls reach down to 0,
            // and the spots below subtract it again.
            vec3 at(room % 10 * 30 - 135, 2, room / 10 * 30 - 135);
            // The side with the door has two pieces of 8.5 around -6 and 6. They end at -1.75 and
            // 1.75, which leaves a gap of 3.5.
            for (auto [side, size] :
                 {std::pair(vec3(0, 0, -10), vec3(20, 4, 0.5)), std::pair(vec3(10, 0, 0), vec3(0.5, 4, 20)),
                  std::pair(vec3(-10, 0, 0), vec3(0.5, 4, 20)), std::pair(vec3(-6, 0, 10), vec3(8.5, 4, 0.5)),
                  std::pair(vec3(6, 0, 10), vec3(8.5, 4, 0.5))})
                Put(at + side)->Add<NavObstacle>()->size = size;
            Weak<SceneObject> door = Put(at + vec3(0, 0, 10));
            door->Add<TriggerVolume>()->size = vec3(5);
            Weak<SlidingDoor> slides = door->Add<SlidingDoor>();
            slides->doorObject = SceneObject::New("leaf", door.Get());
            slides->openedPosition = 3;
            // This makes 400 spots, more than the 300 people need, so Work can find a free one.
            for (vec3 corner : {vec3(-6, -2, -6), vec3(6, -2, -6), vec3(-6, -2, 4), vec3(6, -2, 4)}) {
                Weak<InteractionInfo> spot = Put(at + corner)->Add<InteractionInfo>();
                spot->agentState = "Cook";
                spots.push_back(spot);
            }
        }
    }
    // People and hospital hold each other, so without this neither would be released. GetDimension
    // has to be emptied because its lambda keeps a pointer to this hospital.
    void Close() {  // its people know it as their source of work
        for (const Ref<Person>& person : people) person->Entity().Disable();
        people.clear();
        SceneLoop::Stop();
        Loop::Stop();
        Shell::GetDimension = {};
    }

    void Hire(int count) {
        const char* looks[] = {"Builder", "Cook", "Orderly", "Scientist", "Janitor", "Patient"};
        for (int i = 0; i < count; i++) {
            Pose pose{spots[size_t(i) % spots.size()]->ApproachPoint() + vec3(0, 0, 2)};
            Ref<Person> person = Make<Person>();
            person->SetEntity(dimension->CreateEntity(NameHash("Agent")));
            LinkMainController(person);
            person->InjectWorldObject(*Instantiate(Content::Get<Template>(looks[i % 6])->Root(), {.world = pose}));
            person->Initialize().Forget();
            people.push_back(person);
            person->Brain()->AddTaskSource(*this);
            person->Brain()->StartBrain();
        }
    }

    // The number agrees with the priority of Work. With workSeconds at 0 the hospital offers only
    // -1, and in FromTaskToTask the sources with 5 take over.
    TaskInfo NextTaskInfo(IAgent&) override { return {workSeconds > 0 ? 500 : -1}; }
    Ref<AgentTask> GetNextTask(IAgent& agent, const TaskInfo&) override;
    void OnTaskCanceled(AgentTask&) override { cancelled++; }

    float workSeconds = 8;
    int begun = 0, finished = 0, cancelled = 0;
    std::vector<Ref<Person>> people;
    std::vector<Weak<InteractionInfo>> spots;
    Ref<Dimension> dimension = Make<Dimension>(DimensionName::General);
};

// The destructor also closes the hospital when a benchmark returns early with an error.
struct Visit {
    Ref<Hospital> hospital = Make<Hospital>();
    ~Visit() { hospital->Close(); }
    Hospital* operator->() const { return hospital.Get(); }
};

// Counts itself as begun when made and as finished in its last state, so a task given up on the
// way is missing from finished. With 8 workSeconds the work takes between 4 and 12 s.
class Work : public StackTask {
public:
    explicit Work(Hospital& at) : at(at) { at.begun++; }
    int Priority() const override { return 500; }
    SequenceSSM::States States() override {
        Weak<InteractionInfo> spot = RandomElement(at.spots, [](auto& one) { return !one->IsOccupied(); });
        float seconds = at.workSeconds * Chance().Float(0.5f, 1.5f);
        return {InteractionBuilder(*spot).Build(Agent(), seconds), Make<ActionState>([this] { at.finished++; })};
    }
    Hospital& at;
};

Ref<AgentTask> Hospital::GetNextTask(IAgent&, const TaskInfo&) {
    Ref<AgentTask> work = Make<Work>(*this);
    work->SetSource(*this);
    return work;
}

void PeopleAtWork(benchmark::State& state) {
    Visit hospital;
    hospital->Hire(300);
    // 20 s of the game pass untimed, but tasks finished in them are part of the counter below.
    for (int i = 0; i < 1200; i++) Loop::Frame(1.0 / 60);  // they spread
    for (auto _ : state) Loop::Frame(1.0 / 60);
    state.counters["tasks"] = hospital->finished;
}
BENCHMARK(PeopleAtWork)->Unit(benchmark::kMicrosecond);

// 12 minutes, as long as a day of the hospital lasts.
void ADayOfPeople(benchmark::State& state) {
    for (auto _ : state) {
        Visit hospital;
        hospital->Hire(300);
        auto fail = [&](const char* what, const Person& person) {
            vec3 at = person.Transform().World().position;
            state.SkipWithError(fmt::format("{} at {:.1f}, {:.1f}", what, at.x, at.z).c_str());
        };
        double longestIdle = 0;
        for (int frame = 0; frame < 720 * 30; frame++) {
            Loop::Frame(1.0 / 30);
            // Looks at the people three times a second, so idle time is known to about a third of
            // a second, and a short gap between two tasks may go unseen.
            if (frame % 10) continue;
            for (const Ref<Person>& person : hospital->people) {
                bool isIdle = !person->Brain()->CurrentTask();
                if (!isIdle) person->idleSince = -1;
                else if (person->idleSince < 0) person->idleSince = Loop::FrameTime();
                else longestIdle = std::max(longestIdle, Loop::FrameTime() - person->idleSince);
                if (longestIdle > 5) return fail("Somebody has nothing to do", *person);
                // Asked only while he moves: at his place of work he may stand off the mesh.
                if (person->MovementBehaviour().PerformingMovement() && !person->NavMeshAgent().OnMesh())
                    return fail("Somebody left the mesh", *person);
            }
        }
        // What was begun and neither finished nor cancelled must still be running, one task for
        // each person: 9000 begun, 8650 finished and 50 cancelled would leave the right 300.
        int running = hospital->begun - hospital->finished - hospital->cancelled;
        if (running != 300) state.SkipWithError("Some tasks neither ended nor run on");
        state.counters["tasks"] = hospital->finished;
        state.counters["cancelled"] = hospital->cancelled;
        state.counters["idle s"] = longestIdle;
    }
}
BENCHMARK(ADayOfPeople)->Unit(benchmark::kSecond)->Iterations(1);

// Does not end by itself, so only the call of Finish in the timed loop brings on the next one.
class ShortTask : public StackTask {
public:
    int Priority() const override { return 5; }
    SequenceSSM::States States() override { return {Make<WaitForCancellationState>()}; }
};
class ShortWork : public Object, public ITaskSource {
public:
    TaskInfo NextTaskInfo(IAgent&) override { return {5}; }
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo&) override { return Make<ShortTask>(); }
};

void FromTaskToTask(benchmark::State& state) {
    Visit hospital;
    hospital->workSeconds = 0;
    hospital->Hire(1);
    BrainController& brain = *hospital->people[0]->Brain();
    for (int i = 0; i < 5; i++) brain.AddTaskSource(Make<ShortWork>());
    // No frame runs in between, so the next task must be there as soon as Finish returns; the next
    // round uses it without a check.
    for (auto _ : state) brain.CurrentTask()->Finish();
}
BENCHMARK(FromTaskToTask)->Unit(benchmark::kMicrosecond);

}  // namespace
