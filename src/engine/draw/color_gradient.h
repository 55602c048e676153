#pragma once
#include <algorithm>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/math.h"

// Colours along a way from 0 to 1, in rising order; between two of them they blend.
struct ColorGradient {
    std::vector<std::pair<float, Color>> stops;
    FIELDS(stops);

    Color At(float t) const {
        if (stops.empty()) return White;
        auto next = std::find_if(stops.begin(), stops.end(), [&](auto& stop) { return stop.first >= t; });
        if (next == stops.end()) return stops.back().second;
        if (next == stops.begin() || next->first == t) return next->second;
        const auto& before = next[-1];
        return glm::mix(before.second, next->second, (t - before.first) / (next->first - before.first));
    }
};
