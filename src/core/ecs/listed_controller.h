#pragma once
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_controller.h"

// A further controller that the entity can't do without, by its class or a base of it.
template <class T>
Ref<T> ListedController(const Entity& entity) {
    if (Ref<T> found = GetExistingController<T>(entity)) return found;
    throw Error("{} needs a {}: its blueprint names none in `initializedControllers`.", entity.ToString(),
                TypeName<T>());
}
