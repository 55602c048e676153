/*
 * Converts between angles and rotations, reads colors from text, and narrows doubles to integers
 * without leaving their range.
 */
#include "engine/base/math.h"

#include <algorithm>
#include <cmath>
#include <limits>

quat Turn(vec3 degrees) {
    // The rightmost factor acts first: roll about z, then pitch about x, then yaw about y. Degrees
    // relies on this order to take the matrix apart.
    vec3 turn = glm::radians(degrees);
    return glm::angleAxis(turn.y, vec3(0, 1, 0)) * glm::angleAxis(turn.x, vec3(1, 0, 0)) *
           glm::angleAxis(turn.z, vec3(0, 0, 1));
}

vec3 Degrees(quat rotation) {
    glm::mat3 m = glm::mat3_cast(rotation);  // m[column][row]
    // Rounding can push the element slightly past 1, where asin would give no number.
    float pitch = std::asin(std::clamp(-m[2][1], -1.0f, 1.0f));
    // Both arguments of the usual atan2 calls approach zero here, so yaw takes the whole turn and
    // roll is set to 0.
    if (std::abs(m[2][1]) > 0.99999f)  // looking straight up or down: yaw and roll are one
        return glm::degrees(vec3(pitch, std::atan2(-m[0][2], m[0][0]), 0));
    return glm::degrees(vec3(pitch, std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])));
}

namespace {
int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    return c >= 'A' && c <= 'F' ? c - 'A' + 10 : -1;
}
}  // namespace

bool ReadColor(std::string_view text, Color& color) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
    // Supplies opacity 1 for the short form. The color is overwritten even if a bad digit follows,
    // so use it only after true.
    color = White;
    for (size_t i = 1; i < text.size(); i += 2) {
        int high = HexDigit(text[i]), low = HexDigit(text[i + 1]);
        if (high < 0 || low < 0) return false;
        // Positions 1, 3, 5 and 7 give channels 0 to 3; "80" is 128 / 255, about 0.5.
        color[int(i / 2)] = float(high * 16 + low) / 255;
    }
    return true;
}

namespace {
template <class Int>
Int Saturated(double value) {
    if (std::isnan(value)) return 0;
    // The int64 maximum rounds up to 2^63 as a double, which no longer fits, hence >= and not >.
    if (value >= static_cast<double>(std::numeric_limits<Int>::max())) return std::numeric_limits<Int>::max();
    if (value <= static_cast<double>(std::numeric_limits<Int>::min())) return std::numeric_limits<Int>::min();
    return static_cast<Int>(value);
}
}  // namespace

int32_t ToInt(double value) { return Saturated<int32_t>(value); }
int64_t ToInt64(double value) { return Saturated<int64_t>(value); }
