#pragma once
#include <vector>

#include "engine/base/math.h"

// Which parts of a window something touches, in small tiles.
class Tiles {
public:
    static constexpr int side = 16;  // pixels
    void Reset(glm::ivec2 window);
    void Mark(vec4 part);  // left, bottom, right, top, each -1..1
    void MarkAll() { marks.assign(marks.size(), true); }
    bool Touches(vec4 part) const;
    void AddRuns(const Tiles& before, std::vector<vec4>& parts) const;  // covers the marks of both

private:
    glm::ivec4 Reach(vec4 part) const;
    glm::ivec2 count{0};
    vec2 step{0};  // of a tile, in parts of the window
    std::vector<char> marks;
};
