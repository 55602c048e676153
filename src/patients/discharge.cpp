#include "patients/discharge.h"

#include "agents/brain.h"
#include "app/game.h"
#include "core/ecs/entity_disable_utility.h"
#include "engine/flow/loop.h"
#include "modules/admissions.h"
#include "modules/cell.h"
#include "patients/patient_phases.h"
#include "patients/patients_community.h"
#include "progression/time_scale.h"
#include "progression/tutorial_helper.h"
#include "ui/effects_manager.h"
#include "world/animation_commands.h"
#include "world/center_controller.h"

namespace {

AdmissionsController& Admissions() { return *Game::CurrentCenter->GetModule<AdmissionsController>(); }

// The last steps. Whoever finds no way is gone all the same.
class PatientLeaveCenterTask : public AgentTask {
public:
    explicit PatientLeaveCenterTask(MoveMode mode = MoveMode::Walk) : mode(mode) {}
    int Priority() const override { return 1000; }

private:
    void OnStart() override {
        auto& patient = static_cast<PatientController&>(Agent());
        if (patient.CellId() != CellId()) patient.Community().PayReleaseReward(patient);
        Run({Make<MoveState>(patient, Admissions().AwayPoint(), MoveState::Options{.mode = mode})},
            [this] { Disappear(); });
    }
    void OnCancel() override { Disappear(); }
    void Disappear() {
        Agent().Brain()->ForbidStartingTasks = true;
        Post([patient = Weak(static_cast<PatientController&>(Agent()))] {
            if (patient) EntityDisableUtility::DisableAndDestroy(*patient);
        });
    }
    MoveMode mode;
};

}  // namespace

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

void Escape(PatientController& patient) {
    patient.Community().SetPatientFree(patient, false);
    patient.PatientStatus().id = {};
    patient.Brain()->SetTask(Make<PatientLeaveCenterTask>(MoveMode::Run));
}

// ---- to the gate

PatientEscortToExitTask::PatientEscortToExitTask(PatientController& patient) : RequesterEscortTask(patient) {
    waypoints = OverseerTo = Admissions().ExitWaypoints();
    waitingPointState = patient.Cell().GetOutState(patient);
    OverseerFrom = patient.Cell().EscortPoint();
}

void PatientEscortToExitTask::OnOverseerArrived() {
    if (!IsWaiting() || curingProceeded || delay) return;
    constexpr float patience = 6;
    delay = After(patience / TimeScale::Scale, [this] { ProceedCuring(false); });
    Game::MessageBroker.Publish(PatientReadyForCureMessage{Ref(&Patient()), *this});
}

void PatientEscortToExitTask::CancelProceedCuringTimer() {
    delay = Every(5, [this] {
        if (!TutorialHelper::IsTutorialRunning(AuxiliaryTutorialType::new_game_cured)) ProceedCuring(false);
    });
}

void PatientEscortToExitTask::ProceedCuring(bool byPlayer) {
    if (!IsWaiting() || std::exchange(curingProceeded, true)) return;
    StopWaitingEffect();
    Patient().Community().SetPatientFree(Patient());
    if (byPlayer) delay = After(1 / TimeScale::Scale, [this] { RunCureSequence(); });
    else RunCureSequence();
}

void PatientEscortToExitTask::RunCureSequence() {
    Patient().Look().Show(PatientState::Cured);
    if (EffectsManager::Instance()) EffectsManager::Instance()->ShowCuredEffect(Patient().EffectsRoot());
    AnimationCommandBuffer::PlayState(Patient().Animator(), AnimHashes::happy, {.fadeTime = 0.2f});
    delay = After(2 / TimeScale::Scale, [this] { MoveToDestination(); });
}

void PatientEscortToExitTask::OnArrivedToDestination() {
    Patient().Community().PayReleaseReward(Patient());
    RequesterEscortTask::OnArrivedToDestination();
}

void PatientEscortToExitTask::OnCancel() {
    delay.End();
    RequesterEscortTask::OnCancel();
}
