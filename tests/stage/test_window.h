#pragma once
#include "engine/base/math.h"

// One window for all tests in a row that want this size; off screen, unless SDL_VIDEODRIVER says otherwise.
// Another size is another window, and the old one's graphics context is lost.
void OpenTestWindow(ivec2 size);
