#pragma once
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"

// Beside the camera of a center: the player drags the land under the finger, lets it glide, and zooms.
class CameraMovement : public Behaviour {
public:
    float inertiaFadeSpeed = 5;          // how fast gliding ends
    float closest = 24, farthest = 104;  // half the height that the camera sees
    float zoomInverseSpeed = 750;        // so many units of a pinch lead from one end to the other
    vec3 leftBottomBound{-100, 0, -100}, rightTopBound{100, 0, 100};  // of what can be in the middle of the window
    FIELDS(inertiaFadeSpeed, closest, farthest, zoomInverseSpeed, leftBottomBound, rightTopBound);

private:
    void OnEnable() override;
    void OnUpdate(float seconds) override;
    void OnLateUpdate(float) override;
    void Hear(const Gesture& gesture);
    void Drag(vec2 from, vec2 to);
    void Zoom(float change);

    bool isDragging = false;
    vec2 finger{0};
    vec3 lastMove{0}, glide{0};  // glide: units a second
};
