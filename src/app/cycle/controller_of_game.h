#pragma once
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "core/ecs/entity_bindings.h"

// One of a kind in the running game, whatever center it is in; none without a game, and until that has announced
// itself. `initializedControllers` in content/centers/GameInstance.json lists them all: a new one needs no other door.
template <class T>
Ref<T> ControllerOfGame() {
    return Game::GameInstanceController ? GetExistingController<T>(Game::GameInstanceController->Entity()) : nullptr;
}
