/*
 * Moves and zooms the view of the world, by hand and for the game. Gestures set a target that
 * OnUpdate() approaches, the game starts tweens or flights, and OnLateUpdate() then follows an
 * object and holds the result within the bounds. Both controllers work through Lens(), the main
 * camera or, during visits, the one for rooms. EndFlight() hands the view back to the main camera
 * only when the rooms are unlocked, so the order of Unlock(), Lock() and Stop() matters.
 */
#include "world/camera_movement.h"

#include "engine/system/window.h"
#include "engine/tween/tween.h"
#include "engine/world/camera.h"
#include "world/action_view_camera.h"

namespace {
Weak<CameraMovementController> newest;

constexpr float slowest = 3;         // units a second: a slower glide has ended
constexpr float flightTime = 0.45f;  // seconds

float Part(float speed, float seconds) { return std::min(speed * seconds, 1.f); }

// Where the middle of a view must be to show nothing beyond the bounds. One that is wider keeps to the upper one.
float Clamped(float middle, float half, float lower, float upper) {
    return std::min(std::max(middle, lower + half), upper - half);
}
}  // namespace

Weak<CameraMovementController> CameraMovementController::Instance() {
    if (!newest) newest = FindFirst<CameraMovementController>();
    return newest;
}

Camera& CameraMovementController::Lens() const { return *(rooms->IsActive() ? rooms->Owner() : Owner()).Get<Camera>(); }

vec3 CameraMovementController::Seen() const { return Lens().Seen(); }

void CameraMovementController::OnAwake() {
    newest = this;
    rooms = Owner().Below<UiActionViewCamera>(true).at(0);
    Place(Seen());
}

void CameraMovementController::OnEnable() {
    untilDisabled += Input::OnGesture().Subscribe([this](const Gesture& gesture) { Hear(gesture); });
}

void CameraMovementController::Place(vec3 point) { Lens().LookAt(point); }

// ---- by hand

void CameraMovementController::Hear(const Gesture& gesture) {
    if (!listening || gesture.overInterface) return;
    switch (gesture.kind) {
        case GestureKind::SwipeStart:
            Stop();
            followed = nullptr;
            status = Status::Swipe;
            target = Seen();
            finger = gesture.start;
            [[fallthrough]];
        case GestureKind::Swipe: {
            if (status != Status::Swipe || gesture.touches > 1) return;
            const Camera& camera = Lens();
            vec3 step = camera.PixelRay(gesture.now).OnGround() - camera.PixelRay(finger).OnGround();
            finger = gesture.now;
            // Steps add up on the target, not on what is seen, because the view lags behind the
            // finger.
            vec3 wanted = target;
            if (axis != CameraAxis::VERTICAL) wanted.x -= step.x;
            if (axis != CameraAxis::HORIZONTAL) wanted.z -= step.z;
            target = Led(wanted, target);
            break;
        }
        case GestureKind::SwipeEnd:
            if (status == Status::Swipe) status = Status::Inertia;
            break;
        default: break;
    }
}

void CameraMovementController::OnUpdate(float seconds) {
    if (status == Status::None) return;
    vec3 seen = Seen();
    if (status == Status::Swipe) {
        // At speed 15 and a sixtieth of a second the view covers a quarter of the rest. Part()
        // ends at 1, so a long frame cannot overshoot. The step is kept for gliding on.
        lastMove = (target - seen) * Part(moveSpeed, seconds);
        return Place(seen + lastMove);
    }
    Place(Led(seen + lastMove, seen));
    lastMove *= 1 - Part(inertiaFadeSpeed, seconds);
    if (glm::length(lastMove) < slowest * seconds) status = Status::None;
}

// ---- by the game

void CameraMovementController::FocusOn(vec3 point) {
    // Unlocked first: while the rooms are locked, EndFlight() inside Stop() would leave them
    // active, and Place() would move their camera instead of the main one.
    rooms->Unlock();
    Stop();
    followed = nullptr;
    Place(point);
}

void CameraMovementController::MoveTo(vec3 point, float speed, Ease ease) {
    rooms->Unlock();  // he is shown something else: no way back from the room he may just be leaving
    Stop();
    followed = nullptr;
    vec3 end(point.x, 0, point.z);
    focusTween = TweenTo<vec3>(
        *this, [this] { return Seen(); }, [this](vec3 value) { Place(value); }, end,
        glm::distance(Seen(), end) / speed);
    focusTween->SetEase(ease)->Play();
}

// Leaves `followed` alone: whoever leads the view elsewhere clears it, too, or OnLateUpdate()
// would fetch the view back.
void CameraMovementController::Stop() {
    if (focusTween) focusTween->Pause();
    EndFlight();
    status = Status::None;
}

// ---- visits

CameraView CameraMovementController::Aim() const {
    return rooms->Destination().value_or(CameraView{Seen(), Lens().size});
}

void CameraMovementController::Visit(const CameraView& view) {
    // Only the first visit sets out from the main camera. A later one flies on from what is seen
    // now.
    if (!rooms->IsActive()) rooms->Activate({Seen(), Lens().size});
    // Locked before both calls of Stop(), since these run EndFlight(), which would otherwise close
    // the rooms at once.
    rooms->Lock();
    Stop();
    followed = nullptr;
    Owner().Get<CameraZoomController>()->Stop();
    rooms->FocusOnWorldPointAnimated(view, flightTime, [this] { EndFlight(); });
}

// What he has just looked at stays before him. From a room at the rim he would see mostly forest.
void CameraMovementController::EndVisit() {
    if (rooms->IsLocked()) ReturnTo(OverHospital(Aim().point, Owner().Get<Camera>()->size));
}

// Also while he is on his way back.
void CameraMovementController::EndVisitAt(vec3 point) {
    if (rooms->IsActive()) ReturnTo({point.x, 0, point.z});
}

void CameraMovementController::ReturnTo(vec3 point) {
    // The main camera still has its size from before the first visit. Unlocking after Visit(),
    // which locks, lets the landing hand the view back.
    Visit({point, Owner().Get<Camera>()->size});
    rooms->Unlock();
}

// When no room holds the view, the main camera goes on from here. So a way back that was cut short is forgotten: the
// player is where he wants to be.
void CameraMovementController::EndFlight() {
    rooms->Stop();
    if (!rooms->IsActive() || rooms->IsLocked()) return;
    // Read before Deactivate(), after which Lens() is the main camera.
    CameraView seen{Seen(), Lens().size};
    rooms->Deactivate();
    Place(seen.point);
    Lens().size = seen.size;
}

// ---- bounds

vec3 CameraMovementController::OverHospital(vec3 point, float size) const {
    if (!hospital) return point;
    // The inset is at most half the hospital, so the limits of the clamp don't cross. At size 80
    // it is 28; a hospital 40 wide allows only 20, and thus just its middle.
    vec3 inset = glm::min(hospital->size / 2.f, vec3(size * 0.35f));
    return {glm::clamp(point.x, hospital->Low().x + inset.x, hospital->High().x - inset.x), point.y,
            glm::clamp(point.z, hospital->Low().z + inset.z, hospital->High().z - inset.z)};
}

// Where the player's hand leads the view. Who is already further out, because a room at the rim was shown above its
// sheet, can only come back.
vec3 CameraMovementController::Led(vec3 point, vec3 from) const {
    // If the middle may go up to x = 100 and is at 120, a wish for 130 ends at 120, while one for
    // 110 or 90 is granted.
    vec3 low = OverHospital(point, Lens().size), high = OverHospital(from, Lens().size);
    return glm::clamp(point, glm::min(glm::min(low, high), from), glm::max(glm::max(low, high), from));
}

void CameraMovementController::Bring(vec3 point, vec2 toPixel) {
    vec3 seen = Seen(), wanted = seen + point - Lens().PixelRay(toPixel).OnGround();
    if (rooms->IsLocked()) return Place(wanted);
    wanted = Led(wanted, seen);
    // Zooming out narrows what is allowed, so the middle may suddenly be outside. 10 units too far
    // become 8 with one call.
    Place(glm::mix(wanted, OverHospital(wanted, Lens().size), 0.2f));  // comes back gently
}

void CameraMovementController::SetBounds(const SceneObject& leftBottom, const SceneObject& rightTop) {
    bounds = {leftBottom.World().position, rightTop.World().position};
    rooms->Unlock();  // whatever one looked at was in another center
    EndFlight();
}

void CameraMovementController::OnLateUpdate(float) {
    if (followed && !IsMoving()) Place(followed->World().position + followedFrom);
    if (!bounds) return;
    vec3 seen = Seen(), allowed = Clamped(seen);
    if (glm::distance(seen, allowed) > 1e-4f) Place(allowed);
}

vec3 CameraMovementController::Clamped(vec3 point) const {
    auto [leftBottom, rightTop] = *bounds;
    quat rotation = Owner().World().rotation;
    vec3 forward = rotation * vec3(0, 0, 1);
    float size = Lens().size, aspect = float(Window::Size().x) / float(Window::Size().y);
    float angle = glm::radians(cameraAngle);
    // For land along the world's axes: size 24, aspect 1 and 45 degrees give 48 both ways.
    vec2 half = 2 * size * std::sqrt(1 + aspect * aspect) * vec2(std::sin(angle), std::cos(angle));
    quat turn(1, 0, 0, 0);
    if (rightTop.x <= 0 || rightTop.z <= 0) {
        // For land along the window's axes: a camera that looks down at 30 degrees has a forward.y
        // of -0.5, so half the height covers twice its length of ground.
        half = size * vec2(aspect, -1 / forward.y);
        turn = glm::angleAxis(std::atan2(forward.x, forward.z), vec3(0, 1, 0));
    }
    quat back = glm::inverse(turn);
    // Turned back so that the sides of the land lie along x and z, where each can be clamped by
    // itself.
    vec3 lower = back * leftBottom, upper = back * rightTop, at = back * point;
    return turn * vec3(::Clamped(at.x, half.x, lower.x, upper.x), 0, ::Clamped(at.z, half.y, lower.z, upper.z));
}

// ---- zoom

Camera& CameraZoomController::Lens() const { return Owner().Get<CameraMovementController>()->Lens(); }

void CameraZoomController::OnEnable() {
    untilDisabled += Input::OnGesture().Subscribe([this](const Gesture& gesture) { Hear(gesture); });
}

void CameraZoomController::Hear(const Gesture& gesture) {
    // Handled even over the interface, or the movement would stay deaf to swipes after the pinch.
    if (gesture.kind == GestureKind::PinchEnd) return EndPinch();
    if (gesture.overInterface) return;
    if (gesture.kind == GestureKind::Pinch) {
        auto movement = Owner().Get<CameraMovementController>();
        if (!movement->Listening()) return;
        // Noted only when it was listening, so that EndPinch() doesn't lift a ban that came from
        // elsewhere.
        movement->SetListening(false);
        wasCameraMovementEnabled = true;
    }
    float change = gesture.kind == GestureKind::PinchIn ? 1.f : gesture.kind == GestureKind::PinchOut ? -1.f : 0.f;
    if (change == 0) return;
    Stop();
    // Taken before the zoom changes, for Bring() to put it back under the fingers. At size 64 the
    // factor is 0.5; a PinchIn with a delta of 75 makes it 0.6 and the size 72.
    vec3 held = Lens().PixelRay(gesture.now).OnGround();
    SetZoom((Lens().size - zoom.x) / (zoom.y - zoom.x) + change * gesture.delta / zoomInverseSpeed);
    Owner().Get<CameraMovementController>()->Bring(held, gesture.now);
}

void CameraZoomController::EndPinch() {
    if (std::exchange(wasCameraMovementEnabled, false)) Owner().Get<CameraMovementController>()->SetListening(true);
}

void CameraZoomController::SetZoom(float factor) {
    Lens().size = glm::mix(zoom.x, zoom.y, std::clamp(factor, 0.f, 1.f));
}

void CameraZoomController::ZoomTo(float size, float speed, Ease ease) {
    Stop();
    zoomTween = TweenTo<float>(
        *this, [this] { return Lens().size; }, [this](float value) { Lens().size = value; },
        std::clamp(size, zoom.x, zoom.y), std::abs(size - Lens().size) / speed);
    zoomTween->SetEase(ease)->Play();
}

void CameraZoomController::Stop() {
    if (zoomTween) zoomTween->Pause();
    // The flight of a visit changes the size as well, so it has to end with the tween.
    Owner().Get<CameraMovementController>()->EndFlight();
}
