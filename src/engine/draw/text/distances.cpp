#include "engine/draw/text/distances.h"

namespace {

// From the middle of a pixel to a straight line that leaves `filled` of it on the side to which `way` points.
float ToLine(vec2 way, float filled) {
    vec2 steep = glm::abs(way);
    if (steep.x < steep.y) std::swap(steep.x, steep.y);
    float corner = 0.5f * steep.y / steep.x;  // what the line cuts off when it passes through a corner
    if (filled < corner) return 0.5f * (steep.x + steep.y) - std::sqrt(2 * steep.x * steep.y * filled);
    if (filled < 1 - corner) return (0.5f - filled) * steep.x;
    return std::sqrt(2 * steep.x * steep.y * (1 - filled)) - 0.5f * (steep.x + steep.y);
}

class OutlineMap {
public:
    OutlineMap(ivec2 size, const uint8_t* cover, int pitch, int reach);
    std::vector<uint8_t> Distances();

private:
    void FindOutline();
    void Spread();
    // Whether the outline that a neighbour knows is nearer.
    void Ask(int pixel, vec2 at, int neighbour) {
        vec2 other = nearest[size_t(neighbour)] - at, own = nearest[size_t(pixel)] - at;
        if (glm::dot(other, other) < glm::dot(own, own)) nearest[size_t(pixel)] = nearest[size_t(neighbour)];
    }
    int width, height;  // with an empty pixel more around it, so that all others have their neighbours
    float reach;
    std::vector<float> filled;
    std::vector<vec2> nearest;  // point of the outline
};

OutlineMap::OutlineMap(ivec2 size, const uint8_t* cover, int pitch, int reach)
    : width(size.x + 2 * reach + 2),
      height(size.y + 2 * reach + 2),
      reach(float(reach)),
      filled(size_t(width) * height),
      nearest(filled.size(), vec2(1e6f)) {
    for (int y = 0; y < size.y; y++)
        for (int x = 0; x < size.x; x++)
            filled[size_t((y + reach + 1) * width + x + reach + 1)] = float(cover[y * pitch + x]) / 255;
}

// It runs through pixels that are partly filled, or between a full and an empty one.
void OutlineMap::FindOutline() {
    for (int y = 1; y < height - 1; y++)
        for (int x = 1; x < width - 1; x++) {
            const float* here = &filled[size_t(y * width + x)];
            if (*here == 0 || (*here == 1 && here[-1] > 0 && here[1] > 0 && here[-width] > 0 && here[width] > 0))
                continue;
            const float *above = here - width, *below = here + width;
            constexpr float side = 1.4142f;
            vec2 way(above[1] + below[1] - above[-1] - below[-1] + side * (here[1] - here[-1]),
                     below[-1] + below[1] - above[-1] - above[1] + side * (below[0] - above[0]));
            float length = glm::length(way);
            way = length > 1e-4f ? way / length : vec2(1, 0);
            nearest[size_t(y * width + x)] = vec2(x, y) + way * ToLine(way, *here);
        }
}

// Everybody asks the neighbours, once on the way down and once on the way up.
void OutlineMap::Spread() {
    for (int turn : {1, -1}) {
        int first = turn > 0 ? 1 : height - 2;
        for (int y = first; y > 0 && y < height - 1; y += turn) {
            int row = y * width, before = row - turn * width;
            for (int x = 1; x < width - 1; x++) {
                vec2 at(x, y);
                for (int neighbour : {before + x - 1, before + x, before + x + 1, row + x - 1})
                    Ask(row + x, at, neighbour);
            }
            for (int x = width - 2; x > 0; x--) Ask(row + x, vec2(x, y), row + x + 1);
        }
    }
}

std::vector<uint8_t> OutlineMap::Distances() {
    FindOutline();
    Spread();
    std::vector<uint8_t> distances;
    distances.reserve(filled.size());
    for (int y = 1; y < height - 1; y++)
        for (int x = 1; x < width - 1; x++) {
            size_t pixel = size_t(y * width + x);
            float away = std::min(glm::distance(nearest[pixel], vec2(x, y)) / reach, 1.f);
            distances.push_back(uint8_t(128.5f + (filled[pixel] < 0.5f ? -128 : 127) * away));
        }
    return distances;
}

}  // namespace

std::vector<uint8_t> DistancesToOutline(ivec2 size, const uint8_t* cover, int pitch, int reach) {
    return OutlineMap(size, cover, pitch, reach).Distances();
}
