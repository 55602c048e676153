/*
 * Asks the navigation sources of the scene where they send people, searches a path from the start
 * to each of those points, and lists the destinations of which too few points are reached.
 */
#include "world/navigation_check.h"

#include <algorithm>

#include "engine/world/navigation.h"

NavigationDestination NavigationExtensions::PointDestination(SceneObject& point) {
    return {point, {point.World().position}};
}

std::vector<std::string> NavMeshValidator::ValidateNavMesh(vec3 start) {
    constexpr float SampleArea = 0.5f;
    auto isReached = [start](vec3 point) {
        // A path that leads only part of the way does not count.
        return SampleNavMesh(point, SampleArea, 0xFFFF) &&
               NavMesh::FindPath(start, point, 0xFFFF).status == PathStatus::Complete;
    };
    std::vector<std::string> missed;
    for (const Ref<SceneObject>& root : SceneObject::Roots())
        for (const Weak<INavigationSource>& source : root->Below<INavigationSource>(false))
            for (const auto& [from, points, threshold] : source->Destination()) {
                auto reached = std::ranges::count_if(points, isReached);
                // Of 4 points at a threshold of 0.5, 2 will do; a destination without points
                // passes.
                if (float(reached) >= threshold * float(points.size())) continue;
                vec3 at = from->World().position;
                missed.push_back(fmt::format("{} {} at {:.1f}, {:.1f}, {:.1f}", source->NavigationName(), from->Name(),
                                             at.x, at.y, at.z));
            }
    return missed;
}
