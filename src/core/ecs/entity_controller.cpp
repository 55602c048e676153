/*
 * Gives controllers their defaults: an initialization that finishes at once, and the scene object
 * from the entity's links.
 */
#include "core/ecs/entity_controller.h"

#include "core/ecs/entity_bindings.h"
#include "engine/flow/task.h"

Task<> IEntityController::Initialize() { co_return; }

Weak<SceneObject> EntityController::WorldObject() const { return WorldObjectOf(Entity()); }
