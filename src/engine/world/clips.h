#pragma once
#include <map>
#include <span>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/content/content.h"

// Where some parts of a body are at one moment, measured from their rest.
struct ClipKey {
    float at = 0;                                   // seconds
    std::map<std::string, vec3> turn, move, scale;  // by the part's name; turns in degrees
    FIELDS(at, turn, move, scale);
};

// Calls a method on the animator's object.
struct ClipEvent {
    float at = 0;
    std::string call, with;
    FIELDS(at, call, with);
};

struct AnimationClip {
    float length = 1;
    bool loop = false;
    bool varies = false;  // each round is drawn anew from those of its state
    float pace = 0;       // units a second that its legs cover; 0: it goes nowhere
    std::vector<ClipKey> keys;
    std::vector<ClipEvent> events;
    FIELDS(length, loop, varies, pace, keys, events);
};

// How a part is off its rest.
struct PartPose {
    quat turn{1, 0, 0, 0};
    vec3 move{0}, scale{1};
    bool operator==(const PartPose&) const = default;
};
PartPose Mix(const PartPose& from, const PartPose& to, float share);

// A clip made ready: the curves through its keys as poses at even steps.
struct PreparedClip {
    PreparedClip(const AnimationClip& clip, std::span<const std::string> partNames);
    PartPose At(float time, size_t track) const;

    float length;
    bool loop, varies;
    float pace;
    float reach = 0;                // how far it takes a part away from its rest
    std::vector<ClipEvent> events;  // in order of time
    std::vector<size_t> parts;      // of each track: an index into the names of all parts, rising

private:
    float stepsPerSecond;
    std::vector<PartPose> poses;  // of all tracks at the start, then of all after one step...
};

// The movements of one kind of body. An animator plays them by the hash of their name; where a state has several
// clips, chance draws one at each entry.
class Clips : public Asset {
public:
    std::map<std::string, std::vector<AnimationClip>> states;
    FIELDS(states);
    void OnLoaded() override;

    const std::vector<std::string>& PartNames() const { return partNames; }
    // Null for a state that these clips lack.
    const std::vector<PreparedClip>* Find(int32_t state) const;
    void ReportMissing(int32_t state) const;  // once for each

private:
    std::vector<std::string> partNames;
    std::unordered_map<int32_t, std::vector<PreparedClip>> motions;
    mutable std::unordered_set<int32_t> reported;
};
