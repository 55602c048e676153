#pragma once
#include <optional>
#include <vector>

#include "agents/spawn_points.h"

// A rectangle on the ground, measured from the object that has it.
struct HeightRect {
    vec2 position{0}, size{0};  // x and z: its lower corner, and how far it reaches
    float height = 0;
    bool outdoors = false;
    FIELDS(position, size, height, outdoors);
};

// Ground where somebody may stand anywhere, furniture apart.
class RectAreas : public Behaviour {
public:
    std::vector<HeightRect> rects;
    FIELDS(rects);

    PointInfo RandomPointInsideAnyRect() const;
    std::optional<PointInfo> RandomPointOnMesh() const;  // where one can walk; none when chance finds none
    NavigationDestination Destinations() const;          // a hundred; furniture may take a fifth of the ground
};
