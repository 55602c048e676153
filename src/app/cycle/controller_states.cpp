#include "app/cycle/controller_states.h"

#include <ranges>

#include "core/ecs/ecf.h"
#include "core/ecs/entity_bindings.h"
#include "core/shell.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"

static Task<> WakeEntity(Ref<Entity> entity) {
    try {
        co_await MainControllerOf(*entity)->Initialize();
        co_return;
    } catch (const Cancelled&) {
        throw;
    } catch (...) {
        ReportException("the waking of an entity");
    }
    if (Ref<MainController> controller = ExistingMainController(*entity)) controller->Disable();
}

void InitMainControllersForEntityTypes::PerformState() {
    if (!dimension) dimension = Dimension::Current();
    std::vector<Ref<Entity>> entities;
    for (::TypeAlias type : types) {
        const std::vector<Ref<Entity>>& found = dimension->GetEntitiesByType(type);
        if (found.empty() && strictness == Strict)
            return Fail(
                ProjectError{ProjectErrors::NoEntityWithType, fmt::format("{}, {}", type, dimension->DimensionName())});
        for (const Ref<Entity>& entity : found) {
            if (strictness != Claimed || ExistingMainController(*entity)) entities.push_back(entity);
            else Log::Warning("{} sleeps: no room of this hospital is made from it any more.", entity->ToString());
        }
    }
    Await(Wake(std::move(entities)));
}

Task<> InitMainControllersForEntityTypes::Wake(std::vector<Ref<Entity>> entities) {
    std::vector<Task<>> waking;
    for (const Ref<Entity>& entity : entities) waking.push_back(WakeEntity(entity));
    co_await All(std::move(waking));
    auto isAwake = [](const Ref<Entity>& entity) { return bool(ExistingMainController(*entity)); };
    for (::TypeAlias type : strictness == Strict ? types : std::vector<::TypeAlias>())
        if (std::ranges::none_of(dimension->GetEntitiesByType(type), isAwake))
            throw Error("None of the entities of the type {} could wake.", type);
}

void InitOrCreate::PerformState() {
    const std::vector<Ref<Entity>>& existing = Dimension::Current()->GetEntitiesByType(type);
    Ref<MainController> controller =
        existing.empty() ? ECF::CreateWithNewEntity(type) : MainControllerOf(*Ref(existing.front()));
    Await(controller->Initialize());
}

void DisableAllControllersInDimension::Enter(SequenceSSM& machine) {
    for (const Ref<MainController>& controller :
         Shell::GetDimension(dimensionName)->Bindings()->GetAllMainControllers())
        controller->Disable();
    machine.StateCompleted(*this);
}

void DisableMainControllersForEntityTypes::Enter(SequenceSSM& machine) {
    for (::TypeAlias type : dimension ? types : std::vector<::TypeAlias>()) {
        std::vector<Ref<Entity>> entities = dimension->GetEntitiesByType(type);
        for (const Ref<Entity>& entity : entities | std::views::reverse) {
            if (Ref<MainController> controller = ExistingMainController(*entity)) controller->Disable();
            if (destroyEntities) dimension->DestroyEntity(*entity);
        }
    }
    machine.StateCompleted(*this);
}
