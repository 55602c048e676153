#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/math.h"

// One square of the navigation mesh, made of what lies in it and near it.
struct NavTile {
    static constexpr float side = 16, cell = 0.25f, heightStep = 0.05f;
    static constexpr int border = 5;  // cells that it shares with its neighbours
    static constexpr float lowest = -20, highest = 60;

    // Their outlines are convex.
    struct Floor {
        std::vector<vec3> outline;
        uint8_t area;
    };
    struct Obstacle {
        std::vector<vec3> outline;
        float low, high;
    };
    ivec2 place{0};  // along x and z
    std::vector<Floor> floors;
    std::vector<Obstacle> obstacles;

    uint64_t Hash() const;  // of all that lies in it, in whatever order

    // What Detour adds to a mesh; empty where nobody can walk.
    using Data = std::vector<uint8_t>;
    Data Build() const;  // on any thread
};
