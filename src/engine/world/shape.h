#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/base/enum.h"
#include "engine/base/fields.h"
#include "engine/base/math.h"

ENUM(Solid, Box, Tube, Ball, Disc);  // a disc is flat: light or mist, clear at its rim

// A body in one flat colour; everything in the world is made of them.
struct Shape {
    Solid solid{};
    vec3 size{1}, at{0}, turn{0};  // around its middle; degrees
    vec2 top{1};                   // scales the upper end, for roofs and cones; balls and discs have none
    std::string color;             // "#RRGGBB", or a name that the renderer gives a colour
    FIELDS(solid, size, at, turn, top, color);
    void OnRead() const;
};

// A box along the axes.
struct Bounds {
    vec3 center{0}, size{0};
    vec3 Low() const { return center - size * 0.5f; }
    vec3 High() const { return center + size * 0.5f; }
    static Bounds Between(vec3 low, vec3 high) { return {(low + high) * 0.5f, high - low}; }
    Bounds With(const Bounds& other) const {
        return Between(glm::min(Low(), other.Low()), glm::max(High(), other.High()));
    }
    Bounds Grown(float by) const { return {center, size + by * 2}; }
    bool In(const mat4& view) const;  // is any of it between -1 and 1 there, in x and y?
};
Bounds BoundsOf(std::span<const Shape> shapes);

// The same bodies, larger by `width` on each side and inside out: of these one sees only what stands out behind them.
std::vector<Shape> OutlineOf(std::span<const Shape> shapes, float width);
