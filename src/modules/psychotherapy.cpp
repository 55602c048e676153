/*
 * Sends the patients with the least joy to free offices and sees them through the visit.
 * PickUnhappyPatients gives a patient a task source that occupies an office; once his brain takes
 * the task from it, an escort brings him, the treatment follows, and then the escort home. For the
 * treatment the guild looks for a psychologist, whose task takes its steps from the patient's
 * task. The two are tied: if the psychologist's task is cancelled, the patient's ends too.
 */
#include "modules/psychotherapy.h"

#include <algorithm>

#include "patients/patients_fellowship.h"
#include "world/center_controller.h"
#include "world/center_time.h"

namespace {

// ---- a visit

class TakePsychotherapyTreatmentTask : public TreatmentTask {
public:
    using TreatmentTask::TreatmentTask;

private:
    static PsychotherapyController& Room() { return *Game::CurrentCenter->GetModule<PsychotherapyController>(); }
    Ref<IStackState> FindPlace() override {
        Agent().currentModule = Room();
        return place->PatientOccupyState(*this);
    }
    void RequestTreatment() override { Room().Guild()->RequestTreatment(*this); }
    Ref<AgentTask> FollowUp() override { return Make<PatientEscortHomeTask>(Patient(), place->ApproachPoint(0)); }
};

class PatientEscortToPsychotherapyTask : public PatientEscortFromCellTask {
public:
    PatientEscortToPsychotherapyTask(PatientController& patient, Weak<PsychOffice> office)
        : PatientEscortFromCellTask(patient), office(std::move(office)) {
        // The parameter has the member's name and has been moved from by now, hence this->office.
        waypoints = OverseerTo = {this->office->ApproachPoint(0)};
    }

private:
    Ref<AgentTask> FollowUp() override { return Make<TakePsychotherapyTreatmentTask>(office); }
    Weak<PsychOffice> office;
};

// Keeps an office for one patient until he sets out.
class VisitPsychotherapyTaskSource : public Object, public ITaskSource {
public:
    // The office is occupied when the source is made, not when the patient sets out, so that it
    // stays his while the source waits in his brain.
    explicit VisitPsychotherapyTaskSource(PsychOffice& office) : office(office), place(office.Occupy()) {}
    TaskInfo NextTaskInfo(IAgent& patient) override {
        // Below zero means no task, and GetNextTask relies on that. It is so while he can't go on
        // visits, and after the booking has been given away.
        return {place && static_cast<PatientController&>(patient).IsCapableOfVisits() ? 500 : -1};
    }
    Ref<AgentTask> GetNextTask(IAgent& patient, const TaskInfo& info) override {
        if (info.priority < 0) return nullptr;
        return Make<PatientEscortToPsychotherapyTask>(static_cast<PatientController&>(patient), office);
    }
    void OnTaskAssigned(AgentTask& task, IAgent& patient) override {
        // From here on the task holds the booking, so the office stays taken as the source goes.
        // Removing the source comes last, as the brain may hold the last reference to it.
        task.Hold(std::exchange(place, nullptr));
        patient.Brain()->RemoveTaskSource(*this);
    }

private:
    Weak<PsychOffice> office;
    Ref<Booking> place;
};

// ---- a talk

class PsychTreatmentTask : public StackTask {
public:
    explicit PsychTreatmentTask(TreatmentTask& patient) : patient(patient) {}
    int Priority() const override { return 500; }

private:
    SequenceSSM::States States() override { return patient->StatesFor(Agent()); }
    void OnCancel() override {
        // Otherwise the patient would go on waiting for somebody who no longer comes. He may be
        // gone or done already, hence both checks.
        if (patient && patient->IsOpen()) patient->Finish();
    }
    Weak<TreatmentTask> patient;
};

}  // namespace

void PsychsGuild::RequestTreatment(TreatmentTask& patient) {
    // Each psychologist is offered a task of his own, and the first whose brain accepts it ends
    // the search. If nobody does, the patient's task is finished at once rather than left waiting.
    for (PsychController& psych : Workers())
        if (psych.Brain()->ReviewTask(Make<PsychTreatmentTask>(patient))) return;
    patient.Finish();
}

// ---- the room

std::vector<Weak<PsychOffice>> PsychotherapyController::FreeOffices() const {
    std::vector<Weak<PsychOffice>> free;
    for (const Weak<IFacility>& facility : Facilities())
        if (auto* office = dynamic_cast<PsychOffice*>(facility.Get()); office && office->IsBuilt() && office->IsFree())
            free.emplace_back(*office);
    return free;
}

void PsychotherapyController::PickUnhappyPatients() {
    DateTime now = Game::CurrentCenter->CenterTimeController()->CenterDateTime();
    // Calls at the same moment of center time find their own time in lastPick and return, so only
    // the first one picks. IsBuilt is tested before the exchange, so a room that isn't built
    // doesn't use up the moment.
    if (!IsBuilt() || std::exchange(lastPick, now) == now) return;
    std::vector<Weak<PsychOffice>> offices = FreeOffices();
    // One psychologist for each office: with 5 free offices and 3 psychologists, only 3 patients
    // are picked.
    if (int(offices.size()) > guild->CurrentRegular()) offices.resize(guild->CurrentRegular());

    std::vector<Ref<PatientController>> patients = Game::CurrentCenter->PatientsFellowship()->AllPatients();
    // Ascending by rate, so the saddest come first and get the offices when there are too few.
    std::ranges::sort(patients, {}, [](const auto& patient) { return patient->Need(Stat::Joy).Rate(); });
    auto office = offices.begin();
    for (const Ref<PatientController>& patient : patients) {
        if (office == offices.end()) return;
        // Whoever is skipped uses up no office, since the iterator only advances below: if the
        // first can't go, the second gets the first office. A patient who still has a source from
        // an earlier pick must not occupy a second one.
        if (!patient->IsCapableOfVisits() || patient->Brain()->HasTaskSourceOfType<VisitPsychotherapyTaskSource>())
            continue;
        patient->Brain()->AddTaskSource(Make<VisitPsychotherapyTaskSource>(**office++));
    }
}
