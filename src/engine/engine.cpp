#include "engine/engine.h"

#include "engine/sound/sounds.h"
#include "engine/world/world.h"

void Engine::RegisterTypes() {
    Sounds::RegisterTypes();
    World::RegisterTypes();
}
