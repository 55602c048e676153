/*
 * Turns a type alias into a controller and gives it its entity. CreateMainController reads the
 * alias from the entity, while CreateController takes it from the caller. The two functions that
 * start from a type find or make the entity first and then ask MainControllerOf for its
 * controller.
 */
#include "core/ecs/ecf.h"

#include "core/ecs/core_components.h"
#include "core/ecs/entity_bindings.h"
#include "engine/base/log.h"

Ref<MainController> ECF::CreateMainController(Entity& entity) {
    if (entity.Type() == TypeAlias::None)
        throw Error("Невозможно создать IMainController, не указан тип для {}", entity.ToString());
    auto made = CastTo<MainController>(TypeUtilities::GetTypeAliasInstance(entity.Type()));
    // A missing class is logged and null returned, so the caller must check. CreateController
    // throws in the same case.
    if (made) made->SetEntity(Ref(entity));
    else Log::Error("Нет контроллера в фабрике для {}", entity.ToString());
    return made;
}

Ref<IEntityController> ECF::CreateController(Entity& entity, TypeAlias alias) {
    auto made = CastTo<IEntityController>(TypeUtilities::GetTypeAliasInstance(alias));
    if (!made) throw Error("There is no controller behind {}. Register its class.", alias);
    made->SetEntity(Ref(entity));
    return made;
}

Ref<MainController> ECF::CreateWithNewEntity(TypeAlias type, Ref<Dimension> dimension) {
    if (!dimension) dimension = Dimension::Current();
    Ref<Entity> entity = Make<Entity>();
    // The type goes on before the entity enters the dimension, where entities are looked up by
    // type.
    entity->AddOrReplace(Make<TypeComponent>(type));
    dimension->AddEntity(entity);
    return MainControllerOf(*entity);
}

Ref<MainController> ECF::CreateWithExistingOrNewEntity(TypeAlias type, Ref<Dimension> dimension) {
    if (!dimension) dimension = Dimension::Current();
    const std::vector<Ref<Entity>>& existing = dimension->GetEntitiesByType(type);
    if (existing.empty()) return CreateWithNewEntity(type, dimension);
    // The copied Ref keeps the entity alive during the call, even if the dimension's list changes
    // meanwhile.
    if (existing.size() == 1) return MainControllerOf(*Ref(existing.front()));
    // With two or more there is no telling which one is meant, so none is picked.
    throw Error(
        "Существует {} сущностей типа {} в {}. Для операции CreateWithExistingOrNewEntity сущность должна быть "
        "или одна, или не существовать вовсе",
        existing.size(), type, dimension->ToString());
}
