/*
 * Finds the running area that a ray meets first. Areas are listed only while enabled; `Under` asks
 * each for its distance and keeps the least.
 */
#include "engine/world/click_area.h"

#include "engine/world/running_list.h"

namespace {
RunningList<ClickArea> running;
}

void ClickArea::OnEnable() { running.Add(*this); }
void ClickArea::OnDisable() { running.Remove(*this); }

Weak<SceneObject> ClickArea::Under(const Ray& ray) {
    Weak<SceneObject> nearest;
    float least = std::numeric_limits<float>::max();
    running.Each([&](const ClickArea& area) {
        std::optional<float> distance = area.DistanceOn(ray);
        // Of equal distances the first found stays.
        if (!distance || *distance >= least) return;
        least = *distance;
        nearest = area.Owner();
    });
    return nearest;
}

// Where the ray enters the box, in lengths of its direction.
std::optional<float> ClickArea::DistanceOn(const Ray& ray) const {
    // The direction goes into the box's frame without being normalised, so distances compare
    // between objects of different scale.
    mat4 toBox = glm::inverse(Owner().WorldMatrix());
    vec3 from = vec3(toBox * vec4(ray.origin, 1)) - center, way = toBox * vec4(ray.direction, 0);
    // Starting at 0 drops boxes behind the ray; from inside a box the distance is 0.
    float enters = 0, leaves = std::numeric_limits<float>::max();
    for (int axis = 0; axis < 3; axis++) {
        float half = size[axis] * 0.5f;
        // Parallel to these two sides: the ray misses unless it already runs between them.
        if (std::abs(way[axis]) < 1e-9f) {
            if (std::abs(from[axis]) > half) return {};
            continue;
        }
        float a = (-half - from[axis]) / way[axis], b = (half - from[axis]) / way[axis];
        enters = std::max(enters, std::min(a, b));
        leaves = std::min(leaves, std::max(a, b));
    }
    if (enters > leaves) return {};
    return enters;
}
