#include "engine/world/tiles.h"

void Tiles::Reset(glm::ivec2 window) {
    count = (window + side - 1) / side;
    step = vec2(side * 2) / vec2(window);
    marks.assign(size_t(count.x) * size_t(count.y), false);
}

glm::ivec4 Tiles::Reach(vec4 part) const {
    glm::ivec2 low = (vec2(part) + 1.f) / step, high = (vec2(part.z, part.w) + 1.f) / step;
    return {low, glm::min(high, count - 1)};
}

void Tiles::Mark(vec4 part) {
    glm::ivec4 reach = Reach(part);
    for (int y = reach.y; y <= reach.w; y++)
        for (int x = reach.x; x <= reach.z; x++) marks[size_t(y * count.x + x)] = true;
}

bool Tiles::Touches(vec4 part) const {
    glm::ivec4 reach = Reach(part);
    for (int y = reach.y; y <= reach.w; y++)
        for (int x = reach.x; x <= reach.z; x++)
            if (marks[size_t(y * count.x + x)]) return true;
    return false;
}

void Tiles::AddRuns(const Tiles& before, std::vector<vec4>& parts) const {
    for (int y = 0; y < count.y; y++)
        for (int x = 0; x < count.x; x++) {
            int start = x;
            while (x < count.x && (marks[size_t(y * count.x + x)] || before.marks[size_t(y * count.x + x)])) x++;
            if (x > start) parts.push_back(vec4(vec2(start, y) * step, vec2(x, y + 1) * step) - 1.f);
        }
}
