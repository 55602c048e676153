#pragma once
#include <string_view>

#include "engine/base/math.h"

// The one sun of the world. It never moves: the hour only changes the colours of what it shines on.
constexpr vec3 toSun{0.40f, 1.35f, 0.80f};  // not of length 1

// The same for shaders, with what its shade takes from a colour.
constexpr std::string_view lightShader = R"(
const vec3 sun = vec3(0.40, 1.35, 0.80) / 1.6194;
const vec3 taken = 1 - vec3(183, 177, 203) / 255;

// How much of the sun reaches a point, softly: the mean of three by three looks at the map. As each mixes the texels
// around it, four at the right places see the same.
float SoftSun(sampler2DShadow map, vec3 at) {
    vec2 size = textureSize(map, 0), place = at.xy * size - 0.5, part = fract(place), corner = place - part + 0.5;
    vec2 low = (corner - 1 + 1 / (2 - part)) / size, high = (corner + 1 + part / (1 + part)) / size;
    vec4 sun = vec4(texture(map, vec3(low, at.z)), texture(map, vec3(high.x, low.y, at.z)),
                    texture(map, vec3(low.x, high.y, at.z)), texture(map, vec3(high, at.z)));
    vec2 lows = 2 - part, highs = 1 + part;
    return dot(sun, vec4(lows.x * lows.y, highs.x * lows.y, lows.x * highs.y, highs.x * highs.y)) / 9;
}
)";
