/*
 * Tells which bodies, taken as points, enter and leave which boxes. AdvanceAll refreshes the
 * volumes that moved, lays the grid of places anew if there is news, and then has bodies compare
 * themselves with what lies around them. A pair is kept in the body's `within`, and both ways out
 * go through Leave.
 */
#include "engine/world/trigger_volume.h"

#include "engine/world/running_list.h"
#include "engine/world/squares.h"

namespace {
RunningList<TriggerBody> bodies;
RunningList<TriggerVolume> volumes;
Squares<Weak<TriggerVolume>> places;
bool isNews = false;  // since then some came or went
}  // namespace

void TriggerBody::OnEnable() {
    bodies.Add(*this);
    // One off the present version, so the next AdvanceAll compares this body even if it never
    // moves.
    version = Owner().WorldVersion() - 1;
}
void TriggerBody::OnDisable() {
    // Leave takes the entry out before it publishes, so the Ref made here keeps the volume alive
    // through the call.
    bodies.Remove(*this);
    while (!within.empty()) Leave(*Ref(within.back()));
}

void TriggerVolume::OnEnable() {
    volumes.Add(*this);
    version = Owner().WorldVersion() - 1;
}
void TriggerVolume::OnDisable() {
    volumes.Remove(*this);
    // HasMoved is no longer asked of a volume that left the list, so the grid learns of it here.
    isNews = true;
    bodies.Each([this](TriggerBody& body) { body.Leave(*this); });
}

// Volumes seldom move, and most people stand: only who moved is compared, with what lies around him.
void TriggerVolume::AdvanceAll() {
    volumes.Each([](TriggerVolume& volume) { isNews |= volume.HasMoved(); });
    bool isNew = std::exchange(isNews, false);
    if (isNew) {
        places.Clear();
        volumes.Each(
            [](TriggerVolume& volume) { places.AddBetween(volume.bounds.Low(), volume.bounds.High(), volume); });
    }
    bodies.Each([isNew](TriggerBody& body) {
        uint32_t now = body.Owner().WorldVersion();
        if (std::exchange(body.version, now) != now || isNew) body.Compare();
    });
}

bool TriggerVolume::HasMoved() {
    if (version == Owner().WorldVersion()) return false;
    toBox = glm::inverse(Owner().WorldMatrix());
    bounds = WorldBounds();
    version = Owner().WorldVersion();
    return true;
}

bool TriggerVolume::Contains(vec3 point) const {
    // Doubled, to compare with the full size: at size 4 an offset of 1.5 gives 3 and is inside,
    // 2.5 gives 5 and is outside.
    vec3 from = glm::abs(vec3(toBox * vec4(point, 1)) - center) * 2.0f;
    return from.x <= size.x && from.y <= size.y && from.z <= size.z;
}

void TriggerBody::Compare() {
    const vec3 at = Owner().WorldMatrix()[3];
    for (size_t i = within.size(); i-- > 0;)
        if (i < within.size() && !within[i]->Contains(at)) Leave(*Ref(within[i]));  // a subscriber may end some
    places.EachBetween(at, at, [&](const Weak<TriggerVolume>& place) {
        Ref<TriggerVolume> volume(place.Get());
        if (!volume || !volume->Contains(at) || !volume->Running() || !Running()) return;
        if (std::find(within.begin(), within.end(), volume) != within.end()) return;
        // Entered before publishing, so a subscriber that disables either side finds the pair and
        // ends it with an exit.
        within.push_back(volume);
        volume->onEnter.Publish(*this);
    });
}

void TriggerBody::Leave(TriggerVolume& volume) {
    if (std::erase(within, Ref(volume))) volume.onExit.Publish(*this);
}
