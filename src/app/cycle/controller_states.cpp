/*
 * Brings main controllers up side by side and takes them down again, as steps of a state machine.
 * The waking steps collect entities from a dimension, get or make their controllers and hand the
 * work to an awaited task. Failures while waking in a group are dealt with controller by
 * controller, and strict mode checks afterwards what is left. The disabling steps finish within
 * Enter.
 */
#include "app/cycle/controller_states.h"

#include <ranges>

#include "core/ecs/ecf.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/shell.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"

static Task<> WakeOne(Ref<MainController> controller) {
    try {
        co_await controller->Initialize();
        // Needed: without this return a controller that woke well would run on into the disabling
        // below.
        co_return;
    } catch (const Cancelled&) {
        // Being cancelled is no failure of the controller, so it is neither reported nor disabled
        // here.
        throw;
    } catch (...) {
        ReportException(fmt::format("the waking of {}", controller->Entity().ToString()));
    }
    EntityDisableUtility::DisableMain(*controller);
}

Task<> Wake(std::vector<Ref<MainController>> controllers) {
    std::vector<Task<>> waking;
    for (const Ref<MainController>& controller : controllers) waking.push_back(WakeOne(controller));
    return All(std::move(waking));
}

void InitMainControllersForEntityTypes::PerformState() {
    if (!dimension) dimension = Dimension::Current();
    std::vector<Ref<Entity>> entities;
    for (::TypeAlias type : types) {
        const std::vector<Ref<Entity>>& found = dimension->GetEntitiesByType(type);
        // Strict mode stops here before anything has been woken; lenient mode goes on with the
        // other types.
        if (found.empty() && strictness == Strict)
            return Fail(
                ProjectError{ProjectErrors::NoEntityWithType, fmt::format("{}, {}", type, dimension->DimensionName())});
        entities.insert(entities.end(), found.begin(), found.end());
    }
    Await(WakeEntities(std::move(entities)));
}

Task<> InitMainControllersForEntityTypes::WakeEntities(std::vector<Ref<Entity>> entities) {
    std::vector<Ref<MainController>> controllers;
    for (const Ref<Entity>& entity : entities)
        Guard("making a main controller", std::source_location::current(),
              [&] { controllers.push_back(MainControllerOf(*entity)); });
    co_await Wake(std::move(controllers));
    auto isAwake = [](const Ref<Entity>& entity) { return bool(ExistingMainController(*entity)); };
    // Asks the dimension again, after the waking. Of three entities of a type two may fail, but if
    // none has a main controller left, the step fails.
    for (::TypeAlias type : strictness == Strict ? types : std::vector<::TypeAlias>())
        if (std::ranges::none_of(dimension->GetEntitiesByType(type), isAwake))
            throw Error("None of the entities of the type {} could wake.", type);
}

void InitOrCreate::PerformState() {
    const std::vector<Ref<Entity>>& existing = Dimension::Current()->GetEntitiesByType(type);
    Ref<MainController> controller =
        existing.empty() ? ECF::CreateWithNewEntity(type) : MainControllerOf(*Ref(existing.front()));
    // Awaits the controller directly and not through Wake, so an error is not swallowed and the
    // controller not disabled on the way.
    Await(controller->Initialize());
}

void DisableAllControllersInDimension::Enter(SequenceSSM& machine) {
    for (const Ref<MainController>& controller :
         Shell::GetDimension(dimensionName)->Bindings()->GetAllMainControllers())
        EntityDisableUtility::DisableMain(*controller);
    machine.StateCompleted(*this);
}

void DisableMainControllersForEntityTypes::Enter(SequenceSSM& machine) {
    // Without a dimension the list is empty and the step completes at once.
    for (::TypeAlias type : dimension ? types : std::vector<::TypeAlias>()) {
        // A copy, because destroying entities below may change the dimension's own list. The
        // reverse order holds within a type; the types themselves go in the order given.
        std::vector<Ref<Entity>> entities = dimension->GetEntitiesByType(type);
        for (const Ref<Entity>& entity : entities | std::views::reverse) {
            // Looks for an existing controller, so that none is made just to be disabled. An
            // entity without one can still be destroyed below.
            if (Ref<MainController> controller = ExistingMainController(*entity))
                EntityDisableUtility::DisableMain(*controller);
            if (destroyEntities) dimension->DestroyEntity(*entity);
        }
    }
    machine.StateCompleted(*this);
}
