#pragma once
#include "engine/scene/scene_object.h"

// Where a room, a queue or a piece of equipment sends people.
struct NavigationDestination {
    Weak<SceneObject> from;
    std::vector<vec3> points;
    float threshold = 1;  // the share of the points that must lie on the navigation mesh
};
using NavigationDestinations = std::vector<NavigationDestination>;

// Every place that people are sent to must be reachable. Whoever names some implements this, and the check finds him.
class INavigationSource {
public:
    virtual std::string NavigationName() const = 0;
    virtual NavigationDestinations Destination() const = 0;

protected:
    ~INavigationSource() = default;
};

namespace NavigationExtensions {
NavigationDestination PointDestination(SceneObject& point);
}

namespace NavMeshValidator {
// Where nobody gets who starts from there, in the scene as it stands: "Stove Approach0 at 1, 0, 2"; empty when all is
// well.
std::vector<std::string> ValidateNavMesh(vec3 start);
}  // namespace NavMeshValidator
