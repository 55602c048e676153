#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/world/box_area.h"

// Where people can walk: on floors, half a unit away from obstacles and edges. Both may come, go and move while the
// game runs; whoever asks next gets the answer for the scene as it stands.

// The Shapes of this object can be walked on.
class NavFloor : public Behaviour {
public:
    int area = 0;  // 0..15; an area mask holds the bits of the areas it allows
    FIELDS(area);

protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Nobody walks through this box.
class NavObstacle : public BoxArea {
protected:
    void OnEnable() override;
    void OnDisable() override;
};

ENUM(PathStatus, Complete, Partial, Invalid);
struct NavPath {
    PathStatus status = PathStatus::Invalid;
    std::vector<vec3> corners;  // from the start to the end; a partial one ends as near as one can get
    vec3 target{0};             // what was asked for
};

// The nearest point of the mesh that is truly within the radius.
std::optional<vec3> SampleNavMesh(vec3 point, float radius, uint16_t areaMask);

namespace NavMesh {
// Both ends may lie up to 2 units beside the mesh.
NavPath FindPath(vec3 from, vec3 to, uint16_t areaMask);
// For whoever has been walled in: the place beyond the wall that is nearest to him and from where one gets there. None
// when there is a way, or when it is the target that is closed.
std::optional<vec3> WayOut(vec3 from, vec3 to, uint16_t areaMask);
bool IsStraight(vec3 from, vec3 to, uint16_t areaMask);  // the way between two points of the mesh: no wall, no corner
int Version();  // of the scene as it stands; paths of an older one may lead through walls
}  // namespace NavMesh
