#include "world/navigation_check.h"

#include "engine/base/log.h"
#include "engine/world/navigation.h"

NavigationDestination NavigationExtensions::PointDestination(SceneObject& point) {
    return {point, {point.World().position}};
}

std::vector<std::string> NavMeshValidator::ValidateNavMesh() {
    constexpr float SampleArea = 0.5f;
    std::vector<std::string> missed;
    for (const Ref<SceneObject>& root : SceneObject::Roots())
        for (const Weak<INavigationSource>& source : root->Below<INavigationSource>(false))
            for (const NavigationDestination& to : source->Destination()) {
                auto onMesh = std::ranges::count_if(
                    to.points, [&](vec3 point) { return SampleNavMesh(point, SampleArea, 0xFFFF).has_value(); });
                if (size_t(onMesh) == to.points.size() || float(onMesh) >= to.threshold * float(to.points.size()))
                    continue;
                vec3 at = to.from->World().position;
                missed.push_back(fmt::format("{} {} at {:.1f}, {:.1f}, {:.1f}", source->NavigationName(),
                                             to.from->Name(), at.x, at.y, at.z));
            }
    return missed;
}
