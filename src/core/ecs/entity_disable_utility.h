#pragma once
#include "core/ecs/entity.h"

class MainController;

// `Entity::Disable` takes an entity out of play; these are the steps behind it.
namespace EntityDisableUtility {
void DisableMain(MainController& controller);       // also one whose own `Disable` throws
void DisableControllersExceptMain(Entity& entity);  // the highest priority first, equal ones as they were linked
void DestroyEntity(Entity& entity);                 // takes it out of its dimension
void DisableAndDestroy(MainController& controller);
}  // namespace EntityDisableUtility
