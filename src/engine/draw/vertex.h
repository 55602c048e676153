#pragma once
#include "engine/base/math.h"

// A corner of what the interface draws.
struct Vertex {
    vec2 position;  // in units, around the pivot
    Color color;
};
