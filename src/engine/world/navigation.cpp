#include "engine/world/navigation.h"

#include <algorithm>
#include <deque>
#include <map>
#include <memory>
#include <set>

#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/flow/all_cores.h"
#include "engine/flow/loop.h"
#include "engine/world/nav_tile.h"
#include "engine/world/renderer.h"

namespace {

constexpr float pathReach = 2;     // how far beside the mesh the ends of a path may lie
constexpr int longestPath = 1024;  // polygons, and corners

// A floor or an obstacle as it was last built in.
struct Source {
    Ref<Behaviour> from;
    bool built = false;
    uint32_t version = 0;  // of its place in the world
    Bounds bounds{};
    std::vector<std::vector<vec3>> outlines;  // of each of a floor's shapes; of an obstacle
};

// The outline of a shape's upper face.
std::vector<vec3> TopOf(const Shape& shape, const mat4& world) {
    int sides = shape.solid == Solid::Box ? 4 : 20;
    float reach = shape.solid == Solid::Box ? std::sqrt(2.0f) : 1;
    mat4 place = world * glm::translate(mat4(1), shape.at) * glm::mat4_cast(Turn(shape.turn));
    vec3 half = shape.size * 0.5f;
    std::vector<vec3> outline;
    for (int i = 0; i < sides; i++) {
        float angle = glm::radians((float(i) + 0.5f) * 360 / float(sides));
        vec2 at = vec2(std::sin(angle), std::cos(angle)) * reach * shape.top;
        outline.emplace_back(place * vec4(at.x * half.x, half.y, at.y * half.z, 1));
    }
    return outline;
}

class Mesh {
public:
    void Add(Behaviour& source) {
        sources.push_back({Ref(source)});
        isNews = true;
    }
    void Remove(Behaviour& source) {
        isNews = true;
        auto found =
            std::find_if(sources.begin(), sources.end(), [&](const Source& one) { return one.from.Get() == &source; });
        if (found == sources.end()) return;
        if (found->built) MarkTiles(found->bounds);
        if (&*found != &sources.back()) *found = std::move(sources.back());
        sources.pop_back();
    }

    // Builds anew what has changed. Who comes or goes is noticed at once, who moves with the next frame, in a scene of
    // hundreds a few frames later: floors and furniture seldom do.
    void Update() {
        constexpr size_t lookedAtInFrame = 50;
        size_t count = sources.size();
        if (!std::exchange(isNews, false)) {
            if (lookedIn == Loop::FrameCount()) return;
            count = std::min(count, lookedAtInFrame);
        }
        lookedIn = Loop::FrameCount();
        for (; count > 0; count--) {
            Source& source = sources[++lookedAt % sources.size()];
            const SceneObject& owner = source.from->Owner();
            if (source.built && source.version == owner.WorldVersion()) continue;
            if (source.built) MarkTiles(source.bounds);
            Read(source);
            source.version = owner.WorldVersion();
            source.built = true;
            MarkTiles(source.bounds);
        }
        if (stale.empty()) return;
        if (!mesh) Begin();
        BuildStale();
        version++;
    }

    int version = 0;
    // For whoever asks: up to date, and null when nobody can walk anywhere.
    const dtNavMeshQuery* Query() {
        Update();
        return query.get();
    }

private:
    void Begin() {
        mesh.reset(dtAllocNavMesh());
        query.reset(dtAllocNavMeshQuery());
        dtNavMeshParams params{{0, NavTile::lowest, 0}, NavTile::side, NavTile::side, 1 << 12, 1 << 10};
        if (!mesh || dtStatusFailed(mesh->init(&params)) || !query || dtStatusFailed(query->init(mesh.get(), 1 << 14)))
            throw Error("No memory for the navigation mesh.");
    }

    static void Read(Source& source) {
        const SceneObject& owner = source.from->Owner();
        const mat4& world = owner.WorldMatrix();
        source.outlines.clear();
        if (auto* obstacle = dynamic_cast<NavObstacle*>(source.from.Get())) {
            source.bounds = obstacle->WorldBounds();
            vec3 half = obstacle->size * 0.5f;
            std::vector<vec3>& outline = source.outlines.emplace_back();
            for (vec2 side : {vec2(-1, -1), vec2(-1, 1), vec2(1, 1), vec2(1, -1)})
                outline.emplace_back(world * vec4(obstacle->center + vec3(side.x * half.x, 0, side.y * half.z), 1));
            return;
        }
        if (Weak<Shapes> shapes = owner.Get<Shapes>())
            for (const Shape& shape : shapes->shapes)
                if (shape.solid != Solid::Ball) source.outlines.push_back(TopOf(shape, world));
        if (source.outlines.empty())
            Log::Error("The NavFloor on '{}' has no Shapes beside it to walk on.", owner.Name());
        vec3 low = world[3], high = low;
        for (const std::vector<vec3>& outline : source.outlines)
            for (vec3 corner : outline) low = glm::min(low, corner), high = glm::max(high, corner);
        source.bounds = Bounds::Between(low, high);
    }

    void MarkTiles(const Bounds& bounds) {
        Bounds wide = bounds.Grown(NavTile::border * NavTile::cell);
        vec3 from = glm::floor(wide.Low() / NavTile::side), to = glm::floor(wide.High() / NavTile::side);
        for (int x = int(from.x); x <= int(to.x); x++)
            for (int z = int(from.z); z <= int(to.z); z++) stale.emplace(x, z);
    }

    void BuildStale() {
        std::vector<NavTile> tiles, fresh;
        for (auto [x, z] : std::exchange(stale, {})) {
            TakeOut(x, z);
            if (NavTile tile = Gather({x, z}); !tile.floors.empty()) tiles.push_back(std::move(tile));
        }
        auto isNew = [this](const NavTile& tile) {
            return std::ranges::find(left, tile.Hash(), &Tile::hash) == left.end();
        };
        std::ranges::copy_if(tiles, std::back_inserter(fresh), isNew);
        auto made = OnAllCores(fresh, &NavTile::Build);
        auto next = made.begin();
        for (const NavTile& tile : tiles)
            Guard("a tile of the navigation mesh", {}, [&] {
                uint64_t hash = tile.Hash();
                auto known = std::ranges::find(left, hash, &Tile::hash);
                if (known == left.end()) return Add(tile.place, {hash, (next++)->get()});
                Tile again = std::move(*known);
                left.erase(known);
                Add(tile.place, std::move(again));
            });
        constexpr size_t most = 300;  // those of some hospitals
        while (left.size() > most) left.pop_front();
    }

    NavTile Gather(ivec2 place) const {
        NavTile tile{place};
        vec2 low = vec2(place) * NavTile::side - NavTile::border * NavTile::cell;
        vec2 high = vec2(place + 1) * NavTile::side + NavTile::border * NavTile::cell;
        for (const Source& source : sources) {
            vec3 from = source.bounds.Low(), to = source.bounds.High();
            if (!source.built || from.x > high.x || from.z > high.y || to.x < low.x || to.z < low.y) continue;
            if (auto* floor = dynamic_cast<NavFloor*>(source.from.Get())) {
                for (const std::vector<vec3>& outline : source.outlines)
                    tile.floors.push_back({outline, uint8_t(floor->area)});
            } else {
                tile.obstacles.push_back({source.outlines[0], from.y - 0.3f, to.y});  // also one that hovers a little
            }
        }
        return tile;
    }

    // What a tile has built, by what lies in it. Detour writes its links into the data, and anew whenever it is added.
    struct Tile {
        uint64_t hash = 0;
        NavTile::Data data;
    };

    void Add(ivec2 place, Tile tile) {
        NavTile::Data& data = (inMesh[{place.x, place.y}] = std::move(tile)).data;
        if (data.empty() || dtStatusSucceed(mesh->addTile(data.data(), int(data.size()), 0, 0, nullptr))) return;
        throw Error("The navigation mesh has no room for the tile at {}, {}: floors lie too far apart.", place.x,
                    place.y);
    }

    void TakeOut(int x, int z) {
        mesh->removeTile(mesh->getTileRefAt(x, z, 0), nullptr, nullptr);
        if (auto old = inMesh.extract({x, z})) left.push_back(std::move(old.mapped()));
    }

    struct Free {
        void operator()(dtNavMesh* made) const { dtFreeNavMesh(made); }
        void operator()(dtNavMeshQuery* made) const { dtFreeNavMeshQuery(made); }
    };
    std::vector<Source> sources;
    std::set<std::pair<int, int>> stale;  // tiles
    std::map<std::pair<int, int>, Tile> inMesh;
    std::deque<Tile> left;  // the latest last: whoever returns builds none
    int64_t lookedIn = -1;  // frame
    size_t lookedAt = 0;    // the last source
    bool isNews = false;    // since then somebody came or went
    std::unique_ptr<dtNavMesh, Free> mesh;
    std::unique_ptr<dtNavMeshQuery, Free> query;
};

Mesh& All() {
    static Mesh mesh;
    return mesh;
}

dtQueryFilter Filter(uint16_t areaMask) {
    dtQueryFilter filter;
    filter.setIncludeFlags(areaMask);
    return filter;
}

struct Spot {
    dtPolyRef polygon = 0;  // 0: none
    vec3 at{0};
};

// Detour searches a box, and roughly: its answer is measured.
Spot Nearest(const dtNavMeshQuery& query, vec3 point, float radius, const dtQueryFilter& filter) {
    Spot found;
    vec3 box(radius);
    query.findNearestPoly(&point.x, &box.x, &filter, &found.polygon, &found.at.x);
    if (found.polygon && glm::distance(found.at, point) > radius) found.polygon = 0;
    return found;
}

}  // namespace

void NavFloor::OnEnable() {
    if (area < 0 || area > 15)
        throw Error("The NavFloor on '{}' has the area {}; there are 0 to 15.", Owner().Name(), area);
    All().Add(*this);
}
void NavFloor::OnDisable() { All().Remove(*this); }
void NavObstacle::OnEnable() { All().Add(*this); }
void NavObstacle::OnDisable() { All().Remove(*this); }

std::optional<vec3> SampleNavMesh(vec3 point, float radius, uint16_t areaMask) {
    const dtNavMeshQuery* query = All().Query();
    if (!query) return {};
    Spot found = Nearest(*query, point, radius, Filter(areaMask));
    if (!found.polygon) return {};
    return found.at;
}

int NavMesh::Version() {
    All().Update();
    return All().version;
}

bool NavMesh::IsStraight(vec3 from, vec3 to, uint16_t areaMask) {
    const dtNavMeshQuery* query = All().Query();
    if (!query) return false;
    dtQueryFilter filter = Filter(areaMask);
    Spot start = Nearest(*query, from, pathReach, filter), end = Nearest(*query, to, pathReach, filter);
    if (!start.polygon || !end.polygon) return false;
    float hit = 0;  // part of the way; far beyond 1 when nothing is hit
    vec3 wall;
    query->raycast(start.polygon, &start.at.x, &end.at.x, &filter, &hit, &wall.x, nullptr, nullptr, 0);
    return hit > 0.999f;  // the end may lie on the very edge
}

NavPath NavMesh::FindPath(vec3 from, vec3 to, uint16_t areaMask) {
    NavPath path{.target = to};
    const dtNavMeshQuery* query = All().Query();
    if (!query) return path;
    dtQueryFilter filter = Filter(areaMask);
    Spot start = Nearest(*query, from, pathReach, filter), end = Nearest(*query, to, pathReach, filter);
    if (!start.polygon || !end.polygon) return path;

    static dtPolyRef polygons[longestPath];
    int count = 0;
    auto search = [&] {
        query->findPath(start.polygon, end.polygon, &start.at.x, &end.at.x, &filter, polygons, &count, longestPath);
        return count > 0 && polygons[count - 1] == end.polygon;
    };
    path.status = PathStatus::Complete;
    if (!search()) {
        if (!count) return {.target = to};
        // The search ends in the polygon that came nearest; from there along the shore.
        path.status = PathStatus::Partial;
        vec3 shore, nearest;
        dtPolyRef last = polygons[count - 1], passed[16];
        query->closestPointOnPoly(last, &end.at.x, &shore.x, nullptr);
        int passedCount = 0;
        query->moveAlongSurface(last, &shore.x, &end.at.x, &filter, &nearest.x, passed, &passedCount, 16);
        end = {passedCount ? passed[passedCount - 1] : last, passedCount ? nearest : shore};
        search();
    }
    static vec3 corners[longestPath];
    int cornerCount = 0;
    query->findStraightPath(&start.at.x, &end.at.x, polygons, count, &corners[0].x, nullptr, nullptr, &cornerCount,
                            longestPath);
    path.corners.assign(corners, corners + cornerCount);
    return path;
}

// How many polygons one reaches from there, not far away.
static int RoomAround(vec3 point, uint16_t areaMask) {
    constexpr float near = 30;
    constexpr int enough = 256;
    static dtPolyRef reached[enough];
    const dtNavMeshQuery& query = *All().Query();
    dtQueryFilter filter = Filter(areaMask);
    Spot start = Nearest(query, point, pathReach, filter);
    int count = 0;
    if (start.polygon)
        query.findPolysAroundCircle(start.polygon, &start.at.x, near, &filter, reached, nullptr, nullptr, &count,
                                    enough);
    return count;
}

std::optional<vec3> NavMesh::WayOut(vec3 from, vec3 to, uint16_t areaMask) {
    NavPath back = FindPath(to, from, areaMask);
    if (back.status != PathStatus::Partial || back.corners.empty()) return {};
    if (RoomAround(from, areaMask) >= RoomAround(to, areaMask)) return {};
    return back.corners.back();
}
