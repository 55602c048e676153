#pragma once
#include "engine/content/content.h"

// How a surface takes the light. Shared: a change shows on all its users; `Copy` makes one of its own.
class Material : public Asset {
public:
    Color tintColor = White;                    // multiplies; alpha below 1 is see-through
    float saturation = 1;                       // 0 is grey
    float brightness = 0;                       // of the shade: -1 takes it away
    float fogYStartPos = -90, fogHeight = -20;  // full up to the start, gone this much higher; 0 or less: no fog
    Color fogColor{185 / 255.f, 216 / 255.f, 176 / 255.f, 1};
    FIELDS(tintColor, saturation, brightness, fogYStartPos, fogHeight, fogColor);

    bool SeeThrough() const { return tintColor.a < 1; }
};
