/*
 * Two steps of the lesson about the first patient: one gets the nearest orderly to take the
 * onboarding task, the other lets him escort while the camera follows. Both find task and patient
 * by references that the guild left on the lesson's entity.
 */
#include "agents/orderly_steps.h"

#include "agents/brain.h"
#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "core/ecs/entity_references.h"
#include "engine/flow/loop.h"
#include "modules/admissions.h"
#include "progression/tutorial.h"
#include "world/camera_controller.h"
#include "world/camera_states.h"
#include "world/center_controller.h"

void AssignOnboardingTask::PerformState() {
    // Asked in each frame, as the references may be set after this step has begun.
    work += EveryFrames(1, [this] {
        if (!Tutorial::TutorialMode.Value()) return Complete();  // a game that was loaded: nobody waits for the lesson
        Entity& lesson = stateMachine->Entity();
        auto task = GetObjectRef<OrderlyOnboardingTask>(lesson, RefContext::Task);
        auto patient = GetObjectRef<SceneObject>(lesson, RefContext::Agent);
        if (!task || !patient) return;
        auto nearest =
            Game::CurrentCenter->StaffController()->GetGuild<OrderliesGuild>()->Nearest(patient->World().position);
        if (!nearest || !nearest->Brain()->ReviewTask(Ref(task.Get()))) return;  // he is busy: again in the next frame
        Complete();
    });
}

void StartEscorting::Enter(SequenceSSM& machine) {
    auto task = GetObjectRef<OrderlyOnboardingTask>(machine.Entity(), RefContext::Task);
    auto patient = GetObjectRef<SceneObject>(machine.Entity(), RefContext::Agent);
    // Without them the step counts as done, so the lesson isn't stuck.
    if (!task || !patient) return machine.StateCompleted(*this);
    // Escorting is allowed after the view has reached the patient.
    machine.ReplaceState(
        {Make<CameraController::FocusCameraOnWorldObjectState>(patient, CameraController::Focus{.offset = offset}),
         Make<ActionState>([task = Ref(task.Get()), patient, offset = offset] {
             CameraController::FocusEveryFrame(patient, offset);
             // The booking belongs to the task, so the camera lets go with it; the patient may be
             // gone by then.
             task->Hold(Make<Booking>([patient] {
                 if (patient) CameraController::StopFollowing(*patient);
             }));
             task->AllowEscortingPatient();
         })});
}
