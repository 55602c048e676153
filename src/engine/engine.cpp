#include "engine/engine.h"

#include "engine/content/register.h"
#include "engine/sound/sound.h"
#include "engine/sound/sound_emitter.h"
#include "engine/world/world.h"

void Engine::RegisterTypes() {
    Register<Sound>();
    Register<SoundEmitter>();
    World::RegisterTypes();
}
