#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/base/math.h"

// What the window shows, for tests and for people who want to see it.
struct Picture {
    ivec2 size{0};
    std::vector<uint8_t> pixels;  // red, green, blue, alpha, from the upper left corner

    Color At(ivec2 pixel) const;
    void Save(const std::filesystem::path& png) const;

    static bool AreWanted();                   // the environment's WARDKEEPER_PICTURES names a folder
    void Keep(const std::string& name) const;  // there, if they are
};
