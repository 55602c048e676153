#pragma once
#include "core/ecs/dimension.h"
#include "core/ecs/main_controller.h"

// Makes controllers, by the class that stands for a type alias. Initializes none of them.
namespace ECF {

// For the entity's type, and given the entity. None, and a logged error, for a type without a class.
Ref<MainController> CreateMainController(Entity& entity);
Ref<IEntityController> CreateController(Entity& entity, TypeAlias alias);

// On an entity of that type, which is new, or the only one that there is. Without a dimension: in the current one.
Ref<MainController> CreateWithNewEntity(TypeAlias type, Ref<Dimension> dimension = {});
Ref<MainController> CreateWithExistingOrNewEntity(TypeAlias type, Ref<Dimension> dimension = {});

template <HasTypeAlias T>
Ref<T> CreateWithNewEntity(Ref<Dimension> dimension = {}) {
    return CastTo<T>(CreateWithNewEntity(T::ClassAlias, std::move(dimension)));
}
template <HasTypeAlias T>
Ref<T> CreateWithExistingOrNewEntity(Ref<Dimension> dimension = {}) {
    return CastTo<T>(CreateWithExistingOrNewEntity(T::ClassAlias, std::move(dimension)));
}

}  // namespace ECF
