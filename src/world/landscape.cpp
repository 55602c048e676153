/*
 * Turns a few numbers into scenery: boxes along a smoothed line, copies of a template along
 * straight ones, and plants scattered in round groves. The pieces are laid in `OnAwake`. Unless
 * `lift` is set, woods look up the clearings of their scene and ask `Covers` with a point of the
 * world, which is brought into the owner's space before it is measured. A ribbon may be asked
 * before it has awoken, so its line is made on first use, for drawing and covering alike.
 */
#include "world/landscape.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/world/renderer.h"

namespace {
constexpr float thickness = 0.08f;

// Degrees from the z axis towards x: (0, 1) gives 0 and (1, 0) gives 90, whatever the length.
float Yaw(vec2 along) { return glm::degrees(std::atan2(along.x, along.y)); }

// Through four points in a row, from the second to the third.
vec2 Bend(vec2 a, vec2 b, vec2 c, vec2 d, float t) {
    // A cubic that gives `b` at 0 and `c` at 1, while `a` and `d` only shape the bend, so that
    // neighbouring pieces meet exactly.
    return b + 0.5f * t * (c - a + t * (2.f * a - 5.f * b + 4.f * c - d + t * (3.f * (b - c) + d - a)));
}

std::vector<vec2> Smooth(const std::vector<vec2>& points, float step) {
    if (points.size() < 3) return points;
    std::vector<vec2> line{points.front()};
    for (size_t i = 0; i + 1 < points.size(); i++) {
        vec2 a = points[i ? i - 1 : 0], b = points[i], c = points[i + 1],
             d = points[std::min(i + 2, points.size() - 1)];
        int parts = std::max(ToInt(glm::distance(b, c) / step), 1);
        // From 1, as `b` already ends the line; a doubled point would make a piece of no length,
        // and `OnAwake` divides by the length.
        for (int part = 1; part <= parts; part++) line.push_back(Bend(a, b, c, d, float(part) / float(parts)));
    }
    return line;
}

float DistanceToLine(vec2 point, vec2 from, vec2 to) {
    vec2 way = to - from;
    return glm::distance(point, from + way * std::clamp(glm::dot(point - from, way) / glm::dot(way, way), 0.f, 1.f));
}

vec2 Within(const SceneObject& object, vec2 point) {
    vec3 here = glm::inverse(object.WorldMatrix()) * vec4(point.x, 0, point.y, 1);
    return {here.x, here.z};
}
}  // namespace

bool Clearing::Covers(vec2 point, float margin) const {
    vec2 away = glm::abs(Within(Owner(), point)), reach = size * 0.5f + margin;
    return away.x < reach.x && away.y < reach.y;
}

const std::vector<vec2>& Ribbon::Line() const {
    if (line.empty()) line = Smooth(points, step);
    return line;
}

void Ribbon::OnAwake() {
    const std::vector<vec2>& line = Line();
    std::vector<Shape>& shapes = Owner().Get<Shapes>()->shapes;
    for (const Strip& strip : strips) {
        float next = strip.gap / 2;  // where the next dash begins, from the start of the piece
        for (size_t i = 0; i + 1 < line.size(); i++) {
            vec2 way = line[i + 1] - line[i];
            float length = glm::length(way), yaw = Yaw(way);
            way /= length;
            auto lay = [&](float middle, float size) {
                vec2 at = line[i] + way * middle + vec2(way.y, -way.x) * strip.aside;
                shapes.push_back({.solid = strip.solid,
                                  .size = {strip.width, thickness, size},
                                  .at = {at.x, strip.height - thickness / 2, at.y},
                                  .turn = {0, yaw, 0},
                                  .color = strip.color});
            };
            if (strip.dash <= 0) {
                lay(length / 2, length + strip.width * 0.1f * float(line.size() > 2));  // no gap outside a bend
                continue;
            }
            // `next` runs on from piece to piece. With dash 3, gap 2 and a piece of 4, a dash
            // begins at 1, `next` becomes 6 and then 2: the following dash begins 2 into the next
            // piece, one full gap after the first.
            for (; next < length; next += strip.dash + strip.gap) lay(next + strip.dash / 2, strip.dash);
            next -= length;
        }
    }
}

bool Ribbon::Covers(vec2 point, float margin) const {
    vec2 here = Within(Owner(), point);
    float reach = 0;
    // The outermost edge, applied to both sides: a strip of width 2 that lies 3 aside reaches 4.
    for (const Strip& strip : strips) reach = std::max(reach, strip.width / 2 + std::abs(strip.aside));
    for (size_t i = 0; i + 1 < Line().size(); i++)
        if (DistanceToLine(here, line[i], line[i + 1]) < reach + margin) return true;
    return false;
}

void Row::OnAwake() {
    for (size_t i = 0; i + 1 < points.size(); i++) {
        vec2 way = points[i + 1] - points[i];
        float length = glm::length(way);
        // The nearest whole number of pieces, at least one: 8 units at step 5 make 2 pieces of 4,
        // with their middles at 2 and 6, each scaled to 0.8 if joined.
        int count = std::max(ToInt(length / step + 0.5f), 1);
        for (int k = 0; k < count; k++) {
            vec2 at = points[i] + way * ((float(k) + 0.5f) / float(count));
            Weak<SceneObject> piece = Instantiate(of->Root(), {.parent = &Owner()});
            // Less 90 degrees, so that the piece's own x axis, which is stretched below, points
            // along the way.
            piece->SetLocal({{at.x, 0, at.y}, Turn({0, Yaw(way) - 90, 0})});
            if (joined) piece->SetScale({length / float(count) / step, 1, 1});
        }
    }
}

void Woods::OnAwake() {
    const SceneObject* scene = &Owner();
    while (scene->Parent()) scene = scene->Parent().Get();
    std::vector<Weak<IClearing>> clearings, close;
    if (lift == 0) clearings = scene->Below<IClearing>(false);
    // Shared by all groves, so that overlapping ones keep their distance and `lift` goes on
    // rising.
    std::vector<vec2> grown;
    Random chance(groves.size());
    for (vec4 grove : groves) {
        vec3 middle = Owner().WorldMatrix() * vec4(vec3(grove), 1);
        close.clear();
        std::ranges::copy_if(clearings, std::back_inserter(close), [&](const Weak<IClearing>& one) {
            // A plant stands up to `grove.w` from the middle, and `Grow` asks for a margin of 3
            // around it. The two margins must change together, or clearings that matter are left
            // out here.
            return std::abs(one->Height() - middle.y) < 2 && one->Covers({middle.x, middle.z}, grove.w + 3);
        });
        Grow(grove, close, grown, chance);
    }
}

// Each try that finds a free place is a plant.
void Woods::Grow(vec4 grove, const std::vector<Weak<IClearing>>& clearings, std::vector<vec2>& grown, Random& chance) {
    vec2 middle(grove.x, grove.z);
    std::vector<vec2> neighbours;
    std::ranges::copy_if(grown, std::back_inserter(neighbours),
                         [&](vec2 other) { return glm::distance(middle, other) < grove.w + distance; });
    // Radius 10 and distance 7 give 300 / 49, so 6 + 1 tries.
    int tries = ToInt(3 * grove.w * grove.w / (distance * distance)) + 1;
    for (int i = 0; i < tries; i++) {
        // The root spreads the plants evenly over the disc: 0.25 gives half the radius, which
        // holds a quarter of the area.
        float angle = chance.Float(0, 6.2832f), away = std::sqrt(chance.Float(0, 1)) * grove.w;
        vec2 at = middle + away * vec2(std::cos(angle), std::sin(angle));
        const Template& kind = *of[chance.Int(0, int(of.size()))];
        float size = chance.Float(sizes.x, sizes.y), yaw = chance.Float(0, 360);
        vec3 world = Owner().WorldMatrix() * vec4(at.x, grove.y, at.y, 1);
        auto isNear = [&](vec2 other) { return glm::distance(at, other) < distance * 0.7f; };
        auto isCovered = [&](const Weak<IClearing>& one) { return one->Covers({world.x, world.z}, 3); };
        if (std::ranges::any_of(neighbours, isNear) || std::ranges::any_of(clearings, isCovered)) continue;
        Weak<SceneObject> plant = Instantiate(kind.Root(), {.parent = &Owner()});
        plant->SetLocal({{at.x, grove.y + lift * float(grown.size()), at.y}, Turn({0, yaw, 0})});
        plant->SetScale(vec3(size));
        grown.push_back(at);
        neighbours.push_back(at);
    }
}
