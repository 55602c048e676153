#pragma once
#include <cstdint>
#include <filesystem>
#include <vector>

#include "engine/base/math.h"

// What the window shows, for tests and for people who want to see it.
struct Picture {
    ivec2 size{0};
    std::vector<uint8_t> pixels;  // red, green, blue, alpha, from the upper left corner

    static void OpenWindow(ivec2 size);        // off screen; one for all tests that want this size
    static Picture OfNextFrame(ivec2 window);  // in such a window
    Color At(ivec2 pixel) const;
    void Save(const std::filesystem::path& png) const;
};
