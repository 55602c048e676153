#include "engine/world/nav_tile.h"

#include <memory>
#include <span>
#include <string_view>

#include <DetourAlloc.h>
#include <DetourNavMeshBuilder.h>
#include <Recast.h>

#include "engine/base/error.h"

namespace {

constexpr int margin = 2;                 // cells: half a unit to walls and edges
constexpr int headroom = 60, stepUp = 8;  // height steps: 3 and 0.4 units
constexpr float straightness = 1.3f;      // cells that an edge may differ from what it follows
constexpr int longestEdge = 48;           // cells
constexpr int polygonCorners = 6;

struct Free {
    void operator()(rcHeightfield* made) const { rcFreeHeightField(made); }
    void operator()(rcCompactHeightfield* made) const { rcFreeCompactHeightfield(made); }
    void operator()(rcContourSet* made) const { rcFreeContourSet(made); }
    void operator()(rcPolyMesh* made) const { rcFreePolyMesh(made); }
};
template <class T>
using Made = std::unique_ptr<T, Free>;

uint64_t HashOf(auto values, uint64_t seed) {
    std::string_view bytes(reinterpret_cast<const char*>(values.data()), values.size_bytes());
    return std::hash<std::string_view>()(bytes) * 0x9E3779B97F4A7C15 + seed;
}

void Must(bool done, const char* what) {
    if (!done) throw Error("A tile of the navigation mesh could not be built: {} failed.", what);
}

// Into each cell that it touches. Recast's own way, triangle by triangle, takes several times as long.
void AddFloor(rcContext& context, rcHeightfield& solid, const NavTile::Floor& floor) {
    std::vector<vec3> outline;  // in cells and height steps
    for (vec3 corner : floor.outline)
        outline.push_back((corner - vec3(solid.bmin[0], solid.bmin[1], solid.bmin[2])) /
                          vec3(solid.cs, solid.ch, solid.cs));
    const vec3 first = outline[0], up = glm::cross(outline[1] - first, outline[2] - first);
    if (up.y == 0) return;  // nobody stands on an edge
    constexpr float touch = 0.01f;
    for (int row = 0; row < solid.height; row++) {
        const float from = float(row) - touch, to = float(row + 1) + touch;
        float left = INFINITY, right = -INFINITY;  // of what lies in this row
        for (size_t i = 0; i < outline.size(); i++) {
            const vec3 &a = outline[i], &b = outline[(i + 1) % outline.size()];
            if (a.z == b.z || std::max(a.z, b.z) <= from || std::min(a.z, b.z) >= to) continue;
            for (float end : {a.z, b.z}) {
                float x = glm::mix(a.x, b.x, (std::clamp(end, from, to) - a.z) / (b.z - a.z));
                left = std::min(left, x);
                right = std::max(right, x);
            }
        }
        left -= touch, right += touch;
        if (left >= float(solid.width) || right <= 0) continue;
        const int last = int(std::ceil(std::min(right, float(solid.width))));
        for (int cell = int(std::max(left, 0.f)); cell < last; cell++) {
            vec3 middle(float(cell) + 0.5f, first.y, float(row) + 0.5f);
            float height = first.y - glm::dot(up, middle - first) / up.y;
            if (height < 0 || height >= RC_SPAN_MAX_HEIGHT) continue;
            constexpr int alike = 1;              // height steps between floors that are one
            const uint8_t mark = floor.area + 1;  // Recast's 0 can't be walked on
            const auto step = uint16_t(height);
            Must(rcAddSpan(&context, solid, cell, row, step, step + 1, mark, alike), "its floor");
        }
    }
}

}  // namespace

uint64_t NavTile::Hash() const {
    uint64_t hash = HashOf(std::span(&place, 1), 0);
    for (const Floor& one : floors) hash += HashOf(std::span(one.outline), one.area);
    for (const Obstacle& one : obstacles) {
        const vec2 heights(one.low, one.high);
        hash += HashOf(std::span(one.outline), HashOf(std::span(&heights, 1), 0));
    }
    return hash;
}

NavTile::Data NavTile::Build() const {
    if (floors.empty()) return {};
    rcContext context(false);
    constexpr int cells = int(side / cell) + 2 * border;
    vec3 low(float(place.x) * side - border * cell, lowest, float(place.y) * side - border * cell);
    vec3 high(low.x + cells * cell, highest, low.z + cells * cell);

    Made<rcHeightfield> solid(rcAllocHeightfield());
    Must(solid && rcCreateHeightfield(&context, *solid, cells, cells, &low.x, &high.x, cell, heightStep), "its grid");
    for (const Floor& floor : floors) AddFloor(context, *solid, floor);
    rcFilterWalkableLowHeightSpans(&context, headroom, *solid);

    Made<rcCompactHeightfield> open(rcAllocCompactHeightfield());
    Must(open && rcBuildCompactHeightfield(&context, headroom, stepUp, *solid, *open), "its open space");
    for (const Obstacle& one : obstacles)
        rcMarkConvexPolyArea(&context, &one.outline[0].x, int(one.outline.size()), one.low, one.high, RC_NULL_AREA,
                             *open);
    Must(rcErodeWalkableArea(&context, margin, *open), "its margin");
    Must(rcBuildLayerRegions(&context, *open, border, 8), "its regions");

    Made<rcContourSet> contours(rcAllocContourSet());
    Must(contours && rcBuildContours(&context, *open, straightness, longestEdge, *contours), "its outline");
    Made<rcPolyMesh> polygons(rcAllocPolyMesh());
    Must(polygons && rcBuildPolyMesh(&context, *contours, polygonCorners, *polygons), "its polygons");
    if (!polygons->npolys) return {};
    for (int i = 0; i < polygons->npolys; i++) {
        uint8_t area = --polygons->areas[i];
        polygons->flags[i] = uint16_t(1 << area);
    }

    dtNavMeshCreateParams params{};
    params.verts = polygons->verts;
    params.vertCount = polygons->nverts;
    params.polys = polygons->polys;
    params.polyAreas = polygons->areas;
    params.polyFlags = polygons->flags;
    params.polyCount = polygons->npolys;
    params.nvp = polygons->nvp;
    params.walkableHeight = headroom * heightStep;
    params.walkableRadius = margin * cell;
    params.walkableClimb = stepUp * heightStep;
    params.tileX = place.x;
    params.tileY = place.y;
    for (int axis = 0; axis < 3; axis++) {
        params.bmin[axis] = polygons->bmin[axis];
        params.bmax[axis] = polygons->bmax[axis];
    }
    params.bmin[1] -= heightStep;  // Recast's mesh floats that much above the floor
    params.bmax[1] -= heightStep;
    params.cs = cell;
    params.ch = heightStep;
    params.buildBvTree = true;
    unsigned char* bytes = nullptr;
    int size = 0;
    Must(dtCreateNavMeshData(&params, &bytes, &size), "its data");
    Data data(bytes, bytes + size);
    dtFree(bytes);
    return data;
}
