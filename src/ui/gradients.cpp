#include "ui/gradients.h"

#include "engine/draw/canvas_renderer.h"

Color ColorGradient::At(float t) const {
    if (stops.empty()) return White;
    for (size_t i = 0; i < stops.size(); i++) {
        if (t > stops[i].first) continue;
        if (i == 0) break;
        auto [before, from] = stops[i - 1];
        auto [after, to] = stops[i];
        return glm::mix(from, to, (t - before) / (after - before));
    }
    return t <= stops.front().first ? stops.front().second : stops.back().second;
}

void UIGradient::Modify(std::span<Vertex> vertices, const Box& box) {
    vec2 direction{std::cos(glm::radians(angle)), std::sin(glm::radians(angle))};
    if (!ignoreRatio) {
        direction.x *= box.height / box.width;
        float length = glm::length(direction);
        direction = length > 1e-5f ? direction / length : vec2(0);
    }
    for (Vertex& vertex : vertices) {
        vec2 at = (vertex.position - vec2(box.x, box.y)) / vec2(box.width, box.height) - 0.5f;
        vertex.color *= At(direction.y * at.x + direction.x * at.y + 0.5f);
    }
}
