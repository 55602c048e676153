#include "modules/treatment.h"

#include <algorithm>

#include "agents/agent.h"
#include "agents/brain.h"
#include "modules/queue.h"
#include "patients/patient.h"
#include "world/animation_commands.h"

// ---- the patient

PatientController& TreatmentTask::Patient() const { return static_cast<PatientController&>(Agent()); }

void TreatmentTask::OnStart() {
    Run({FindPlace()}, [this] { RequestTreatment(); });
}

void TreatmentTask::OnTreatmentStarted(float staffSeconds) {
    if (!IsOpen()) return;  // he has left
    isStarted = true;
    OnStarted();
    SequenceSSM::States steps = place->PatientTreatmentStates(Patient(), staffSeconds);
    std::ranges::copy(AfterTreatment(), std::back_inserter(steps));
    Run(std::move(steps), [this] {
        OnTreated();
        Finish();
    });
}

SequenceSSM::States TreatmentTask::StatesFor(IAgent& staff) { return {place->StaffState(staff, seconds)}; }
vec3 TreatmentTask::Place() const { return place->ApproachPoint(1); }

// ---- the place

Ref<IStackState> TreatmentFacility::PatientOccupyState(TreatmentTask& task) {
    task.place = *this;
    patientsTask = task;
    return InteractionBuilder(Choose(task.Agent(), 0)).MoveAndWarpOnly().NoOccupation().Build(task.Agent());
}

Ref<IStackState> TreatmentFacility::StaffState(IAgent& staff, float seconds) {
    return InteractionBuilder(Choose(staff, 1)).Build(staff, seconds > 0 ? seconds : VisitTime(staff));
}

void TreatmentFacility::OnStarted(IAgent& agent, InteractionInfo& spot) {
    InteractionFacilityBehaviour::OnStarted(agent, spot);
    if (spot.Index == 1 && patientsTask) patientsTask->OnTreatmentStarted(spot.seconds);
}

SequenceSSM::States TreatmentFacility::PatientTreatmentStates(PatientController& patient, float staffSeconds) {
    return {Treated(patient, staffSeconds),
            Make<SetAnimationsState>(patient.Animator(), NameHash(interactionInfos[0]->agentState))};
}

Ref<IStackState> TreatmentFacility::Treated(PatientController& patient, float seconds) {
    return InteractionBuilder(*interactionInfos[0]).WaitAndOnwards(seconds).NoOccupation().Build(patient);
}

// ---- the line

std::vector<Weak<TreatmentFacility>> TreatmentLine::AllPlaces() const {
    std::vector<Weak<TreatmentFacility>> all;
    for (const Weak<IFacility>& facility : room.Facilities())
        if (auto* place = dynamic_cast<TreatmentFacility*>(facility.Get()); place && place->IsBuilt())
            all.insert(place->topPriority ? all.begin() : all.end(), *place);
    return all;
}

Weak<TreatmentFacility> TreatmentLine::FreePlace() const {
    for (const Weak<TreatmentFacility>& place : AllPlaces())
        if (place->IsFree()) return place;
    return nullptr;
}

Ref<IStackState> TreatmentLine::Occupy(TreatmentTask& task, TreatmentFacility& place) {
    task.Hold(place.Occupy([this] { LetIn(); }));
    return place.PatientOccupyState(task);
}

Ref<IStackState> TreatmentLine::AccomodatePatient(TreatmentTask& task) {
    if (!task.place || !task.place->IsFree()) task.place = FreePlace();
    return task.place ? Occupy(task, *task.place)
                      : room.WorldObject()->Get<QueueController>()->EnqueueAgent(task.Agent());
}

void TreatmentLine::LetIn() {
    if (!isOpen) return;
    QueueController& queue = *room.WorldObject()->Get<QueueController>();
    while (queue.Length() && FreePlace()) {
        Ref<AgentInQueue> next = queue.DequeueAgent();
        next->ExitQueue(Occupy(*next->Agent().Brain()->CurrentTask<TreatmentTask>(), *FreePlace()));
    }
}

void TreatmentLine::Open() {
    isOpen = true;
    LetIn();
}
