#include "engine/world/trigger_volume.h"

#include "engine/world/running_list.h"
#include "engine/world/squares.h"

namespace {
RunningList<TriggerBody> bodies;
RunningList<TriggerVolume> volumes;

struct Point {
    Ref<TriggerBody> body;
    vec3 at;
};
Squares<Point> points;  // of this round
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
    bodies.Each([](TriggerBody& body) {
        vec3 at = body.Owner().WorldMatrix()[3];
        points.Add(at, {Ref(body), at});
    });
    volumes.Each([](TriggerVolume& volume) { volume.Compare(); });
    points.Clear();
}

void TriggerVolume::Compare() {
    const mat4& world = Owner().WorldMatrix();
    if (version != Owner().WorldVersion()) {
        toBox = glm::inverse(world);
        bounds = WorldBounds();
        version = Owner().WorldVersion();
    }
    for (size_t i = inside.size(); i-- > 0;) {
        if (i >= inside.size()) continue;  // a subscriber has ended some
        if (!Contains(inside[i]->Owner().WorldMatrix()[3])) Leave(*Ref(inside[i]));
    }
    points.EachBetween(bounds.Low(), bounds.High(), [this](const Point& point) {
        if (!Contains(point.at) || std::find(inside.begin(), inside.end(), point.body) != inside.end()) return;
        if (!point.body->Running() || !Running()) return;
        inside.push_back(point.body);
        onEnter.Publish(*point.body);
    });
}

bool TriggerVolume::Contains(vec3 point) const {
    vec3 from = glm::abs(vec3(toBox * vec4(point, 1)) - center) * 2.0f;
    return from.x <= size.x && from.y <= size.y && from.z <= size.z;
}

void TriggerVolume::Leave(TriggerBody& body) {
    if (std::erase(inside, Ref(body))) onExit.Publish(body);
}
