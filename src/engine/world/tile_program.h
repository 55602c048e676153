#pragma once
#include <span>

#include "engine/draw/gpu.h"

// Does something with some parts of a picture: its fragment shader runs there once for each pixel.
class TileProgram {
public:
    TileProgram(std::string_view title, std::string_view fragment);
    void Use() const { program.Use(); }
    int Uniform(const char* name) const { return program.Uniform(name); }
    void Draw(std::span<const glm::vec4> parts);  // left, bottom, right, top, each -1..1; replaces colours and depth

private:
    Gpu::Program program;
    Gpu::Buffer parts{Gpu::BufferKind::Vertices};
    Gpu::Inputs inputs;
};
