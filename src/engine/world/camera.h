#pragma once
#include "engine/scene/scene_object.h"

struct Ray {
    vec3 origin, direction;
    vec3 OnGround() const { return origin - direction * (origin.y / direction.y); }  // where its height is 0
};

// Sees the world without perspective, along its object's z. Of several that are on, the newest is on top.
class Camera : public Behaviour {
public:
    float size = 30;  // half the height it sees
    float nearPlane = 0, farPlane = 1000;
    FIELDS(size, nearPlane, farPlane);

    // These answer also while it is off.
    Ray PixelRay(vec2 pixel) const;     // from the window's lower left corner
    Ray ViewportRay(vec2 point) const;  // 0..1
    vec3 ToViewport(vec3 world) const;  // x, y: 0..1 in the window; z: distance
    Box PixelRect() const;              // its place in the window
    mat4 View() const;                  // from the world to the window: x and y -1..1, near to far -1..1
    vec3 Seen() const;                  // the ground in the middle of the window

    void LookAt(vec3 ground);  // from where it lies in the middle of all that can be drawn

    static Camera* Newest();  // null: the world is neither drawn nor hit

protected:
    void OnAwake() override;
    void OnDestroy() override;
};
