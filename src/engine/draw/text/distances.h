#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/math.h"

// What the atlas keeps of a letter: for each pixel its way to the outline, `reach` pixels long at most. 128 lies on the
// outline, 255 deep inside. `cover` says how much of a pixel the letter fills; the result is `reach` wider on each
// side.
std::vector<uint8_t> DistancesToOutline(ivec2 size, const uint8_t* cover, int pitch, int reach);
