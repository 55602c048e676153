/*
 * Takes entities out of play. An entity with a main controller leaves that to the controller;
 * otherwise `Entity::Disable` announces the end, disables the further controllers and removes the
 * entity from its dimension.
 */
#include "core/ecs/entity_disable_utility.h"

#include <algorithm>

#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_streams.h"
#include "core/ecs/main_controller.h"
#include "core/shell.h"
#include "engine/base/log.h"

void EntityDisableUtility::DisableMain(MainController& controller) {
    // Holds the controller through both calls, even if its link is taken out during the first.
    Ref<MainController> alive(controller);
    Guard("disabling a controller", std::source_location::current(), [&] { controller.Disable(); });
    // The qualified name calls the base version, not the override. It can be the second run, so
    // the base version must bear being repeated.
    controller.MainController::Disable();  // in case it threw before it got there
}

void EntityDisableUtility::DisableControllersExceptMain(Entity& entity) {
    std::vector<Ref<IEntityController>> controllers = GetAllControllersExceptMain(entity);
    // An `EntityBehaviour` with 98 goes before an `EntityController` with 50.
    std::ranges::stable_sort(controllers, std::greater(), [](const auto& one) { return one->DisablePriority(); });
    for (const Ref<IEntityController>& controller : controllers)  // one that fails must not keep the others
        Guard("disabling a controller", std::source_location::current(), [&] { controller->Disable(); });
    entity.SetInPlay(false);
    // Unlinked only now, so that controllers can still find each other while they are disabled.
    UnlinkAllControllersExceptMain(entity);
}

void EntityDisableUtility::DestroyEntity(Entity& entity) {
    if (Ref<Dimension> dimension = Shell::GetDimension(entity.DimensionName())) dimension->DestroyEntity(entity);
}

void EntityDisableUtility::DisableAndDestroy(MainController& controller) {
    // Holds the entity, which is still needed after its controller is disabled.
    Ref<Entity> entity(controller.Entity());
    DisableMain(controller);
    DestroyEntity(*entity);
}

void Entity::Disable() {
    if (Ref<MainController> main = ExistingMainController(*this)) return EntityDisableUtility::DisableMain(*main);
    PublishPreDestroy(*this);
    EntityDisableUtility::DisableControllersExceptMain(*this);
    EntityDisableUtility::DestroyEntity(*this);
}
