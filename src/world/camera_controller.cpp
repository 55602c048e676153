#include "world/camera_controller.h"

#include "engine/tween/tween.h"
#include "engine/world/camera.h"

namespace {
Ref<Tween> focusTween, zoomTween;

// Where the camera must stand to see this point in the middle: it keeps its height and its direction.
vec3 PositionFor(const Camera& camera, vec3 point) {
    vec3 seen = camera.ViewportRay({0.5f, 0.5f}).OnGround();
    vec3 position = camera.Owner().World().position;
    return {position.x + point.x - seen.x, position.y, position.z + point.z - seen.z};
}

void Replace(Ref<Tween>& running, Ref<Tween> next) {
    if (running) running->Pause();
    running = next->Play();
}
}  // namespace

void CameraController::FocusOn(vec3 point) {
    Camera* camera = Camera::Newest();
    if (!camera) return;
    Stop();
    camera->Owner().SetWorld({PositionFor(*camera, point), camera->Owner().World().rotation});
}

void CameraController::SetPositionSpeedBased(vec3 point, float speed, Ease ease) {
    Camera* camera = Camera::Newest();
    if (!camera) return;
    vec3 end = PositionFor(*camera, point);
    float seconds = glm::distance(camera->Owner().World().position, end) / speed;
    Replace(focusTween, TweenPosition(camera->Owner(), end, seconds)->SetEase(ease));
}

void CameraController::SetZoomSpeedBased(float size, float speed) {
    Camera* camera = Camera::Newest();
    if (!camera) return;
    float seconds = std::abs(size - camera->size) / speed;
    Replace(zoomTween, TweenTo(*camera, &Camera::size, size, seconds)->SetEase(Ease::OutQuad));
}

void CameraController::Stop() {
    for (const Ref<Tween>& tween : {focusTween, zoomTween})
        if (tween) tween->Pause();
}
