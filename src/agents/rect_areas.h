#pragma once
#include <optional>
#include <vector>

#include "engine/scene/scene_object.h"

// A rectangle on the ground, measured from the object that has it.
struct HeightRect {
    vec2 position{0}, size{0};  // x and z: its lower corner, and how far it reaches
    float height = 0;
    FIELDS(position, size, height);
};

// Ground where somebody may stand anywhere, furniture apart.
class RectAreas : public Behaviour {
public:
    std::vector<HeightRect> rects;
    FIELDS(rects);

    struct Point {
        vec3 position;
        size_t rect;  // which one it lies in
    };
    Point RandomPointInsideAnyRect() const;
    std::optional<Point> RandomPointOnMesh() const;  // where one can walk; none when chance finds none

private:
    vec3 RandomPointInsideRect(const HeightRect& rect) const;
};
