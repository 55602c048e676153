/*
 * Decides what patients do in each phase of a sector's schedule. The creators at the end build a
 * phase; the phase names a priority in `NextTaskInfo` and turns it into a task in `GetNextTask`,
 * so the numbers in both must agree. For phases spent at home, 20 is a stay in the cell and 500 a
 * visit, and derived phases say through `IsCalled` and `Visit` when and where he goes. When a
 * phase is taken from a patient, it ends the tasks it has given him, each in its own way.
 */
#include "patients/patient_phases.h"

#include "agents/brain.h"
#include "agents/labor.h"
#include "agents/outbreak.h"
#include "app/game.h"
#include "modules/cell.h"
#include "modules/dining_hall.h"
#include "modules/medical_office.h"
#include "modules/progress_effect.h"
#include "modules/psychotherapy.h"
#include "modules/radiation_therapy.h"
#include "modules/sector.h"
#include "modules/yard.h"
#include "patients/hysteria.h"
#include "ui/angry_smile.h"
#include "world/center_controller.h"
#include "world/center_time.h"

namespace {

// The cast is unchecked: these phases and tasks may only be given agents that are patients.
PatientController& Patient(IAgent& agent) { return static_cast<PatientController&>(agent); }

// ---- at home

class CellInteractionDecision : public CheckCompletionState {
public:
    CellInteractionDecision(AgentTask& task, std::function<bool()> breakCondition)
        : CheckCompletionState(task), breakCondition(std::move(breakCondition)) {}

private:
    // Without a condition this adds no reason to finish, and the stay ends only by other means.
    bool AdditionalCompletionConditions() override { return breakCondition && breakCondition(); }
    void Continue(SequenceSSM& machine) override {
        PatientController& patient = Patient(Agent());
        if (Weak<IInteractable> found = patient.Cell().FindSomethingToUse(patient))
            return machine.PushState(found->Interact(patient));
        patient.lastInteraction = nullptr;
        machine.PushState(patient.Cell().Stroll(patient));
    }
    std::function<bool()> breakCondition;
};

// The saddest may go to psychotherapy, some work, and whoever is very ill goes to radiation therapy.
class ContainmentPhase : public AtHomePhase {
public:
    ContainmentPhase(const SchedulePhaseInfo& info, const ContainmentPhaseCreator& settings)
        : AtHomePhase(info), healthRate(settings.healthRate), directToWorkshops(settings.directToWorkshops) {}
    // Therapy picks its patients and the workshops open before the base class starts the phase and
    // rolls for hysteria. `FinishPhase` keeps the same order: work ends first.
    void StartPhase(const Agents& existing) override {
        if (auto therapy = Game::CurrentCenter->GetModule<PsychotherapyController>()) therapy->PickUnhappyPatients();
        if (directToWorkshops) Game::CurrentCenter->LaborController()->OnWorkPhaseStarted(Info().startTime);
        AtHomePhase::StartPhase(existing);
    }
    void FinishPhase(const Agents& agents) override {
        if (directToWorkshops) Game::CurrentCenter->LaborController()->OnWorkPhaseFinished();
        AtHomePhase::FinishPhase(agents);
    }

private:
    bool IsCalled(PatientController& patient) const override {
        // The limit itself does not count as ill enough: with a `healthRate` of 0.3, a patient at
        // 0.3 stays at home and one at 0.29 is called, provided that the therapy exists and can
        // treat.
        if (!patient.IsCapableOfVisits() || patient.Need(Stat::Health).Rate() >= healthRate) return false;
        auto therapy = Game::CurrentCenter->GetModule<RadiationTherapyController>();
        return therapy && therapy->CanTreat();
    }
    Ref<AgentTask> Visit(PatientController& patient) const override {
        return Make<PatientEscortToRadiationTherapyTask>(patient);
    }
    float healthRate;
    bool directToWorkshops;
};

// ---- one visit

class DinnerPhase : public OneVisitPhase {
public:
    explicit DinnerPhase(const SchedulePhaseInfo& info) : OneVisitPhase(info, &PatientController::HadDinner) {}
    void OnAddedToAgent(IAgent& patient) override { patient.Brain()->ReviewTaskSource(*this); }
    void OnRemovedFromAgent(IAgent& patient) override {
        AtHomePhase::OnRemovedFromAgent(patient);
        auto task = patient.Brain()->CurrentTask<DinnerTask>();
        // A dinner in progress goes on after the phase. One that has not begun is cancelled, and
        // he shows his anger. If he was still in his cell, the base call above has ended that stay
        // and there is no dinner to cancel.
        if (!task || task->IsInProgress) return;
        task->Cancel();
        AngrySmileEffect::ShowOver(patient.EffectsRoot());
    }

private:
    bool IsThere(PatientController& patient) const override { return patient.Sector().DiningHall()->IsBuilt(); }
    Ref<AgentTask> Visit(PatientController& patient) const override {
        return Make<DinnerTask>(As<DiningHallController>(patient.Sector().DiningHall()));
    }
};

class TakeMedsPhase : public OneVisitPhase {
public:
    explicit TakeMedsPhase(const SchedulePhaseInfo& info) : OneVisitPhase(info, &PatientController::TookMeds) {}
    // Unlike the stay of the base class, this one has no break condition, so medicine that turns
    // up later does not call him out of it.
    Ref<AgentTask> GetNextTask(IAgent& patient, const TaskInfo& info) override {  // no dose for him: he stays at home
        return info.priority == 20 ? Make<ContainmentTask>() : OneVisitPhase::GetNextTask(patient, info);
    }
    void OnRemovedFromAgent(IAgent& patient) override {
        AtHomePhase::OnRemovedFromAgent(patient);
        auto task = patient.Brain()->CurrentTask<TakeMedsTask>();
        // As with dinner, he is angry only about a visit that is cut off; a task that is no longer
        // open is left alone.
        if (!task || !task->IsOpen()) return;
        task->Cancel();
        AngrySmileEffect::ShowOver(patient.EffectsRoot());
    }

private:
    bool IsThere(PatientController& patient) const override {
        // No office, or a module of another type in its place, gives null here and counts as no
        // medicine.
        Ref<MedicalOfficeController> office = As<MedicalOfficeController>(patient.Block().MedicalOffice());
        return office && office->EnoughMeds();
    }
    Ref<AgentTask> Visit(PatientController&) const override { return Make<TakeMedsTask>(); }
};

// ---- outdoors

class RecreationInteractionDecision : public CheckCompletionState {
public:
    RecreationInteractionDecision(AgentTask& task, Weak<YardController> yard)
        : CheckCompletionState(task), yard(std::move(yard)) {}

private:
    void Continue(SequenceSSM& machine) override { machine.PushState(yard->FindSomethingToDo(Agent())); }
    Weak<YardController> yard;
};

class RecreationTask : public StackTask {
public:
    explicit RecreationTask(Weak<YardController> yard) : yard(std::move(yard)) {}
    int Priority() const override { return 20; }

private:
    SequenceSSM::States States() override { return {Make<RecreationInteractionDecision>(*this, yard)}; }
    Weak<YardController> yard;
};

class RecreationPhase : public PatientsPhase {
public:
    using PatientsPhase::PatientsPhase;
    // There is just one priority here; whether he goes to the yard or stays in is settled in
    // `GetNextTask`.
    TaskInfo NextTaskInfo(IAgent&) override { return {20}; }
    Ref<AgentTask> GetNextTask(IAgent& patient, const TaskInfo&) override {
        Ref<YardController> yard = As<YardController>(Patient(patient).Sector().Yard());
        if (yard->IsBuilt()) return Make<RecreationTask>(yard);
        // The stay ends by itself once the yard is built, and the next task he is given is then
        // the one outdoors. The condition holds a reference to the yard, which keeps it alive as
        // long as the task.
        return Make<ContainmentTask>([yard] { return yard->IsBuilt(); });
    }
    void OnRemovedFromAgent(IAgent& patient) override {
        Ref<AgentTask> task = patient.Brain()->CurrentTask();
        // Either task may have come from this phase, so both are asked to finish. Anything else he
        // is doing is left alone.
        if (As<RecreationTask>(task) || As<ContainmentTask>(task)) task->MarkForCompletion();
    }
};

// ---- in bed

class SleepTask : public StackTask {
public:
    // The same number that `SleepPhase` gives as the priority of its task.
    int Priority() const override { return 100; }
    // Only this way of ending sleep brings the effect of the bed, at its current tier. It is
    // applied before the task is cancelled; whoever is merely cancelled gets nothing for the
    // night.
    void WakeUp() {
        PatientController& patient = Patient(Agent());
        ApplyNeedsEffect(patient, patient.Cell().Bed().CurrentTierInfo());
        Cancel();
    }

private:
    SequenceSSM::States States() override { return {Patient(Agent()).Cell().Sleep(Patient(Agent()))}; }
};

class SleepPhase : public PatientsPhase {
public:
    using PatientsPhase::PatientsPhase;
    TaskInfo NextTaskInfo(IAgent&) override {  // nobody lies down for the last minutes
        // With an alarm at 7:00 the limit is 6:50: at 6:49 the priority is still 100, and from
        // 6:50 on it is -1.
        TimeSpan lastCall = Info().AlarmTime().ToTimeSpan() - std::chrono::minutes(10);
        return {Game::CurrentCenter->CenterTimeController()->CenterTimeOfDay() < lastCall ? 100 : -1};
    }
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo&) override { return Make<SleepTask>(); }
    void FinishPhase(const Agents& agents) override {
        // Set before the base call, so that patients who lose the phase from now on wake up
        // rested. Those who lose it earlier have their sleep cancelled without the effect.
        isMorning = true;
        TaskSourceSchedulePhase::FinishPhase(agents);
    }
    void OnRemovedFromAgent(IAgent& patient) override {
        if (auto task = patient.Brain()->CurrentTask<SleepTask>()) isMorning ? task->WakeUp() : task->Cancel();
    }

private:
    bool isMorning = false;
};

}  // namespace

SequenceSSM::States ContainmentTask::States() { return {Make<CellInteractionDecision>(*this, breakCondition)}; }

void PatientsPhase::StartPhase(const Agents& existing) {
    TaskSourceSchedulePhase::StartPhase(existing);
    // The roll covers those who are present at the start and spans the whole phase; whoever joins
    // later is not rolled for here.
    for (const Weak<IAgent>& agent : existing)
        Patient(*agent).Sector().HysteriaController()->Roll(Patient(*agent), Info().startTime, Info().AlarmTime());
}

TaskInfo AtHomePhase::NextTaskInfo(IAgent& patient) { return {IsCalled(Patient(patient)) ? 500 : 20}; }

Ref<AgentTask> AtHomePhase::GetNextTask(IAgent& agent, const TaskInfo& info) {
    PatientController& patient = Patient(agent);
    // Goes by the priority that `NextTaskInfo` gave and does not ask `IsCalled` again.
    if (info.priority == 500) return Visit(patient);
    // The stay breaks on the same test that gives 500, so a patient who is called leaves it and
    // his next task is the visit. The task shares ownership of the phase but only refers to the
    // patient, who must outlive it.
    return Make<ContainmentTask>([phase = Ref(this), &patient] { return phase->IsCalled(patient); });
}

void AtHomePhase::OnRemovedFromAgent(IAgent& patient) {
    // Ends only a stay in the cell. A visit under way is the business of the derived phase.
    if (auto task = patient.Brain()->CurrentTask<ContainmentTask>()) task->MarkForCompletion();
}

void OneVisitPhase::StartPhase(const Agents& existing) {
    // Cleared before the base call, or the flag from the last such phase would make `IsCalled`
    // refuse everybody a visit.
    for (const Weak<IAgent>& agent : existing) Patient(*agent).*had = false;
    AtHomePhase::StartPhase(existing);
}

// Asked again and again during a stay, so it turns true when the place appears and false for good
// once his flag is set, until the next start of such a phase.
bool OneVisitPhase::IsCalled(PatientController& patient) const { return !(patient.*had) && IsThere(patient); }

// Who has nothing else to do may riot.
static void AllowOutbreak(ModuleController* sector, const SchedulePhaseInfo& info) {
    // Centers without this mechanic have no outbreaks. The cast is unchecked, so the creators that
    // call this must be given a sector.
    if (auto outbreaks = Game::CurrentCenter->GetMechanic<OutbreakController>())
        outbreaks->ScheduleOutbreakCheck(info.startTime, info.AlarmTime(), static_cast<SectorController&>(*sector));
}

Ref<SchedulePhase> ContainmentPhaseCreator::CreateSchedulePhase(ModuleController* sector,
                                                                const SchedulePhaseInfo& info) const {
    AllowOutbreak(sector, info);
    return Make<ContainmentPhase>(info, *this);
}
Ref<SchedulePhase> RecreationPhaseCreator::CreateSchedulePhase(ModuleController* sector,
                                                               const SchedulePhaseInfo& info) const {
    AllowOutbreak(sector, info);
    return Make<RecreationPhase>(info);
}
Ref<SchedulePhase> DinnerPhaseCreator::CreateSchedulePhase(ModuleController*, const SchedulePhaseInfo& info) const {
    return Make<DinnerPhase>(info);
}
Ref<SchedulePhase> TakingMedsPhaseCreator::CreateSchedulePhase(ModuleController*, const SchedulePhaseInfo& info) const {
    return Make<TakeMedsPhase>(info);
}
Ref<SchedulePhase> SleepPhaseCreator::CreateSchedulePhase(ModuleController*, const SchedulePhaseInfo& info) const {
    return Make<SleepPhase>(info);
}
