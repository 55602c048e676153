#include "engine/world/trigger_volume.h"

#include "engine/world/running_list.h"

namespace {
RunningList<TriggerBody> bodies;
RunningList<TriggerVolume> volumes;

struct Point {
    Ref<TriggerBody> body;
    vec3 at;
};
std::vector<Point> points;  // of this round
}  // namespace

void TriggerBody::OnEnable() { bodies.Add(*this); }
void TriggerBody::OnDisable() {
    bodies.Remove(*this);
    volumes.Each([this](TriggerVolume& volume) { volume.Leave(*this); });
}

void TriggerVolume::OnEnable() { volumes.Add(*this); }
void TriggerVolume::OnDisable() {
    volumes.Remove(*this);
    while (!inside.empty()) Leave(*Ref(inside.back()));
}

void TriggerVolume::AdvanceAll() {
    if (volumes.Empty()) return;
    bodies.Each([](TriggerBody& body) { points.push_back({Ref(body), vec3(body.Owner().WorldMatrix()[3])}); });
    volumes.Each([](TriggerVolume& volume) { volume.Compare(); });
    points.clear();
}

void TriggerVolume::Compare() {
    const mat4& world = Owner().WorldMatrix();
    if (version != Owner().WorldVersion()) {
        toBox = glm::inverse(world);
        bounds = WorldBounds();
        version = Owner().WorldVersion();
    }
    vec3 reach = bounds.size * 0.5f;
    for (const Point& point : points) {
        vec3 off = glm::abs(point.at - bounds.center);
        bool isNear = off.x <= reach.x && off.z <= reach.z;
        if (!isNear && inside.empty()) continue;  // nearly everybody
        vec3 from = glm::abs(vec3(toBox * vec4(point.at, 1)) - center) * 2.0f;
        bool isIn = from.x <= size.x && from.y <= size.y && from.z <= size.z;
        bool wasIn = std::find(inside.begin(), inside.end(), point.body) != inside.end();
        if (isIn == wasIn || !point.body->Running() || !Running()) continue;  // a subscriber may have ended either
        if (!isIn) {
            Leave(*point.body);
            continue;
        }
        inside.push_back(point.body);
        onEnter.Publish(*point.body);
    }
}

void TriggerVolume::Leave(TriggerBody& body) {
    if (std::erase(inside, Ref(body))) onExit.Publish(body);
}
