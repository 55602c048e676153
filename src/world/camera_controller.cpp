/*
 * Static calls through which other code steers the main camera, handed on to the movement and zoom
 * components on one object. Without a movement controller, commands do nothing and questions
 * answer with an empty view, false or the origin. Framing and Revealing only work out a view; the
 * camera moves when a caller passes one on, for instance to Visit.
 */
#include "world/camera_controller.h"

#include "engine/canvas/canvas.h"
#include "engine/world/camera.h"
#include "engine/world/shape.h"
#include "world/camera_movement.h"

namespace {
template <class T>
T* OfCamera() {
    // Looked up on each call, so no pointer outlives the camera.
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
void CameraController::FocusEveryFrame(Weak<SceneObject> object, vec2 offset) {
    auto* movement = Movement();
    if (!movement) return;
    movement->followed = std::move(object);
    // The offset lies on the ground: its y becomes the world's z.
    movement->followedFrom = {offset.x, 0, offset.y};
}
void CameraController::StopFocusEveryFrame() { FocusEveryFrame(nullptr); }
void CameraController::StopFollowing(const SceneObject& object) {
    // Only the object still being followed ends it, so a late call for an earlier one leaves its
    // successor alone.
    if (auto* movement = Movement(); movement && movement->followed.Get() == &object) StopFocusEveryFrame();
}

void CameraController::SetPositionSpeedBased(vec3 point, float speed, Ease ease) {
    if (auto* movement = Movement()) movement->MoveTo(point, speed, ease);
}
void CameraController::SetZoomSpeedBased(float size, float speed) {
    if (auto* zoom = OfCamera<CameraZoomController>()) zoom->ZoomTo(size, speed, Ease::OutQuad);
}

void CameraController::Visit(const CameraView& view) {
    if (auto* movement = Movement()) movement->Visit(view);
}
void CameraController::EndVisit() {
    if (auto* movement = Movement()) movement->EndVisit();
}
void CameraController::EndVisitAt(vec3 point) {
    if (auto* movement = Movement()) movement->EndVisitAt(point);
}

// The window's middle lies where the thing keeps within the part. x and y are those of the window, in units of the
// world.
static CameraView Look(const Bounds& thing, const Box& part, bool isLeastChange) {
    CameraMovementController* movement = Movement();
    if (!movement) return {};
    quat rotation = movement->Owner().World().rotation;
    auto inWindow = [back = glm::inverse(rotation)](vec3 point) { return vec2(back * point); };
    vec2 low(INFINITY), high(-INFINITY);
    for (int corner = 0; corner < 8; corner++) {
        // The three bits of the number pick a corner: 5 gives (0.5, -0.5, 0.5). All eight are
        // needed, since a turned camera may find the outermost at any of them.
        vec3 side((corner & 1) - 0.5f, (corner >> 1 & 1) - 0.5f, (corner >> 2) - 0.5f);
        vec2 at = inWindow(thing.center + side * thing.size);
        low = glm::min(low, at);
        high = glm::max(high, at);
    }
    CameraView aim = movement->Aim();
    // Size is half the height seen: 10 shows 20 units from bottom to top, and the width follows
    // the window's shape.
    vec2 shape = 2.f * vec2(Canvas::WindowSize().x / Canvas::WindowSize().y, 1);  // of the window, for a size of 1
    // A thing 12 high in a part half as high as the window needs 12 / (2 * 0.5) = 12.
    vec2 needed = (high - low) / (shape * vec2(part.width, part.height));
    vec2 limits = OfCamera<CameraZoomController>()->zoom;
    // The tighter direction decides, but the zoom limits win, so a very large thing may not fit.
    float size = std::clamp(std::max(needed.x, needed.y), limits.x, limits.y);
    // Revealing never zooms in from the present aim.
    if (isLeastChange) size = std::max(size, aim.size);
    // The farthest the middle may go before the thing's low edge leaves the part. With low 10, a
    // part from 0 to 1, size 5 and a shape of 2 it is 10 + 5 = 15; a high of 12 makes the least 7.
    vec2 most = low - (vec2(part.x, part.y) - 0.5f) * shape * size;
    vec2 least = high - (vec2(part.x + part.width, part.y + part.height) - 0.5f) * shape * size;
    vec2 middle = (least + most) / 2.f;
    // Between 7 and 15 an aim at 9 stays and one at 20 moves to 15. If the thing does not fit,
    // least exceeds most and both bounds fall together on the middle.
    if (isLeastChange) middle = glm::clamp(inWindow(aim.point), glm::min(least, middle), glm::max(most, middle));
    // The middle lies on a plane through the origin, so it is carried along the view direction
    // down to the ground.
    return {Ray{rotation * vec3(middle, 0), rotation * vec3(0, 0, 1)}.OnGround(), size};
}
CameraView CameraController::Framing(const Bounds& thing, const Box& part) { return Look(thing, part, false); }
CameraView CameraController::Revealing(const Bounds& thing, const Box& part) { return Look(thing, part, true); }

bool CameraController::PositionIsVisible(vec3 point) {
    auto* movement = Movement();
    if (!movement) return false;
    vec2 seen = movement->Lens().ToViewport(point);
    // Clamping leaves the point unchanged only inside the window, edges included.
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
    auto* movement = Movement();
    if (!movement) return;
    // Switches the cameras themselves and leaves their objects as they are.
    for (const Weak<Camera>& camera : movement->Owner().Below<Camera>(true)) camera->SetEnabled(on);
}
void CameraController::TurnOff() { SwitchCamera(false); }
void CameraController::TurnOn() { SwitchCamera(true); }
