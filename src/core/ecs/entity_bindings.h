#pragma once
#include <unordered_map>
#include <vector>

#include "core/ecs/entity.h"

class IEntityController;
class MainController;
class SceneObject;

// What an entity has in the running game.
struct EntityPresenters {
    Weak<const Entity> entity;      // an entity of an earlier game may have the same number
    Weak<SceneObject> worldObject;  // the scene owns it
    Ref<MainController> mainController;
    std::vector<Ref<IEntityController>> otherControllers;  // one of each class, in the order they were linked
};

// The same for all entities of a dimension, by number. Owns their controllers.
class EntityBindings : public Object {
public:
    std::unordered_map<int32_t, EntityPresenters> presenters;
    std::vector<Ref<MainController>> GetAllMainControllers() const;  // by the number of their entities
};

// The functions below find the entity's dimension themselves. To link a second one where there can be but one is
// refused with a logged error: the first stays.

const EntityPresenters* ExistingPresenters(const Entity& entity);  // null for an entity that has nothing

// Main controller: made when first asked for; none without a class for the entity's type.
Ref<MainController> MainControllerOf(Entity& entity);
template <class T>
Ref<T> MainControllerOf(Entity& entity);  // none, and a logged error, when it is of another class
Ref<MainController> ExistingMainController(const Entity& entity);
bool LinkMainController(const Ref<MainController>& controller);
void UnlinkMainController(const Entity& entity);

// Further controllers
std::vector<Ref<IEntityController>> GetAllControllersExceptMain(const Entity& entity);
Ref<IEntityController> GetExistingController(const Entity& entity, TypeAlias alias);
template <class T>
Ref<T> GetExistingController(const Entity& entity);  // a derived class counts
Ref<IEntityController> GetOrCreateController(Entity& entity, TypeAlias alias);
template <HasTypeAlias T>
Ref<T> GetOrCreateController(Entity& entity);
bool LinkController(const Ref<IEntityController>& controller);
void UnlinkAllControllersExceptMain(const Entity& entity);

// Scene object
Weak<SceneObject> WorldObjectOf(const Entity& entity);
bool LinkWorldObject(Entity& entity, SceneObject& object);
bool LinkToExistingSceneObject(Entity& entity);  // the one that its `SceneObjectLinkComponent` names
void UnlinkWorldObject(const Entity& entity);

// ---- details

void LogWrongMainController(const Entity& entity, std::string_view wanted, const MainController& found);

template <class T>
Ref<T> MainControllerOf(Entity& entity) {
    Ref<MainController> found = MainControllerOf(entity);
    Ref<T> cast = As<T>(found);
    if (found && !cast) LogWrongMainController(entity, TypeName<T>(), *found);
    return cast;
}

template <class T>
Ref<T> GetExistingController(const Entity& entity) {
    if (const EntityPresenters* presenters = ExistingPresenters(entity))
        for (const Ref<IEntityController>& controller : presenters->otherControllers)
            if (Ref<T> found = As<T>(controller)) return found;
    return nullptr;
}

template <HasTypeAlias T>
Ref<T> GetOrCreateController(Entity& entity) {
    return As<T>(GetOrCreateController(entity, T::ClassAlias));
}
