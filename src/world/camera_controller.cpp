#include "world/camera_controller.h"

#include "engine/world/camera.h"
#include "world/camera_movement.h"

namespace {
template <class T>
T* OfCamera() {
    auto movement = CameraMovementController::Instance();
    return movement ? movement->Owner().Get<T>().Get() : nullptr;
}
CameraMovementController* Movement() { return OfCamera<CameraMovementController>(); }
}  // namespace

void CameraController::SetBounds(const SceneObject& leftBottom, const SceneObject& rightTop) {
    if (auto* movement = Movement()) movement->SetBounds(leftBottom, rightTop);
}

void CameraController::FocusOn(vec3 point) {
    if (auto* movement = Movement()) movement->FocusOn(point);
}
void CameraController::FocusEveryFrame(std::function<vec3()> point) {
    if (auto* movement = Movement()) movement->followed = std::move(point);
}
void CameraController::StopFocusEveryFrame() { FocusEveryFrame(nullptr); }

void CameraController::SetPositionSpeedBased(vec3 point, float speed, Ease ease) {
    if (auto* movement = Movement()) movement->MoveTo(point, speed, ease);
}
void CameraController::SetZoomSpeedBased(float size, float speed) {
    if (auto* zoom = OfCamera<CameraZoomController>()) zoom->ZoomTo(size, speed, Ease::OutQuad);
}

bool CameraController::PositionIsVisible(vec3 point) {
    auto* camera = OfCamera<Camera>();
    if (!camera) return false;
    vec2 seen = camera->ToViewport(point);
    return seen == glm::clamp(seen, 0.f, 1.f);
}
vec3 CameraController::PointInPlane() {
    auto* movement = Movement();
    return movement ? movement->Seen() : vec3(0);
}

Weak<SceneObject> CameraController::GetCameraTarget(std::string_view tag) {
    for (const Ref<SceneObject>& root : SceneObject::Roots())
        for (const Weak<CameraTarget>& target : root->Below<CameraTarget>(false))
            if (target->cameraTargetTag == tag) return target->Owner();
    return nullptr;
}

static void SwitchCamera(bool on) {
    if (auto* camera = OfCamera<Camera>()) camera->SetEnabled(on);
}
void CameraController::TurnOff() { SwitchCamera(false); }
void CameraController::TurnOn() { SwitchCamera(true); }
