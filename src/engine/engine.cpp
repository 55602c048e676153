#include "engine/engine.h"

#include "engine/canvas/interface.h"
#include "engine/sound/sounds.h"
#include "engine/world/world.h"

void Engine::RegisterTypes() {
    Sounds::RegisterTypes();
    World::RegisterTypes();
    Interface::RegisterTypes();
}
