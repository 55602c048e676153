#include "patients/discharge.h"

#include "agents/brain.h"
#include "app/game.h"
#include "app/time/time_scale.h"
#include "core/ecs/entity_disable_utility.h"
#include "engine/flow/loop.h"
#include "modules/admissions.h"
#include "modules/cell.h"
#include "patients/patient_phases.h"
#include "patients/patients_community.h"
#include "progression/tutorial_helper.h"
#include "ui/effects_manager.h"
#include "world/animation_commands.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

static AdmissionsController& Admissions() { return *Game::CurrentCenter->GetModule<AdmissionsController>(); }

// ---- he is well

void CureCeremony::PerformState() {
    work += After(patience / TimeScale::Scale, [this] { Proceed(false); });
    if (patience > 0) Game::MessageBroker.Publish(PatientReadyForCureMessage{Ref(patient.Get()), *this});
}

void CureCeremony::WaitForPlayer() {
    if (isOver) return;
    work.Clear();
    work += Every(5, [this] {
        if (!TutorialHelper::IsTutorialRunning(AuxiliaryTutorialType::new_game_cured)) Proceed(false);
    });
}

void CureCeremony::Cancel() {
    isOver = true;
    InterruptibleState::Cancel();
}

void CureCeremony::Proceed(bool byPlayer) {
    if (std::exchange(isOver, true)) return;
    work.Clear();
    if (whenFree) whenFree();
    Patient().Community().SetPatientFree(Patient());
    if (byPlayer) work += After(1 / TimeScale::Scale, [this] { Cheer(); });
    else Cheer();
}

void CureCeremony::Cheer() {
    Patient().Look().Show(PatientState::Cured);
    if (EffectsManager::Instance()) EffectsManager::Instance()->ShowCuredEffect(Patient().EffectsRoot());
    AnimationCommandBuffer::PlayState(Patient().Animator(), AnimHashes::happy, {.fadeTime = 0.2f});
    work += After(2 / TimeScale::Scale, [this] { Complete(); });
}

// ---- his way home

TaskInfo CuredTaskSource::NextTaskInfo(IAgent& patient) {
    bool isFree = static_cast<PatientController&>(patient).PatientStatus().cellStatus == PatientCellStatus::Free;
    return {isFree ? 1000 : 999};
}

Ref<AgentTask> CuredTaskSource::GetNextTask(IAgent& agent, const TaskInfo&) {
    auto& patient = static_cast<PatientController&>(agent);
    if (patient.PatientStatus().cellStatus == PatientCellStatus::Free) return Make<PatientLeaveCenterTask>();
    return Make<PatientEscortToExitTask>(patient);
}

void CuredTaskSource::OnAddedToAgent(IAgent& patient) {
    if (auto task = patient.Brain()->CurrentTask<ContainmentTask>()) task->MarkForCompletion();
}

// ---- to the gate

PatientEscortToExitTask::PatientEscortToExitTask(PatientController& patient) : RequesterEscortTask(patient) {
    waypoints = OverseerTo = Admissions().ExitWaypoints();
    waitingPointState = patient.Cell().GetOutState(patient);
    OverseerFrom = patient.Cell().EscortPoint();
}

void PatientEscortToExitTask::OnOverseerArrived() {
    if (!IsWaiting() || std::exchange(isCuring, true)) return;
    Run({Make<CureCeremony>(Patient(), [this] { StopWaitingEffect(); })}, [this] { MoveToDestination(); });
}

void PatientEscortToExitTask::OnArrivedToDestination() {
    Patient().Community().PayReleaseReward(Patient());
    CameraController::StopFollowing(Patient().Transform());  // what he pays is seen here
    RequesterEscortTask::OnArrivedToDestination();
}

// ---- and away

void PatientLeaveCenterTask::OnStart() {
    Run(Way(), [this] { Disappear(); });
}

SequenceSSM::States PatientLeaveCenterTask::Way() {
    PayReward();
    return {Make<MoveState>(Agent(), Admissions().AwayPoint(), MoveState::Options{.mode = mode})};
}

void PatientLeaveCenterTask::PayReward() {
    if (Patient().CellId() != CellId()) Patient().Community().PayReleaseReward(Patient());
}

void PatientLeaveCenterTask::Disappear() {
    PayReward();
    Agent().Brain()->ForbidStartingTasks = true;
    Post([patient = Weak(Patient())] {
        if (patient) EntityDisableUtility::DisableAndDestroy(*patient);
    });
}

void Escape(PatientController& patient) {
    patient.Community().SetPatientFree(patient, false);
    patient.PatientStatus().id = {};
    patient.Brain()->SetTask(Make<PatientLeaveCenterTask>(MoveMode::Run));
}
