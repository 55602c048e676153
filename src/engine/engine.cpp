#include "engine/engine.h"

void Engine::RegisterTypes() {}
