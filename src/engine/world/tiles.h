#pragma once
#include <span>
#include <vector>

#include "engine/base/math.h"

// Which parts of a window something touches, in small tiles.
class Tiles {
public:
    static constexpr int side = 16;  // pixels
    void Reset(glm::ivec2 window);
    void Mark(vec4 part);  // left, bottom, right, top, each -1..1
    void MarkAll() { marks.assign(marks.size(), true); }
    void Clear() { marks.assign(marks.size(), false); }
    void Add(const Tiles& other);
    bool Touches(vec4 part) const;
    int Count() const;
    bool All() const { return Count() == int(marks.size()); }
    std::span<const vec4> Parts();  // few rectangles that cover the marks

private:
    glm::ivec4 Reach(vec4 part) const;
    glm::ivec2 count{0};
    vec2 step{0};  // of a tile, in parts of the window
    std::vector<char> marks;
    std::vector<glm::ivec4> open;
    std::vector<vec4> parts;
};
