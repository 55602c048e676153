#pragma once
#include "engine/scene/scene_object.h"
#include "engine/world/shape.h"

// A box in the frame of its object.
class BoxArea : public Behaviour {
public:
    vec3 center{0}, size{1};
    FIELDS(center, size);
    Bounds WorldBounds() const;  // the box around it along the world's axes
};
