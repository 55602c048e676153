/*
 * Times the saving and reading of a large world of entities, and the search for one component in a
 * single entity. Patient builds the entity that the three benchmarks share, and World puts 5,000
 * of them into one dimension before any timing begins.
 */
#include <benchmark/benchmark.h>

#include "core/core.h"
#include "core/ecs/core_components.h"
#include "core/ecs/dimension.h"
#include "core/serialization/binary_serializer.h"

namespace {

Ref<Entity> Patient() {
    Ref<Entity> patient = Make<Entity>();
    patient->AddOrReplace(Make<TypeComponent>(TypeAlias::PatientController));
    patient->GetOrAddComponent<BlueprintComponent>()->blueprintHash = 7;
    patient->GetOrAddComponent<InitializedComponent>()->initializedControllers = {TypeAlias::RxController};
    patient->GetOrAddComponent<InterruptionComponent>()->interruptionContext = "Cancel";
    patient->GetOrAddComponent<LockComponent>();
    return patient;
}

Ref<Dimension> World() {
    // The comma operator makes the call part of the initialiser of a static, so the types are
    // registered once in a process, before the first world is built.
    static bool registered = (Core::RegisterTypes(), true);
    (void)registered;
    Ref<Dimension> world = Make<Dimension>(DimensionName::Center1);
    for (int i = 0; i < 5000; i++) world->AddEntity(Patient());
    return world;
}

// Aim: under 5 ms.
void SaveWorld(benchmark::State& state) {
    Ref<Dimension> world = World();
    for (auto _ : state) benchmark::DoNotOptimize(BinarySerializerRuntime::GetBytes(*world));
}
BENCHMARK(SaveWorld)->Unit(benchmark::kMillisecond);

// Aim: under 15 ms.
void ReadWorld(benchmark::State& state) {
    // The world lives until the end of this statement; after it only its bytes are held.
    std::string bytes = BinarySerializerRuntime::GetBytes(*World());
    // The world that was read is let go at the end of each pass, so its release is timed too.
    for (auto _ : state) benchmark::DoNotOptimize(BinarySerializerRuntime::LoadFromBytes<Dimension>(bytes));
}
BENCHMARK(ReadWorld)->Unit(benchmark::kMillisecond);

// Aim: under 10 ns.
void FindComponent(benchmark::State& state) {
    Ref<Entity> patient = Patient();
    for (auto _ : state) benchmark::DoNotOptimize(patient->GetComponent<LockComponent>());
}
BENCHMARK(FindComponent);

}  // namespace
