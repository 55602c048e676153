#pragma once
#include <string_view>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

using glm::ivec2;
using glm::mat4;
using glm::quat;
using glm::vec2;
using glm::vec3;
using glm::vec4;

// Red, green, blue, opacity, each 0..1; "#RRGGBB" or "#RRGGBBAA" in content.
using Color = vec4;
constexpr Color White{1, 1, 1, 1};
bool ReadColor(std::string_view text, Color& color);  // false when it is none

// A rectangle; x and y are its lower left corner.
struct Box {
    float x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Box&) const = default;
};

struct Pose {
    vec3 position{0};
    quat rotation{1, 0, 0, 0};
};

// Degrees about x, y and z; y turns last, as a head looks around.
quat Turn(vec3 degrees);
vec3 Degrees(quat rotation);

// Whole part of a float, kept inside int32; 0 for "not a number".
int32_t ToInt(double value);
int64_t ToInt64(double value);
