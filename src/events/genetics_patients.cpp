/*
 * Takes a patient through a visit to the genetics rooms and, once cured, out of the center. The
 * phase picks the visit: an injection if that room can cure, or else giving samples. Either task
 * books its visit, finds a place and asks the lab's dispatcher for a bioengineer; samples then add
 * to the lab's stock, and a cure uses up a dose reserved at its start. Bookings are held by the
 * task and given back after the treatment at the latest.
 */
#include "events/genetics_patients.h"

#include "agents/brain.h"
#include "agents/job_dispatcher.h"
#include "app/time/time_scale.h"
#include "core/state_machines/waiting_states.h"
#include "events/shuttle_stop.h"
#include "modules/rising_effect.h"
#include "patients/cure.h"
#include "patients/patient.h"
#include "patients/patient_phases.h"
#include "world/animation_commands.h"
#include "world/center_controller.h"

// ---- a visit

void BasePatientGeneticsTask::OnStart() {
    Hold(room->BookVisit());
    TreatmentTask::OnStart();
}

// Without a place he walks to the entrance first, and the room is asked on his arrival, not when
// he sets out.
Ref<IStackState> BasePatientGeneticsTask::FindPlace() {
    if (place) return room->AccomodatePatient(*this);  // he is beside it
    return Make<CompositeState>(
        SequenceSSM::States{Make<MoveState>(Agent(), room->Places().entrance->World().position),
                            Make<FuncState>([this] { return room->AccomodatePatient(*this); })});
}

void BasePatientGeneticsTask::RequestTreatment() { GeneticsLab().Treatments().Request(*this); }

SequenceSSM::States BasePatientGeneticsTask::StatesFor(IAgent& staff) {
    // Remembered so that the samples' effect can appear over him.
    bioengineer = staff;
    SequenceSSM::States steps = TreatmentTask::StatesFor(staff);
    // Divided by the time scale, so the pause shrinks as the scale grows.
    steps.push_back(Make<WaitState>(1 / TimeScale::Scale));
    return steps;
}

void BasePatientGeneticsTask::OnTreated() {
    // The phase is built on this flag, which marks his one visit as made.
    Patient().TreatedInGenetics = true;
    GiveAllBack();  // or whatever follows would keep the bed
}

// The next one lies down only when the bioengineer has turned away.
SequenceSSM::States PatientBiomaterialsTask::AfterTreatment() { return {Make<WaitState>(1 / TimeScale::Scale)}; }

void PatientBiomaterialsTask::OnTreated() {
    int taken = place->CurrentTierInfo().biomaterials;
    GeneticsLab().IncreaseBiomaterials(taken);
    // Falls back to the patient if no bioengineer is there any more.
    SceneObject& over = Bioengineer() ? Bioengineer()->EffectsRoot() : Patient().EffectsRoot();
    ShowCraftFinishedEffect(over.World().position, Stat::Biomaterials, taken);
    BasePatientGeneticsTask::OnTreated();
}

// ---- the cure

void PatientCureInjectionTask::OnStart() {
    // Reserved before the visit begins, so nobody else counts on this dose while he is on his way.
    Hold(dose = GeneticsLab().ReserveDose());
    BasePatientGeneticsTask::OnStart();
}

// Promise and dose go together. With 3 doses and 2 reserved, 1 is free; afterwards it is 2 and 1,
// so still 1. Keeping the promise would make it look like none.
void PatientCureInjectionTask::OnStarted() {
    dose->GiveBack();
    GeneticsLab().SpendDose();
    GeneticsCureStrategy::Cure(Patient());
}

SequenceSSM::States PatientCureInjectionTask::AfterTreatment() {
    constexpr float patience = 6;
    return {Make<CureCeremony>(
        Patient(), [this] { GetUp(); }, instantCure ? 0 : patience)};
}

// Sets him beside the bed and ends the lying pose, so that he can walk from there.
void PatientCureInjectionTask::GetUp() {
    Patient().MovementBehaviour().PutAt(Pose{place->ApproachPoint(0)});
    AnimationCommandBuffer::PlayState(Patient().Animator(), AnimHashes::Idle);
}

// A patient whose cell status is not Free gets no task for the way home from here.
Ref<AgentTask> PatientCureInjectionTask::FollowUp() {
    bool isFree = Patient().PatientStatus().cellStatus == PatientCellStatus::Free;
    return isFree ? Make<PatientShuttleOrLeaveTask>() : nullptr;
}

// ---- home

SequenceSSM::States PatientShuttleOrLeaveTask::Way() {
    // The reward is paid before the shuttles are looked at, as that step may repeat and he must be
    // paid once.
    return {Make<MoveState>(Agent(), InjectionRoom().Exit()), Make<ActionState>([this] { PayReward(); }),
            Make<FuncState>([this] { return EvaluateShuttles(); })};
}

Ref<IStackState> PatientShuttleOrLeaveTask::EvaluateShuttles() {
    Ref<ShuttleStopController> stop = TopPriorityShuttle();
    if (!stop) return Make<CompositeState>(PatientLeaveCenterTask::Way());
    Hold(seat = stop->BookSeat());
    return Make<CompositeState>(
        SequenceSSM::States{Make<MoveState>(Agent(), stop->PassengerEntrance()),
                            Make<FuncState>([this, stop = Weak(*stop)] { return TryEnterShuttle(*stop); })});
}

// It may have left meanwhile.
Ref<IStackState> PatientShuttleOrLeaveTask::TryEnterShuttle(ShuttleStopController& stop) {
    // Given back whether he gets in or not, so a new search starts without the old seat. That
    // search may book another shuttle or send him out by the ordinary way.
    seat->GiveBack();
    return stop.EnterShuttleOnline() ? Make<EmptyState>() : EvaluateShuttles();
}

// ---- when they are called

namespace {

class PatientGeneticsPhase : public OneVisitPhase {
public:
    explicit PatientGeneticsPhase(const SchedulePhaseInfo& info)
        : OneVisitPhase(info, &PatientController::TreatedInGenetics) {}
    void StartPhase(const Agents& existing) override {
        // Both rooms learn of the phase before the first patient is handled.
        InjectionRoom().OnGeneticsPhaseStarted();
        BiomaterialsRoom().OnGeneticsPhaseStarted();
        OneVisitPhase::StartPhase(existing);
    }
    void FinishPhase(const Agents& agents) override {
        InjectionRoom().OnGeneticsPhaseFinished();
        BiomaterialsRoom().OnGeneticsPhaseFinished();
        OneVisitPhase::FinishPhase(agents);
    }
    void OnRemovedFromAgent(IAgent& patient) override {
        OneVisitPhase::OnRemovedFromAgent(patient);
        auto task = patient.Brain()->CurrentTask<BasePatientGeneticsTask>();
        // Cancels a visit just while it is still open; one that is not runs on after the phase.
        if (task && task->IsOpen()) task->Cancel();
    }

private:
    bool IsThere(PatientController&) const override {
        // Cures go first: if curing is possible but the injection room is full, he is not sent to
        // give samples instead. Visit() asks the same question, so both mean the same room.
        return InjectionRoom().IsAvailableForCuring() ? InjectionRoom().HasSpace() : BiomaterialsRoom().HasSpace();
    }
    Ref<AgentTask> Visit(PatientController&) const override {
        if (InjectionRoom().IsAvailableForCuring()) return Make<PatientCureInjectionTask>(InjectionRoom());
        return Make<PatientBiomaterialsTask>(BiomaterialsRoom());
    }
};

}  // namespace

Ref<SchedulePhase> PatientGeneticsPhaseCreator::CreateSchedulePhase(ModuleController*,
                                                                    const SchedulePhaseInfo& info) const {
    return Make<PatientGeneticsPhase>(info);
}
