/*
 * Turns clips written as sparse keys into tables of poses that are cheap to play. On loading,
 * `Clips` checks each clip, gathers the part names of all of them, and then prepares each clip
 * against that full list. Preparing lays a curve through the keys of each moved part and samples
 * it at even steps; playing only mixes two neighbouring samples. States are found by the hash of
 * their name.
 */
#include "engine/world/clips.h"

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/base/name_hash.h"

namespace {

constexpr float stepsPerSecondWanted = 30;

// A smooth curve through a value's keys that never leaves the range between two neighbours.
class Curve {
public:
    struct Point {
        float at;
        vec3 value, slope{0};
    };

    // Needs at least one key, in strictly rising time. A loop is continued on both sides unless
    // its keys at the two ends differ: then the jump is meant and stays.
    Curve(std::vector<Point> keys, const AnimationClip& clip) : points(std::move(keys)) {
        bool endsStand = points.front().at <= 0 && points.back().at >= clip.length;
        if (clip.loop && (!endsStand || points.front().value == points.back().value)) {
            // The last key equals the first and would fall on the same moment as the next round's
            // first. With a length of 2, keys at 0, 1 and 2 become -2, -1, 0, 1, 2 and 3.
            if (endsStand) points.pop_back();
            std::vector<Point> rounds;  // the one before and the one after make the seam smooth
            for (float start : {-clip.length, 0.0f, clip.length})
                for (const Point& point : points) rounds.push_back({start + point.at, point.value});
            points = std::move(rounds);
        }
        // The outermost points keep a slope of 0, so a clip that doesn't loop starts and ends
        // gently.
        for (size_t i = 1; i + 1 < points.size(); i++)
            for (int axis = 0; axis < 3; axis++) points[i].slope[axis] = Slope(i, axis);
    }

    vec3 At(float time) const {
        // Finds the first key after `time`, so `a.at <= time < b.at` and the width is never 0.
        // Outside the keys the nearest value holds.
        auto next = std::upper_bound(points.begin(), points.end(), time,
                                     [](float at, const Point& point) { return at < point.at; });
        if (next == points.begin()) return points.front().value;
        if (next == points.end()) return points.back().value;
        const Point &a = next[-1], &b = *next;
        float width = b.at - a.at, t = (time - a.at) / width;
        // A cubic that meets both values with the slopes given there: the first part eases from a
        // to b, the second bends it and is 0 at both keys.
        return a.value + (b.value - a.value) * (t * t * (3 - 2 * t)) +
               (a.slope * (1 - t) - b.slope * t) * (t * (1 - t) * width);
    }

private:
    // None where the value turns back, else the harmonic mean of what leads to the neighbours.
    float Slope(size_t i, int axis) const {
        const Point &a = points[i - 1], &b = points[i], &c = points[i + 1];
        float before = b.at - a.at, after = c.at - b.at;
        float rise = (b.value[axis] - a.value[axis]) / before, fall = (c.value[axis] - b.value[axis]) / after;
        // Also keeps a flat side from dividing by zero below.
        if (rise * fall <= 0) return 0;
        // The shorter side weighs more. With both sides 1 s wide, a rise of 1 and then 3 a second
        // gives 6 / (3 / 1 + 3 / 3) = 1.5.
        float near = 2 * after + before, far = after + 2 * before;
        return (near + far) / (near / rise + far / fall);
    }

    std::vector<Point> points;
};

using Values = std::map<std::string, vec3>;

// Keys that don't name the part are skipped, so its neighbours in time may be far apart. Without
// any key there is no curve, and this side of the part stays at rest.
std::optional<Curve> CurveOf(const AnimationClip& clip, const std::string& part, Values ClipKey::*values) {
    std::vector<Curve::Point> points;
    for (const ClipKey& key : clip.keys)
        if (auto found = (key.*values).find(part); found != (key.*values).end())
            points.push_back({key.at, found->second});
    if (points.empty()) return {};
    return Curve(std::move(points), clip);
}

void Check(const std::string& state, const AnimationClip& clip) {
    if (clip.length < 0.01f) throw Error("A clip of '{}' is {} s long; the least is 0.01.", state, clip.length);
    // Below 0, so that a first key at 0 passes. Two keys at one moment are refused, since a curve
    // divides by the time between them.
    float last = -1;
    for (const ClipKey& key : clip.keys) {
        if (key.at <= last || key.at < 0 || key.at > clip.length)
            throw Error("In '{}' a key stands at {} s. Keys stand in order of time, from 0 to the clip's length.",
                        state, key.at);
        last = key.at;
    }
    for (const ClipEvent& event : clip.events)
        if (event.at < 0 || event.at > clip.length)
            throw Error("In '{}' {} is called at {} s, outside the clip.", state, event.call, event.at);
}

}  // namespace

PartPose Mix(const PartPose& from, const PartPose& to, float share) {
    // A quaternion and its negative are the same turn; the nearer one makes the mix go the short
    // way round.
    quat end = glm::dot(from.turn, to.turn) < 0 ? -to.turn : to.turn;
    return {glm::normalize(from.turn * (1 - share) + end * share), glm::mix(from.move, to.move, share),
            glm::mix(from.scale, to.scale, share)};
}

PreparedClip::PreparedClip(const AnimationClip& clip, std::span<const std::string> partNames)
    : length(clip.length), loop(clip.loop), varies(clip.varies), pace(clip.pace), events(clip.events) {
    // Events of the same moment keep the order in which they were written.
    std::stable_sort(events.begin(), events.end(), [](const ClipEvent& a, const ClipEvent& b) { return a.at < b.at; });

    // The small allowance keeps a rounding error from adding a step. 0.5 s gives 15 steps; 0.51 s
    // gives 16, slightly closer together, so that the last falls on the end.
    int steps = std::max(1, int(std::ceil(length * stepsPerSecondWanted - 0.001f)));
    stepsPerSecond = float(steps) / length;
    struct Track {
        std::optional<Curve> turn, move, scale;
    };
    std::vector<Track> tracks;
    for (size_t i = 0; i < partNames.size(); i++) {
        Track track{CurveOf(clip, partNames[i], &ClipKey::turn), CurveOf(clip, partNames[i], &ClipKey::move),
                    CurveOf(clip, partNames[i], &ClipKey::scale)};
        // A part that this clip never moves gets no track and costs nothing.
        if (!track.turn && !track.move && !track.scale) continue;
        tracks.push_back(std::move(track));
        parts.push_back(i);
    }
    for (int step = 0; step <= steps + 1; step++) {  // one more, so that the very end has a next one
        // The extra step is held at the end, so the last two poses are equal.
        float time = std::min(float(step) / stepsPerSecond, length);
        for (const Track& track : tracks) {
            PartPose pose;
            // The curve runs through angles, so keys of 0 and 360 degrees make a full round, which
            // a mix of two quaternions would lose.
            if (track.turn) pose.turn = Turn(track.turn->At(time));
            if (track.move) pose.move = track.move->At(time);
            if (track.scale) pose.scale = track.scale->At(time);
            reach = std::max(reach, glm::length(pose.move));
            poses.push_back(pose);
        }
    }
}

// The time must lie within 0 and the clip's length. At the end `whole` is the last step, and the
// extra one serves as its next.
PartPose PreparedClip::At(float time, size_t track) const {
    float step = time * stepsPerSecond;
    int whole = int(step);
    // One step holds a pose for each track, so the same track's next pose lies `parts.size()`
    // further on.
    const PartPose* pose = &poses[size_t(whole) * parts.size() + track];
    return Mix(*pose, pose[parts.size()], step - float(whole));
}

void Clips::OnLoaded() {
    // A sorted map, used for its keys alone: each name comes once, and its place is the index that
    // tracks store.
    std::map<std::string, size_t> named;
    for (const auto& [state, clips] : states) {
        if (clips.empty()) throw Error("The state '{}' has no clip.", state);
        for (const AnimationClip& clip : clips) {
            Check(state, clip);
            for (const ClipKey& key : clip.keys)
                for (const Values* values : {&key.turn, &key.move, &key.scale})
                    for (const auto& [part, value] : *values) named[part];
        }
    }
    partNames.clear();
    // Pointers that `Find` gave out end here.
    motions.clear();
    for (const auto& [part, unused] : named) partNames.push_back(part);
    for (const auto& [state, clips] : states)
        for (const AnimationClip& clip : clips) motions[NameHash(state)].emplace_back(clip, partNames);
}

const std::vector<PreparedClip>* Clips::Find(int32_t state) const {
    auto found = motions.find(state);
    return found == motions.end() ? nullptr : &found->second;
}

void Clips::ReportMissing(int32_t state) const {
    if (!reported.insert(state).second) return;
    std::string known;
    for (const auto& [name, clips] : states) known += (known.empty() ? "" : ", ") + name;
    Log::Error("The clips '{}' have no state with the hash {}. They have {}.", Name(), state, known);
}
