#include "agents/rect_areas.h"

#include "engine/base/random.h"
#include "engine/world/navigation.h"

vec3 RectAreas::RandomPointInsideRect(const HeightRect& rect) const {
    float x = Chance().Float(0, rect.size.x), z = Chance().Float(0, rect.size.y);
    return Owner().World().position + vec3(rect.position.x + x, rect.height, rect.position.y + z);
}

RectAreas::Point RectAreas::RandomPointInsideAnyRect() const {
    size_t index = size_t(Chance().Int(0, int(rects.size())));
    return {RandomPointInsideRect(rects.at(index)), index};
}

std::optional<RectAreas::Point> RectAreas::RandomPointOnMesh() const {
    for (int tries = 0; tries < 1000; tries++) {
        Point point = RandomPointInsideAnyRect();
        if (SampleNavMesh(point.position, 0.2f, 1)) return point;
    }
    return {};
}
