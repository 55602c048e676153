#pragma once
#include "engine/base/math.h"
#include "engine/draw/gpu.h"

// Where the sun reaches: a depth map seen from it.
//
// It covers more ground than the camera sees and stays in place while it moves inside. Its texels keep their places on
// the ground, so that shadows never crawl.
class SunMap {
public:
    explicit SunMap(int side);  // pixels

    // Makes sure that all that stands on the ground within the view is covered. True when the map has moved.
    bool Cover(const mat4& cameraView);
    const mat4& View() const { return view; }    // from the world to the map, -1..1
    const mat4& ToMap() const { return toMap; }  // the same in 0..1
    float PixelsPerUnit() const { return 1 / texel; }
    const Gpu::Target& Target() const { return target; }

private:
    Gpu::Target target;
    float side;
    vec2 low{0};      // the corner of what is covered
    float texel = 0;  // units of the world
    mat4 view{1}, toMap{1};
};
