/*
 * Measures, checks and outlines shapes; sizes may be negative, as OutlineOf makes them, and
 * BoundsOf takes them as positive.
 */
#include "engine/world/shape.h"

#include "engine/base/error.h"

bool Bounds::In(const mat4& view) const {
    vec2 middle = view * vec4(center, 1), half(0);
    for (int axis = 0; axis < 3; axis++) half += glm::abs(vec2(view[axis])) * size[axis] * 0.5f;
    // A box whose middle is at x = 1.2 and that reaches 0.3 still shows, since 1.2 < 1.3.
    return std::abs(middle.x) < 1 + half.x && std::abs(middle.y) < 1 + half.y;
}

void Shape::OnRead() const {
    Color any;
    if (color.starts_with('#') && !ReadColor(color, any))
        throw Error("'{}' is no colour; write \"#RRGGBB\", or a name that the Renderer has", color);
}

Bounds BoundsOf(std::span<const Shape> shapes) {
    if (shapes.empty()) return {};
    vec3 low(1e9f), high(-1e9f);
    for (const Shape& shape : shapes) {
        glm::mat3 turn = glm::mat3_cast(Turn(shape.turn));
        // A top wider than the base sets the reach: size 2 with a top of 1.5 gives a half of 1.5,
        // not 1.
        vec3 half = glm::abs(shape.size) * 0.5f * vec3(std::max(1.f, shape.top.x), 1, std::max(1.f, shape.top.y));
        vec3 reach = glm::abs(turn[0]) * half.x + glm::abs(turn[1]) * half.y + glm::abs(turn[2]) * half.z;
        low = glm::min(low, shape.at - reach);
        high = glm::max(high, shape.at + reach);
    }
    return Bounds::Between(low, high);
}

std::vector<Shape> OutlineOf(std::span<const Shape> shapes, float width) {
    std::vector<Shape> outline(shapes.begin(), shapes.end());
    for (Shape& shape : outline) {
        shape.size += width * 2;
        // Mirrors the shape and so turns its faces inside out: 1 wide with a `width` of 0.1
        // becomes -1.2.
        shape.size.x *= -1;
        shape.color = "#FFFFFF";
    }
    return outline;
}
