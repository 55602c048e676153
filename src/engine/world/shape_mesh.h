#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/world/shape.h"

// One corner of a triangle, as the world's shaders read it.
struct ShapeVertex {
    vec3 position;
    uint32_t normal;   // three numbers of 10 bits
    uint8_t color[4];  // the last one: how much of it is there, if its material is see-through
    uint16_t part;     // which of the model's parts moves it
    uint16_t named;    // 0: `color`; n: the colour n - 1 that the renderer gives
};

struct ShapeMesh {
    std::vector<ShapeVertex> vertices;
    std::vector<uint32_t> indices;  // clockwise as seen from outside
};

// How the corners of one shape look beside where they are.
struct ShapePaint {
    Color color{1};
    int part = 0, named = 0;
};

// Adds the shape's triangles. Its roundness is what `pixelsPerUnit` can show: 20 sides at most, 4 for a
// button far away; what would be no pixel wide is left out.
void AddShape(const Shape& shape, const ShapePaint& paint, float pixelsPerUnit, ShapeMesh& mesh);
