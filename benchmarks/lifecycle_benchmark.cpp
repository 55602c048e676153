/*
 * Checks that a world can be opened and closed again and again, in time and without leftovers, and
 * times a sequence of states that end at once. A world is saved to bytes once; each pass reads it,
 * initialises the controllers, runs a frame, disables them and lets the world go. After that the
 * pass looks for remaining scene objects and for growth of the heap.
 */
#include <benchmark/benchmark.h>

#include <malloc.h>

#include "core/core.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_streams.h"
#include "core/ecs/main_controller.h"
#include "core/register_type.h"
#include "core/serialization/binary_serializer.h"
#include "core/state_machines/states.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"

namespace {

// The smallest controller with an object in the scene: it makes the object without waiting for
// anything, and destroys it itself when it is disabled. Without that, the check of the scene's
// roots would fail.
struct Patient : MainController {
    TYPE_ALIAS(TestMainController);
    Task<Weak<SceneObject>> CustomWorldObjectInit() override { co_return SceneObject::New("patient"); }
    bool CustomWorldObjectDisabling(SceneObject& object) override {
        Destroy(object);
        return true;
    }
};

std::string SavedHospital() {
    static bool registered = (Core::RegisterTypes(), RegisterType<Patient>(), true);
    (void)registered;
    Ref<Dimension> world = Make<Dimension>(DimensionName::Center1);
    for (int i = 0; i < 5000; i++) {
        Ref<Entity> patient = Make<Entity>();
        // The alias ties the saved entity to the Patient type, which is why that type is
        // registered above.
        patient->AddOrReplace(Make<TypeComponent>(Patient::ClassAlias));
        auto initialized = patient->GetOrAddComponent<InitializedComponent>();
        initialized->involveWorldObject = true;
        initialized->initializedControllers = {TypeAlias::RxController, TypeAlias::DisposableController};
        world->AddEntity(patient);
    }
    return BinarySerializerRuntime::GetBytes(*world);
}

// Reads a world of 5,000 entities, brings all to life, and takes them apart. Aim: under 50 ms, and nothing left behind.
void OpenAndCloseWorld(benchmark::State& state) {
    Loop::Start();
    std::string saved = SavedHospital();
    size_t before = 0;
    for (auto _ : state) {
        Ref<Dimension> world = BinarySerializerRuntime::LoadFromBytes<Dimension>(saved);
        // Whichever dimension is asked for, the answer is the world of this pass. It is set before
        // the controllers are initialised.
        Shell::GetDimension = [&](DimensionName) { return world; };
        for (const Ref<Entity>& entity : world->GetAllEntities()) MainControllerOf(*entity)->Initialize().Forget();
        Loop::Frame(0.01);
        for (const Ref<MainController>& patient : world->Bindings()->GetAllMainControllers()) patient->Disable();
        if (!SceneObject::Roots().empty()) state.SkipWithError("Scene objects were left behind.");
        // The world must be released before the heap is measured, or its own memory would count as
        // left behind.
        world = nullptr;
        size_t now = mallinfo2().uordblks;
        // The first pass sets the mark, so what is allocated once and kept does not count. The
        // mark then stays: a loss of 1,100 bytes a pass adds up to 108,900 by pass 100 and is
        // reported.
        if (!before) before = now;
        if (now > before + 100'000) state.SkipWithError("Memory was left behind.");
    }
    Loop::Stop();
}
BENCHMARK(OpenAndCloseWorld)->Unit(benchmark::kMillisecond)->Iterations(100);

// A sequence of ten steps that complete at once, as agents run them all day. Aim: under 2 us.
void RunSequence(benchmark::State& state) {
    Loop::Start();
    // The same state stands in all ten places and is made before the timing, so the passes measure
    // the running of the sequence.
    SequenceSSM::States steps(10, Make<EmptyState>());
    for (auto _ : state) benchmark::DoNotOptimize(SequenceSSM::CreateAndRun(steps));
    Loop::Stop();
}
BENCHMARK(RunSequence);

}  // namespace
