#include "world/camera_movement.h"

#include "engine/world/camera.h"
#include "world/camera_controller.h"

void CameraMovement::OnEnable() {
    untilDisabled += Input::OnGesture().Subscribe([this](const Gesture& gesture) { Hear(gesture); });
}

void CameraMovement::Hear(const Gesture& gesture) {
    if (gesture.overInterface) return;
    switch (gesture.kind) {
        case GestureKind::SwipeStart:
            CameraController::Stop();
            isDragging = true;
            glide = lastMove = vec3(0);
            finger = gesture.start;
            [[fallthrough]];
        case GestureKind::Swipe:
            if (isDragging && gesture.touches < 2) Drag(std::exchange(finger, gesture.now), gesture.now);
            break;
        case GestureKind::SwipeEnd: isDragging = false; break;
        case GestureKind::PinchIn: Zoom(gesture.delta); break;
        case GestureKind::PinchOut: Zoom(-gesture.delta); break;
        default: break;
    }
}

void CameraMovement::Drag(vec2 from, vec2 to) {
    Camera& camera = *Owner().Get<Camera>();
    vec3 step = camera.PixelRay(from).OnGround() - camera.PixelRay(to).OnGround();
    Owner().SetPosition(Owner().Local().position + step);
    lastMove += step;
}

void CameraMovement::Zoom(float change) {
    Camera& camera = *Owner().Get<Camera>();
    CameraController::Stop();
    camera.size = std::clamp(camera.size + change / zoomInverseSpeed * (farthest - closest), closest, farthest);
}

void CameraMovement::OnUpdate(float seconds) {
    if (seconds <= 0) return;
    if (isDragging) {
        glide = glm::mix(glide, std::exchange(lastMove, vec3(0)) / seconds, 0.5f);  // a mean of the last few frames
        return;
    }
    if (glm::length(glide) < 1) return;
    Owner().SetPosition(Owner().Local().position + glide * seconds);
    glide *= 1 - std::min(inertiaFadeSpeed * seconds, 1.f);
}

void CameraMovement::OnLateUpdate(float) {
    vec3 seen = Owner().Get<Camera>()->ViewportRay({0.5f, 0.5f}).OnGround();
    vec3 allowed = glm::clamp(seen, leftBottomBound, rightTopBound);
    if (allowed != seen)
        Owner().SetPosition(Owner().Local().position + vec3(allowed.x - seen.x, 0, allowed.z - seen.z));
}
