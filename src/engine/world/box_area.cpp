/*
 * Adds up the absolute axes, so turned or mirrored boxes are still enclosed.
 */
#include "engine/world/box_area.h"

Bounds BoxArea::WorldBounds() const {
    const mat4& world = Owner().WorldMatrix();
    vec3 reach{0};
    for (int axis = 0; axis < 3; axis++) reach += glm::abs(vec3(world[axis])) * size[axis];
    return {vec3(world * vec4(center, 1)), reach};
}
