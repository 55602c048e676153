/*
 * Leads the view in the steps of a sequence. A step finds its target and replaces itself with a
 * focus state, which starts movement and zoom on the camera's two controllers and then watches
 * until neither moves. The states for a whole center choose in ViewOf() between its best view, the
 * room where its patients are and its entrance. They read the current center's world object, so
 * its scene must be there by then.
 */
#include "world/camera_states.h"

#include "app/cycle/game_state.h"
#include "app/game.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "engine/base/log.h"
#include "engine/flow/loop.h"
#include "engine/system/window.h"
#include "engine/world/box_area.h"
#include "modules/module_controller.h"
#include "modules/rails.h"
#include "modules/sector.h"
#include "patients/patients_community.h"
#include "ui/click_triggers.h"
#include "ui/input_controller.h"
#include "ui/input_states.h"
#include "world/camera_controller.h"
#include "world/camera_movement.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

namespace CameraController {

vec3 FocusCameraOnWorldObjectState::FocusPosition() const {
    return g->World().position + vec3(how.offset.x, 0, how.offset.y);
}

void FocusCameraOnWorldObjectState::PerformState() {
    if (!g) {
        Log::Error("Не передан объект, на котором нужно сфокусироваться");
        return Fail();
    }
    // Some things only stand for another: from here on, position and following go by what they
    // point to.
    if (Weak<ICameraFocus> other = g->Get<ICameraFocus>()) g = other->GetTarget();
    StopFocusEveryFrame();
    CameraMovementController& movement = *CameraMovementController::Instance();
    CameraZoomController& zoom = *movement.Owner().Get<CameraZoomController>();
    if (how.changeZoom && how.instantZoom) zoom.SetOrthographicSize(how.zoom);
    else if (how.changeZoom) zoom.ZoomTo(how.zoom, how.zoomSpeed, how.zoomEase);
    if (how.instantFocus) movement.FocusOn(FocusPosition());
    else movement.MoveTo(FocusPosition(), how.focusSpeed, how.focusEase);
    // FocusOn() and MoveTo() forget whatever was followed, so this has to come after them.
    if (how.follow) FocusEveryFrame(g, how.offset);
    // Held weakly: when the camera is gone, nothing is on its way any more and the state
    // completes. It also does once a swipe has paused the movement and the zoom has ended.
    auto isOnTheWay = [movement = Weak(movement), zoom = Weak(zoom)] {
        return movement && (movement->IsMoving() || zoom->IsMoving());
    };
    if (!isOnTheWay()) return Complete();
    work += EveryFrames(1, [this, isOnTheWay] {
        if (!isOnTheWay()) Complete();
    });
}

// Ends where the whole flight would have led. A missing object is no failure here, unlike in
// PerformState().
void FocusCameraOnWorldObjectState::InterruptAndComplete() {
    if (g) FocusOn(FocusPosition());
    Complete();
}

void FocusCameraOnWorldObjectState::Cancel() {
    if (auto movement = CameraMovementController::Instance()) movement->Stop();
    Fail();
}

}  // namespace CameraController

void CameraFocusStep::Enter(SequenceSSM& machine) {
    Weak<SceneObject> target = FindTarget(machine);
    if (!target) return machine.StateFailed(*this);
    auto flight = Make<CameraController::FocusCameraOnWorldObjectState>(target, *this);
    if (instantFocus || InputController::Instance()->RestrictedMode()) return machine.ReplaceState(flight);
    machine.ReplaceState({Make<DisableInput>(), flight, Make<EnableInput>()});
}

// The context goes before the tag, and the tag before the blueprint. A search that finds nothing
// doesn't fall back to the next one.
Weak<SceneObject> FocusCamera::FindTarget(SequenceSSM& machine) const {
    if (findByContext) return GetObjectRef<SceneObject>(machine.Entity(), context);
    if (findByTarget) return CameraController::GetCameraTarget(targetTag);
    // The current dimension is asked first, so its entity wins over one of the same blueprint in
    // the other two.
    for (Ref<Dimension> dimension : {Dimension::Current(), Game::GameState->Get(DimensionName::General),
                                     Game::GameState->Get(DimensionName::GameTemp)})
        if (Ref<Entity> entity = dimension->GetEntityByBlueprint(config)) return WorldObjectOf(*entity);
    return nullptr;
}

void StopFocusCamera::Enter(SequenceSSM& machine) {
    CameraController::StopFocusEveryFrame();
    machine.StateCompleted(*this);
}

// One box around those of the inner rooms. Rooms without an object or a box are passed over; when
// none is left there is no ground, and the player's view is not held over the hospital.
static std::optional<Bounds> GroundOfRooms(const CenterController& center) {
    std::optional<Bounds> ground;
    for (const Ref<ModuleController>& room : center.InnerModules()) {
        Weak<SceneObject> object = room->WorldObject();
        Weak<BoxArea> box = object ? ClickedBox(*object) : nullptr;
        if (box) ground = ground ? ground->With(box->WorldBounds()) : box->WorldBounds();
    }
    return ground;
}

static ModuleType RoomOf(PhaseContext hour) {
    using enum PhaseContext;
    switch (hour) {
        case PatientsSleep:
        case PatientsConfinement: return ModuleType::Block;
        case PatientsEat: return ModuleType::DiningHall;
        case PatientsRest: return ModuleType::Yard;
        case PatientsProcedures: return ModuleType::Laboratory;
        default: return ModuleType::Admissions;
    }
}

// Whoever was away finds his patients where they spend this hour.
static Ref<ModuleController> LiveliestRoom(const CenterController& center) {
    // Without sectors or time away there is no room to prefer. The first sector's schedule speaks
    // for the whole center.
    if (center.Sectors().empty() || center.OfflineController()->AwayInterval() <= TimeSpan()) return nullptr;
    const Ref<ScheduleController>& day = center.Sectors().front()->PatientsCommunity()->Schedule();
    if (!day || !day->ActivePhase()) return nullptr;
    std::vector<Ref<ModuleController>> rooms = center.GetBuiltModules(RoomOf(day->ActivePhase()->PhaseContext()));
    return rooms.empty() ? nullptr : rooms.back();
}

// Led there as `how` says. A hospital shows itself from where its designer says when it is new, but for the first one,
// where a lesson leads on from the gate, and while all lie in bed. Else one looks from the rim at the house, not at the
// woods.
static Ref<IStackState> ViewOf(const CenterController& center, CameraController::Focus how) {
    bool isWide = Window::Size().x > Window::Size().y;
    how.changeZoom = true;
    if (isWide) how.zoom = 50;
    Ref<ModuleController> room = LiveliestRoom(center);
    Weak<SceneObject> best = CameraController::GetCameraTarget(isWide ? "best_view_wide" : "best_view");
    // With patients in bed the best view is taken; with no lively room, only in a center that has
    // a predecessor. Patients who eat draw the view to the dining hall instead.
    if (best && (room ? room->ModuleType() == ModuleType::Block : bool(center.Previous())))
        return Make<CameraController::FocusCameraOnWorldObjectState>(best, how);
    if (!room) room = center.GetModule({.moduleType = ModuleType::Admissions});
    Weak<SceneObject> start = room ? room->WorldObject() : center.WorldObject()->Get<CenterBehaviour>()->entrance;
    if (std::optional<Bounds> hospital = GroundOfRooms(center); hospital && start) {
        // With the start at x = 0 and the middle of the hospital at x = 100, the view goes to 30.
        vec3 way = (hospital->center - start->World().position) * 0.3f;
        how.offset = {way.x, way.z};
    }
    return Make<CameraController::FocusCameraOnWorldObjectState>(start, how);
}

void PrepareCameraState::Enter(SequenceSSM& machine) {
    const CenterController& center = *Game::CurrentCenter;
    const CenterBehaviour& scene = *center.WorldObject()->Get<CenterBehaviour>();
    // The land's bounds and the hospital belong to one center, so both are replaced before the
    // view is placed in this one.
    CameraController::SetBounds(*scene.cameraLeftBottomBound, *scene.cameraRightTopBound);
    if (auto movement = CameraMovementController::Instance()) movement->hospital = GroundOfRooms(center);
    machine.ReplaceState(ViewOf(center, {.instantFocus = true, .instantZoom = true}));
}

void ReturnToHospital::Enter(SequenceSSM& machine) {
    machine.ReplaceState(ViewOf(*Game::CurrentCenter, {.focusSpeed = 120, .zoomSpeed = 40}));
}
