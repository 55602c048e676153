/*
 * Multiplies each vertex colour by the gradient's colour at its place in the box, measured from
 * the middle.
 */
#include "ui/gradients.h"

#include "engine/draw/canvas_renderer.h"

void UIGradient::Modify(std::span<Vertex> vertices, const Box& box) {
    vec2 direction{std::cos(glm::radians(angle)), std::sin(glm::radians(angle))};
    if (!ignoreRatio) {
        // At 45 degrees in a box 200 by 100, x shrinks from 0.707 to 0.354 before the length is
        // made 1 again.
        direction.x *= box.height / box.width;
        float length = glm::length(direction);
        direction = length > 1e-5f ? direction / length : vec2(0);
    }
    for (Vertex& vertex : vertices) {
        vec2 at = (vertex.position - vec2(box.x, box.y)) / vec2(box.width, box.height) - 0.5f;
        vertex.color *= At(direction.y * at.x + direction.x * at.y + 0.5f);
    }
}
