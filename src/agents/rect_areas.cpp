/*
 * Picks places inside flat rectangles that move with their owner. A raw random point is the base
 * of both other queries: one retries it until it lies on the navigation mesh, the other collects a
 * sample for a reachability check.
 */
#include "agents/rect_areas.h"

#include "core/util/collections.h"
#include "world/movement.h"

PointInfo RectAreas::RandomPointInsideAnyRect() const {
    HeightRect rect = RandomElement(rects);
    float x = Chance().Float(0, rect.size.x), z = Chance().Float(0, rect.size.y);
    // Only the owner's position is added. Owner at (10, 0, 20), rectangle corner (2, 3), height
    // 0.5 and offsets 1, 1 give (13, 0.5, 24).
    return {Owner().World().position + vec3(rect.position.x + x, rect.height, rect.position.y + z), rect.outdoors};
}

std::optional<PointInfo> RectAreas::RandomPointOnMesh() const {
    // The limit keeps a fully blocked area from looping forever.
    for (int tries = 0; tries < 1000; tries++) {
        PointInfo point = RandomPointInsideAnyRect();
        if (NavMeshSystem::PointIsOnNavMesh(point.position)) return point;
    }
    return {};
}

NavigationDestination RectAreas::Destinations() const {
    NavigationDestination sample{Owner(), {}, 0.8f};
    // These points are not tested against the mesh, so some may lie under furniture.
    for (int number = 0; number < 100; number++) sample.points.push_back(RandomPointInsideAnyRect().position);
    return sample;
}
