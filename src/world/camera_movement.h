#pragma once
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "engine/world/shape.h"
#include "world/camera_controller.h"

class Camera;
class UiActionViewCamera;

ENUM(CameraAxis, BOTH, HORIZONTAL, VERTICAL);

// Beside the world camera: the player drags the land, lets it glide, and never sees what lies beyond its bounds, nor
// leaves the hospital behind. A place of the view is the point on the ground in the middle of the window.
class CameraMovementController : public Behaviour {
public:
    static Weak<CameraMovementController> Instance();  // of the newest camera; none without a world

    float moveSpeed = 15;        // how fast the view follows the finger
    float inertiaFadeSpeed = 5;  // how fast gliding ends
    CameraAxis axis{};           // of the world: x, z or both
    float cameraAngle = 45;      // between the window's sides and the world's x, in degrees
    FIELDS(moveSpeed, inertiaFadeSpeed, axis, cameraAngle);

    // Opposite corners of the land. With the second one at positive x and z they span a rectangle along the world's
    // axes, otherwise one along the window's.
    void SetBounds(const SceneObject& leftBottom, const SceneObject& rightTop);
    std::optional<Bounds> hospital;                 // the middle of the player's view stays over it
    void SetListening(bool to) { listening = to; }  // to swipes
    bool Listening() const { return listening; }

    Camera& Lens() const;  // through which one sees: the main camera, or that for rooms
    vec3 Seen() const;
    void FocusOn(vec3 point);  // at once
    void MoveTo(vec3 point, float speed, Ease ease);
    bool IsMoving() const { return focusTween && focusTween->IsPlaying(); }  // the player may end it
    void Stop();                                                             // where it is
    void Visit(const CameraView& view);
    void EndVisit();
    void EndVisitAt(vec3 point);
    void EndFlight();
    void Bring(vec3 point, vec2 toPixel);  // of the ground, as far as the hospital stays in sight
    CameraView Aim() const;                // what is seen, or is about to be
    Weak<SceneObject> followed;            // seen in every frame, or a place beside it; none: the view is free
    vec3 followedFrom{0};

private:
    void OnAwake() override;
    void OnEnable() override;
    void OnUpdate(float seconds) override;
    void OnLateUpdate(float) override;
    void Hear(const Gesture& gesture);
    void Place(vec3 point);
    vec3 OverHospital(vec3 point, float size) const;  // the nearest from which a good part of it is seen
    vec3 Clamped(vec3 point) const;
    vec3 Led(vec3 point, vec3 from) const;
    void ReturnTo(vec3 point);

    enum class Status { None, Swipe, Inertia } status{};
    bool listening = true;
    vec2 finger{0};
    vec3 target{0}, lastMove{0};
    std::optional<std::pair<vec3, vec3>> bounds;
    Ref<Tween> focusTween;
    Weak<UiActionViewCamera> rooms;
};

// Beside it: two fingers or the wheel change how much one sees. What lies under them stays there.
class CameraZoomController : public Behaviour {
public:
    float zoomInverseSpeed = 750;  // so many units of a pinch lead from one end to the other
    vec2 zoom{24, 104};            // half the height that is seen, from the closest to the farthest
    FIELDS(zoomInverseSpeed, zoom);

    void SetZoom(float factor);  // 0 the closest, 1 the farthest
    void SetOrthographicSize(float size) { SetZoom((size - zoom.x) / (zoom.y - zoom.x)); }
    void ZoomTo(float size, float speed, Ease ease);
    bool IsMoving() const { return zoomTween && zoomTween->IsPlaying(); }
    void Stop();

private:
    void OnEnable() override;
    void OnDisable() override { EndPinch(); }
    void Hear(const Gesture& gesture);
    void EndPinch();
    Camera& Lens() const;

    bool wasCameraMovementEnabled = false;  // before the pinch
    Ref<Tween> zoomTween;
};
