#pragma once
#include <string_view>

#include "engine/base/math.h"

// The one sun of the world. It never moves: the hour only changes the colours of what it shines on.
constexpr vec3 toSun{0.40f, 1.35f, 0.80f};  // not of length 1

// The same for shaders, with what its shade takes from a colour.
constexpr std::string_view lightShader = R"(
const vec3 sun = vec3(0.40, 1.35, 0.80) / 1.6194;
const vec3 taken = 1 - vec3(183, 177, 203) / 255;

// How much of the sun reaches a point, softly: the mean of some places around it.
float Sun(sampler2DShadow map, vec3 at, int places) {
    float sum = 0, texel = 1.0 / textureSize(map, 0).x;
    for (int y = 0; y < places; y++)
        for (int x = 0; x < places; x++) sum += texture(map, at + vec3(vec2(x, y) - (places - 1) * 0.5, 0) * texel);
    return sum / (places * places);
}
)";
