#include "app/cycle/controller_states.h"

#include <ranges>

#include "core/ecs/ecf.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/shell.h"
#include "engine/flow/task.h"

void InitMainControllersForEntityTypes::PerformState() {
    if (!dimension) dimension = Dimension::Current();
    std::vector<Ref<Entity>> entities;
    for (::TypeAlias type : types) {
        const std::vector<Ref<Entity>>& found = dimension->GetEntitiesByType(type);
        if (found.empty() && strictness == Strict)
            return Fail(
                ProjectError{ProjectErrors::NoEntityWithType, fmt::format("{}, {}", type, dimension->DimensionName())});
        entities.insert(entities.end(), found.begin(), found.end());
    }
    std::vector<Task<>> initializing;
    for (const Ref<Entity>& entity : entities) initializing.push_back(MainControllerOf(*entity)->Initialize());
    Await(All(std::move(initializing)));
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
        EntityDisableUtility::DisableMain(*controller);
    machine.StateCompleted(*this);
}

void DisableMainControllersForEntityTypes::Enter(SequenceSSM& machine) {
    for (::TypeAlias type : dimension ? types : std::vector<::TypeAlias>()) {
        std::vector<Ref<Entity>> entities = dimension->GetEntitiesByType(type);
        for (const Ref<Entity>& entity : entities | std::views::reverse) {
            if (Ref<MainController> controller = ExistingMainController(*entity))
                EntityDisableUtility::DisableMain(*controller);
            if (destroyEntities) dimension->DestroyEntity(*entity);
        }
    }
    machine.StateCompleted(*this);
}
