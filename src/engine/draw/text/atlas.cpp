/*
 * Packs pictures from left to right in rows that follow one another downwards, doubles the sheet's
 * height when a row no longer fits, and remembers the span of rows written since it was last
 * taken.
 */
#include "engine/draw/text/atlas.h"

#include "engine/base/error.h"

ivec2 Atlas::Add(ivec2 size, const uint8_t* picture) {
    constexpr int highest = 16384;  // of a texture, on any card of the last ten years
    if (pen.x + size.x + gap > width) pen = {0, pen.y + std::exchange(rowHeight, 0)};
    ivec2 at = pen + gap / 2;
    pen.x += size.x + gap;
    rowHeight = std::max(rowHeight, size.y + gap);
    while (pen.y + rowHeight > height) {
        if (height == highest) throw Error("No room for another glyph of {} x {}: the atlas is full.", size.x, size.y);
        height = std::max(height * 2, 512);
        // The width is fixed, so growing keeps the old rows where they are and places already
        // given out stay valid.
        pixels.resize(size_t(width) * height * channels);
    }
    size_t row = size_t(size.x) * channels;
    for (int y = 0; y < size.y; y++)
        std::copy_n(picture + y * row, row, &pixels[(size_t(at.y + y) * width + at.x) * channels]);
    changed = changed.x == changed.y ? ivec2(at.y, at.y + size.y)
                                     : ivec2(std::min(changed.x, at.y), std::max(changed.y, at.y + size.y));
    return at;
}

ivec2 Atlas::TakeChangedRows() { return std::exchange(changed, ivec2(0)); }
