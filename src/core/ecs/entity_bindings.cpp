/*
 * Keeps the running game's links between an entity and its controllers and scene object. A call
 * goes from the entity's dimension name to that dimension's table, and from there to the record
 * under the entity's number. The record counts only if it points back to the very same entity
 * object. Linking makes the record on demand; unlinking empties one part of it and drops the
 * record once nothing is left. The scene object carries the entity's id in turn, so linking and
 * unlinking must change both sides.
 */
#include "core/ecs/entity_bindings.h"

#include <algorithm>

#include "core/ecs/dimension.h"
#include "core/ecs/ecf.h"
#include "core/ecs/main_controller.h"
#include "core/scene/scene_object_links.h"
#include "core/shell.h"
#include "core/util/world_object_extensions.h"
#include "engine/base/log.h"

namespace {

// Null when the dimension does not exist. `FindPresenters` takes that as "nothing linked";
// `PresentersOf` has ruled it out before it gets here.
EntityBindings* BindingsOf(const Entity& entity) {
    Ref<Dimension> dimension = Shell::GetDimension(entity.DimensionName());
    return dimension ? dimension->Bindings().Get() : nullptr;
}

// Made for the first link. An entity that has left its dimension gets none any more: nobody would take them apart.
EntityPresenters& PresentersOf(const Entity& entity) {
    // Compares the object, not just the number: a clone keeps the number of its original and would
    // otherwise write into the original's record.
    if (entity.EntityId().Entity().Get() != &entity)
        throw Error("Nothing can be linked to {}: no dimension holds it.", entity.ToString());
    // The index makes an empty record for the first link. Setting `entity` is what lets
    // `FindPresenters` accept the record later.
    EntityPresenters& presenters = BindingsOf(entity)->presenters[entity.Guid()];
    presenters.entity = entity;
    return presenters;
}

using Presenters = std::unordered_map<int32_t, EntityPresenters>;
std::optional<Presenters::iterator> FindPresenters(const Entity& entity) {
    EntityBindings* bindings = BindingsOf(entity);
    if (!bindings) return {};
    auto found = bindings->presenters.find(entity.Guid());
    // A clone with the same number does find the record here, but the record names another object,
    // so the clone counts as having nothing.
    if (found == bindings->presenters.end() || found->second.entity.Get() != &entity) return {};
    return found;
}

// Takes out one of the links, and forgets the entity with the last.
template <class Link>
Link Unlink(const Entity& entity, Link EntityPresenters::*link) {
    auto found = FindPresenters(entity);
    if (!found) return {};
    EntityPresenters& presenters = (*found)->second;
    // Moved out before the record can be erased, so the caller still gets the old value. With a
    // main controller and two further ones, unlinking the further ones keeps the record; unlinking
    // the main one then erases it.
    Link ending = std::exchange(presenters.*link, {});
    if (!presenters.worldObject && !presenters.mainController && presenters.otherControllers.empty())
        BindingsOf(entity)->presenters.erase(*found);
    return ending;
}

}  // namespace

// The pointer leads into the table. Other records may come and go, as an `unordered_map` does not
// move its elements, but it dangles once this entity's last link is taken out.
const EntityPresenters* ExistingPresenters(const Entity& entity) {
    auto found = FindPresenters(entity);
    return found ? &(*found)->second : nullptr;
}

std::vector<Ref<MainController>> EntityBindings::GetAllMainControllers() const {
    std::vector<Ref<MainController>> all;
    for (const auto& [number, presenter] : presenters)
        if (presenter.mainController) all.push_back(presenter.mainController);
    // The hash map has no dependable order; sorting by number makes the result repeatable. The
    // list is a copy, so links may change while a caller walks it.
    std::ranges::sort(all, {}, [](const Ref<MainController>& controller) { return controller->Entity().Guid(); });
    return all;
}

// ---- main controller

Ref<MainController> MainControllerOf(Entity& entity) {
    // Asks for an existing one first, so repeated calls share one controller. When none can be
    // made nothing is stored, and the next call tries again.
    if (Ref<MainController> existing = ExistingMainController(entity)) return existing;
    Ref<MainController> made = ECF::CreateMainController(entity);
    if (made) LinkMainController(made);
    return made;
}

// Only looks and never makes one, so `Entity::Disable` can ask without giving a controller to an
// entity that had none.
Ref<MainController> ExistingMainController(const Entity& entity) {
    const EntityPresenters* presenters = ExistingPresenters(entity);
    return presenters ? presenters->mainController : nullptr;
}

bool LinkMainController(const Ref<MainController>& controller) {
    // A reference into the record: the assignment below writes straight to the table. Throws when
    // no dimension holds the entity.
    Ref<MainController>& linked = PresentersOf(controller->Entity()).mainController;
    if (linked) {
        Log::Error("Уже есть IMainController для сущности {}", controller->Entity().ToString());
        return false;
    }
    linked = controller;
    return true;
}

// The reference that `Unlink` returns is dropped at once, so the controller ends here unless
// somebody else still holds it.
void UnlinkMainController(const Entity& entity) { Unlink(entity, &EntityPresenters::mainController); }

void LogWrongMainController(const Entity& entity, std::string_view wanted, const MainController& found) {
    Log::Error("Главный контроллер для {} не является типом {} , он является типом {}", entity.ToString(), wanted,
               TypeName(typeid(found)));
}

// ---- further controllers

std::vector<Ref<IEntityController>> GetAllControllersExceptMain(const Entity& entity) {
    const EntityPresenters* presenters = ExistingPresenters(entity);
    // A copy, so the caller can sort it or walk it while the table's own list changes.
    return presenters ? presenters->otherControllers : std::vector<Ref<IEntityController>>();
}

Ref<IEntityController> GetExistingController(const Entity& entity, TypeAlias alias) {
    if (const EntityPresenters* presenters = ExistingPresenters(entity))
        for (const Ref<IEntityController>& controller : presenters->otherControllers)
            if (controller->TypeAlias() == alias) return controller;
    return nullptr;
}

Ref<IEntityController> GetOrCreateController(Entity& entity, TypeAlias alias) {
    if (Ref<IEntityController> existing = GetExistingController(entity, alias)) return existing;
    Ref<IEntityController> made = ECF::CreateController(entity, alias);
    LinkController(made);
    return made;
}

bool LinkController(const Ref<IEntityController>& controller) {
    // A main controller goes to its own slot, so callers can pass in either kind.
    if (auto main = As<MainController>(controller)) return LinkMainController(main);
    auto& linked = PresentersOf(controller->Entity()).otherControllers;
    for (const Ref<IEntityController>& other : linked) {
        // Compares the exact classes: a second controller of class A is refused, but one of a
        // class derived from A may stand beside it.
        if (typeid(*other) != typeid(*controller)) continue;
        Log::Error("Контроллер типа {} уже есть на Entity {}", TypeName(typeid(*other)),
                   controller->Entity().ToString());
        return false;
    }
    linked.push_back(controller);
    return true;
}

void UnlinkAllControllersExceptMain(const Entity& entity) { Unlink(entity, &EntityPresenters::otherControllers); }

// ---- scene object

Weak<SceneObject> WorldObjectOf(const Entity& entity) {
    const EntityPresenters* presenters = ExistingPresenters(entity);
    return presenters ? presenters->worldObject : nullptr;
}

bool LinkWorldObject(Entity& entity, SceneObject& object) {
    Weak<SceneObject>& linked = PresentersOf(entity).worldObject;
    if (linked) {
        Log::Error("{} – уже связан с {}, пытаемся связать с {}", entity.ToString(), linked->Name(), object.Name());
        return false;
    }
    // Written only after the check above, so an object that is refused keeps the id it had.
    WorldObjectExtensions::GetOrAddComponent<SceneObjectId>(object)->eId = entity.EntityId();
    linked = object;
    return true;
}

bool LinkToExistingSceneObject(Entity& entity) {
    auto link = entity.GetComponent<SceneObjectLinkComponent>();
    if (!link) {
        Log::Error("Нет SceneObjectLinkComponent в конфиге {}", entity.ToString());
        return false;
    }
    // Goes from the number in the component to the behaviour found under it, and links the object
    // which that behaviour sits on. When either step finds nothing, it logs and links nothing.
    int id = link->SceneObjectId();
    Weak<SceneObjectLinkBehaviour> found = SceneObjectsLinkController::Instance()->FindSceneObject(id);
    if (!found) {
        Log::Error("Нет объекта в сцене с id = {} для {}", id, entity.ToString());
        return false;
    }
    return LinkWorldObject(entity, found->Owner());
}

void UnlinkWorldObject(const Entity& entity) {
    // `Unlink` hands back the object it took out, which is needed to clear the id on the other
    // side. Without an object, or without a `SceneObjectId` on it, there is nothing to clear.
    Weak<SceneObject> object = Unlink(entity, &EntityPresenters::worldObject);
    if (Weak<SceneObjectId> id = object ? object->Get<SceneObjectId>() : nullptr) id->eId = {};
}
