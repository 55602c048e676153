#pragma once
#include "engine/base/enum.h"
#include "engine/flow/observable.h"
#include "engine/scene/scene_object.h"

ENUM(Axis, X, Y);
ENUM(Edge, Left, Right, Bottom, Top);

// The rectangle of an interface object, hung on that of its parent. y points up, and one unit is a pixel of a window of
// 1080 x 1920. The object stands at the pivot: writing its pose changes `position`.
class Rect : public Behaviour, public IPlacement {
public:
    vec2 anchorMin{0.5f}, anchorMax{0.5f};  // 0..1 in the parent; apart, the size follows the parent's
    vec2 pivot{0.5f};
    vec2 position{0};     // of the pivot, from the same point between the anchors
    vec2 sizeDelta{100};  // the size, less what the anchors span
    FIELDS(anchorMin, anchorMax, pivot, position, sizeDelta);

    vec2 Size() const;
    Box Local() const;  // around the pivot, in units
    Box World() const;  // in the window, in pixels

    void SetSize(Axis axis, float size);                // keeps anchors and pivot
    void SetInset(Edge edge, float inset, float size);  // moves the anchors to that edge
    void RebuildLayout();                               // now, with everything below
    Observable<vec2>& OnResize();                       // whatever the cause; told before the frame is drawn

    static Rect* Of(const SceneObject& object) { return static_cast<Rect*>(object.Placement()); }
    Rect* Parent() const { return Owner().Parent() ? Of(*Owner().Parent()) : nullptr; }

    vec3 PlacedAt(vec3 own) const override;
    void PlaceAt(vec3 to) override;

private:
    friend class Layout;
    friend class DrawOrder;
    vec2 Offset(vec2 parentSize, vec2 parentPivot) const;  // from the parent's pivot to ours, without `position`
    Subject<vec2> onResize;
    vec2 told{-1};
    bool watched = false;
};
