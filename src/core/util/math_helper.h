#pragma once
#include <algorithm>
#include <cmath>

#include "engine/base/math.h"

namespace MathHelper {

// The area of a box's largest face.
inline float TwoDimensionFakeVolume(vec3 size) { return std::max({size.x * size.y, size.y * size.z, size.z * size.x}); }

// 1.25 is 25 %; halves go to the even number.
inline int PercentageFromFactor(float factor) { return ToInt(std::nearbyint((factor - 1) * 100)); }

// Sorts points by their distance from the origin, the nearest first.
struct DistanceComparer {
    template <class Point>
    bool operator()(const Point& a, const Point& b) const {
        return glm::dot(a, a) < glm::dot(b, b);
    }
};

}  // namespace MathHelper
