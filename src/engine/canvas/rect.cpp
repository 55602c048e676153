/*
 * Works out where an interface rectangle lies and how large it is, from its parent and its own
 * anchors, whenever somebody asks; the size is not cached. `Size` climbs to the topmost rectangle,
 * and the other questions build on it. `PlacedAt` turns `position` into a pose and `PlaceAt`
 * undoes that with the same `Offset`, so the two must change together.
 */
#include "engine/canvas/rect.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"

static bool FillsWindow(const Rect& rect) { return bool(rect.Owner().Get<Canvas>()); }

vec2 Rect::Size() const {
    // With a parent 1000 wide, anchors at 0.25 and 0.75 and a `sizeDelta` of -20, the width is
    // 480.
    if (const Rect* parent = Parent()) return parent->Size() * (anchorMax - anchorMin) + sizeDelta;
    return FillsWindow(*this) ? Canvas::WindowSize() / Canvas::PixelsPerUnit() : sizeDelta;
}

Box Rect::Local() const {
    vec2 size = Size(), from = -pivot * size;
    return {from.x, from.y, size.x, size.y};
}

Box Rect::World() const {
    const mat4& world = Owner().WorldMatrix();
    Box local = Local();
    vec2 low(INFINITY), high(-INFINITY);
    // All four are needed, since a turned object may have its extremes at any of them.
    for (vec2 corner : {vec2(0, 0), vec2(0, 1), vec2(1, 0), vec2(1, 1)}) {
        vec2 at(world * vec4(local.x + corner.x * local.width, local.y + corner.y * local.height, 0, 1));
        low = glm::min(low, at);
        high = glm::max(high, at);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

vec2 Rect::Offset(vec2 parentSize, vec2 parentPivot) const {
    return parentSize * (glm::mix(anchorMin, anchorMax, pivot) - parentPivot);
}

vec3 Rect::PlacedAt(vec3 own) const {
    if (const Rect* parent = Parent()) return vec3(Offset(parent->Size(), parent->pivot) + position, own.z);
    return FillsWindow(*this) ? vec3(pivot * Canvas::WindowSize(), 0) : own;
}

void Rect::PlaceAt(vec3 to) {
    if (const Rect* parent = Parent()) position = vec2(to) - Offset(parent->Size(), parent->pivot);
}

void Rect::SetSize(Axis axis, float size) {
    int i = int(axis);
    float parentSize = Parent() ? Parent()->Size()[i] : 0;
    sizeDelta[i] = size - parentSize * (anchorMax[i] - anchorMin[i]);
}

void Rect::SetInset(Edge edge, float inset, float size) {
    int i = edge == Edge::Left || edge == Edge::Right ? 0 : 1;
    bool far = edge == Edge::Right || edge == Edge::Top;
    anchorMin[i] = anchorMax[i] = far;
    sizeDelta[i] = size;
    // For a size of 100, an inset of 10 and a pivot of 0.25, this gives 35 from the near edge and
    // -85 from the far one.
    position[i] = far ? -inset - size * (1 - pivot[i]) : inset + size * pivot[i];
}

void Rect::RebuildLayout() { Layout::Rebuild(*this); }

Observable<vec2>& Rect::OnResize() {
    if (!std::exchange(watched, true)) told = Size();
    return onResize;
}
