/*
 * Keeps one mark for each square tile of the window and joins the marked ones into rectangles.
 * Parts come and go in -1..1, and Reach finds the tiles under them. Reset must come first, as it
 * sets up the grid.
 */
#include "engine/world/tiles.h"

#include <algorithm>

void Tiles::Reset(glm::ivec2 window) {
    count = (window + side - 1) / side;
    step = vec2(side * 2) / vec2(window);
    marks.assign(size_t(count.x) * size_t(count.y), false);
}

glm::ivec4 Tiles::Reach(vec4 part) const {
    // An upper edge at 1 can give a tile past the last one, hence the limit.
    glm::ivec2 low = (vec2(part) + 1.f) / step, high = (vec2(part.z, part.w) + 1.f) / step;
    return {low, glm::min(high, count - 1)};
}

void Tiles::Mark(vec4 part) {
    if (part.x >= part.z || part.y >= part.w) return;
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

void Tiles::Add(const Tiles& other) {
    for (size_t i = 0; i < marks.size(); i++) marks[i] |= other.marks[i];
}

int Tiles::Count() const { return int(std::count(marks.begin(), marks.end(), true)); }

// Joins runs of marks with the same ends in rows that follow each other: three marks in each of
// two rows give one part. The result points into a member and lasts until the next call.
std::span<const vec4> Tiles::Parts() {
    parts.clear();
    open.clear();  // their last row is the one before
    auto close = [&](const glm::ivec4& tiles) {
        parts.push_back(vec4(vec2(tiles) * step, vec2(tiles.z, tiles.w) * step) - 1.f);
    };
    for (int y = 0; y < count.y; y++) {
        for (int x = 0; x < count.x; x++) {
            int start = x;
            while (x < count.x && marks[size_t(y * count.x + x)]) x++;
            if (x == start) continue;
            auto same = std::find_if(open.begin(), open.end(), [&](const glm::ivec4& above) {
                return above.x == start && above.z == x && above.w == y;
            });
            if (same != open.end()) same->w++;
            else open.push_back({start, y, x, y + 1});
        }
        // What this row has not made longer is finished.
        std::erase_if(open, [&](const glm::ivec4& tiles) {
            if (tiles.w > y) return false;
            close(tiles);
            return true;
        });
    }
    for (const glm::ivec4& tiles : open) close(tiles);
    return parts;
}
