/*
 * Steps by which lessons send a truck, follow it with the camera and house a special guest,
 * through the patient generator of the current center. The truck steps are separate: one orders
 * the truck and completes at once, the other waits until its patients get off. The guest step
 * replaces itself with two states that pass the guest on through an object reference on the
 * lesson's entity: the first stores it, the second reads it and moves the camera.
 */
#include "patients/patient_steps.h"

#include "app/game.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_references.h"
#include "core/state_machines/waiting_states.h"
#include "engine/flow/task.h"
#include "modules/module_controller.h"
#include "patients/patient.h"
#include "patients/patient_generator.h"
#include "patients/patients_fellowship.h"
#include "world/camera_controller.h"
#include "world/camera_states.h"
#include "world/center_controller.h"

namespace {
PatientGeneratorController& Generator() { return *Game::CurrentCenter->GetMechanic<PatientGeneratorController>(); }

// The next one that is not built yet; one that is being built goes first.
Ref<ModuleController> NextCell() {
    auto cells = Game::CurrentCenter->GetModules(ModuleType::Cell);
    // The states form the outer loop, so a cell under construction wins even if an available one
    // stands before it in the list.
    for (ModuleState state : {ModuleState::Constructing, ModuleState::Available})
        for (const Ref<ModuleController>& cell : cells)
            if (cell->CurrentState() == state) return cell;
    return nullptr;
}

Task<> BringGuest(Ref<Entity> lesson, int32_t config, Gender gender) {
    Ref<Entity> known = Dimension::Current()->GetEntityByBlueprint(config);  // to whoever left during the lesson
    // Whoever is known and has a body is used again, so no second one is made. Known without a
    // body, he is not enough and the search goes on to a spawn.
    if (Weak<SceneObject> there = known ? WorldObjectOf(*known) : nullptr)
        co_return AddObjectRef(*lesson, *there, RefContext::Agent);
    Ref<PatientController> guest = co_await Generator().SpawnSettledDownPatient(gender, config);
    // Nobody came because no bed was free, so a cell is built and the spawn tried once more. If
    // that fails too, no reference is stored and the camera stays where it is.
    if (!guest) {
        if (Ref<ModuleController> cell = NextCell()) cell->ForceBuild();
        guest = co_await Generator().SpawnSettledDownPatient(gender, config);
    }
    if (guest) AddObjectRef(*lesson, guest->Transform(), RefContext::Agent);
}

// The camera first travels to the guest and is then tied to him every frame.
Ref<IStackState> FollowGuest(Weak<SceneObject> guest, vec2 offset, float zoom) {
    return Make<CompositeState>(SequenceSSM::States{
        Make<CameraController::FocusCameraOnWorldObjectState>(guest, CameraController::Focus{.offset = offset,
                                                                                             .focusSpeed = 250,
                                                                                             .focusEase = Ease::OutSine,
                                                                                             .changeZoom = zoom > 0,
                                                                                             .zoom = zoom,
                                                                                             .zoomSpeed = 60}),
        Make<ActionState>([guest, offset] { CameraController::FocusEveryFrame(guest, offset); })});
}
}  // namespace

void StartTruckStep::Enter(SequenceSSM& machine) {
    Generator().ForceStartTruck(patientsAmount);
    machine.StateCompleted(*this);
}

void WaitForTruckArriving::PerformState() {
    Weak<SceneObject> point = CameraController::GetCameraTarget(interceptionPointTag);
    Weak<SceneObject> truck = CameraController::GetCameraTarget(truckTag);
    if (!point || !truck) return Fail();
    // The place is read once, the truck's position every frame.
    work += Loop::On(Phase::Late).Subscribe([this, from = point->World().position, truck, isPassed = false]() mutable {
        if (!truck) return;
        vec3 at = truck->World().position;
        // For a truck driving along +x, the opposite direction is (-1, 0, 0). With the place at x
        // = 10, x = 8 gives 2 and x = 11 gives -1, which is past. Once past, it stays so.
        isPassed = isPassed || glm::dot(at - from, truckOppositeDirection) < 0;
        if (isPassed) CameraController::FocusOn(at + vec3(offset.x, 0, offset.y));
    });
    work += Generator().State().Subscribe([this](GenerationState state) {
        if (state == GenerationState::Generating) work += After(delay, [this] { Complete(); });
    });
}

bool HasRoomFor(Gender gender) {
    auto beds = Game::CurrentCenter->PatientsFellowship()->AvailableCells();
    // A bed must take the gender, but a cell still to be built counts for either.
    return std::ranges::any_of(beds, [=](const CellInfo& cell) { return cell.Takes(gender); }) || NextCell();
}

void PrepareSpecialPatientStep::Enter(SequenceSSM& machine) {
    Ref<Entity> lesson(machine.Entity());
    // The lambdas copy what they need, since this step is replaced before they run.
    machine.ReplaceState(
        {Make<TaskState>([=, config = int32_t(config), gender = gender] { return BringGuest(lesson, config, gender); }),
         Make<FuncState>([lesson, offset = offset, zoom = zoom]() -> Ref<IStackState> {
             auto guest = GetObjectRef<SceneObject>(*lesson, RefContext::Agent);
             return guest ? FollowGuest(guest, offset, zoom) : Make<EmptyState>();
         })});
}
