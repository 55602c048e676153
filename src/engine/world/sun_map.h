#pragma once
#include "engine/base/math.h"
#include "engine/draw/gpu.h"

// Where the sun reaches: two depth maps seen from it, one of what stands and one of what moves.
//
// They cover more ground than the camera sees and stay in place while it moves inside, so that shadows neither crawl
// nor must be drawn again.
class SunMap {
public:
    static constexpr int side = 2048;
    SunMap();

    // Makes sure that all that stands on the ground within the view is covered. True when the maps have moved.
    bool Cover(const mat4& cameraView);
    const mat4& View() const { return view; }    // from the world to the maps, -1..1
    const mat4& ToMap() const { return toMap; }  // the same in 0..1
    float PixelsPerUnit() const { return 1 / texel; }

    Gpu::Target still, moving;

private:
    vec2 low{0};      // the corner of what is covered
    float texel = 0;  // units of the world
    mat4 view{1}, toMap{1};
};
