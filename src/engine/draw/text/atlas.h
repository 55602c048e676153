#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/math.h"

// Many small pictures on one large sheet. It lives in memory, so that text can be measured without a window and the
// sheet survives a lost context; whoever draws brings its own texture up to date.
class Atlas {
public:
    Atlas(int channels, int gap) : channels(channels), gap(gap) {}
    ivec2 Add(ivec2 size, const uint8_t* pixels);  // where it lies; the sheet grows downwards

    static constexpr int width = 2048;
    int Height() const { return height; }
    const uint8_t* Row(int y) const { return &pixels[size_t(y) * width * channels]; }
    ivec2 TakeChangedRows();  // from, to; equal when nothing is new

private:
    int channels, gap, height = 0;
    std::vector<uint8_t> pixels;
    ivec2 pen{0};
    int rowHeight = 0;
    ivec2 changed{0};
};
