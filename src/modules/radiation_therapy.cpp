/*
 * Takes patients from their cells to a radiation bed and home again. The escort task books with
 * the room as it starts, and its follow-up is the treatment task, which asks the room for a place
 * and then for a therapist. The room leaves places to its line and requests to its guild. Where no
 * therapist is left, treatment tasks are finished instead of waiting, both for new requests and
 * for patients already there.
 */
#include "modules/radiation_therapy.h"

#include "app/game_messages.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "patients/patients_fellowship.h"
#include "world/center_controller.h"

// Looked up at each call and not checked: there must be a current center, and it must have this
// module.
static RadiationTherapyController& Room() { return *Game::CurrentCenter->GetModule<RadiationTherapyController>(); }

// ---- therapists

float TherapistController::VisitTimeFactor() const {
    return IsSpecial() ? Game::Cards->GetCard<IFastWorkerCard>(CardId())->TimeFactor() : 1;
}

// Nobody lies there for ever: without a therapist, patients go home.
void TherapistsGuild::OnWorkerFired(TherapistController&) {
    // Only the last one to go matters. Patients still on their way have another task and are not
    // touched here; if there is still no therapist when they ask for treatment, RequestTreatment
    // finishes theirs.
    if (CurrentTotal()) return;
    for (const Ref<PatientController>& patient : Game::CurrentCenter->PatientsFellowship()->AllPatients())
        if (auto task = patient->Brain()->CurrentTask<TakeRadiationTreatmentTask>(); task && task->IsOpen())
            task->Finish();
}

float RadiationTherapyBed::VisitTime(IAgent& therapist) const {
    // A tier time of 20 with a factor of 0.5 gives 10; a therapist who isn't special has factor 1.
    // The cast is unchecked, so only therapists may be passed in.
    return CurrentTierInfo().time * static_cast<TherapistController&>(therapist).VisitTimeFactor();
}

// ---- the room

NavigationDestinations RadiationTherapyBehaviour::Destination() const {
    NavigationDestinations all;
    for (const Weak<SceneObject>& point : escortToWaypoints)
        all.push_back(NavigationExtensions::PointDestination(*point));
    return all;
}

void RadiationTherapyController::SetEntity(const Ref<::Entity>& to) {
    FacilitiesModuleController::SetEntity(to);
    settings = to->GetComponent<RadiationTherapySettings>();
    // Fails here with the name of the entity, because HasPlaceForPunished reads the settings
    // without a check.
    if (!settings) throw Error("{} needs RadiationTherapySettings in its blueprint.", to->ToString());
}

void RadiationTherapyController::OnPreCenterUnload() {
    FacilitiesModuleController::OnPreCenterUnload();
    line.Close();
}

Ref<Booking> RadiationTherapyController::Book() {
    patientsBooked++;
    // Whoever holds the booking keeps the count up, and its callback takes it down again. The room
    // is held weakly, as a booking may outlive it.
    return Make<Booking>([room = Weak(this)] {
        if (room) room->patientsBooked--;
    });
}

bool RadiationTherapyController::HasPlaceForPunished() const {
    int beds = line.Places();
    // Patients on their way count too, since they book when the escort starts. With 3 beds and a
    // limit of 2, a patient is accepted while up to 4 are booked and refused at 5. Without beds or
    // therapists nobody is, whatever the limit.
    return guild->CurrentTotal() && beds && patientsBooked < beds + settings->queueLengthLimitForPunished;
}

// Without a bed they would stand in line until one is bought.
bool RadiationTherapyController::CanTreat() const { return guild->CurrentRegular() && line.Places(); }

std::vector<vec3> RadiationTherapyController::EscortToPoint() const {
    std::vector<vec3> way;
    for (const Weak<SceneObject>& point : WorldObject()->Get<RadiationTherapyBehaviour>()->escortToWaypoints)
        way.push_back(point->World().position);
    return way;
}

Ref<IStackState> RadiationTherapyController::AccomodatePatient(TreatmentTask& task) {
    task.Agent().currentModule = *this;
    return line.AccomodatePatient(task);
}

void RadiationTherapyController::RequestTreatment(TreatmentTask& task) {
    // Without any therapist nobody would answer the request, so the patient is done at once.
    if (guild->CurrentTotal()) guild->Request(task);
    else task.Finish();
}

// ---- a visit

PatientEscortToRadiationTherapyTask::PatientEscortToRadiationTherapyTask(PatientController& patient)
    : PatientEscortFromCellTask(patient) {
    // Patient and overseer get the same way, read from the scene when the task is made.
    waypoints = OverseerTo = Room().EscortToPoint();
}

void PatientEscortToRadiationTherapyTask::OnStart() {
    // Booked at the start and not in the constructor, so a task that is made but never started
    // takes up no place.
    Hold(Room().Book());
    RequesterEscortTask::OnStart();
}

Ref<AgentTask> PatientEscortToRadiationTherapyTask::FollowUp() { return Make<TakeRadiationTreatmentTask>(); }

Ref<IStackState> TakeRadiationTreatmentTask::FindPlace() { return Room().AccomodatePatient(*this); }
void TakeRadiationTreatmentTask::RequestTreatment() { Room().RequestTreatment(*this); }
void TakeRadiationTreatmentTask::OnStarted() { Game::MessageBroker.Publish(RadiationTreatmentMessage{}); }

Ref<AgentTask> TakeRadiationTreatmentTask::FollowUp() {
    // He may be finished without ever having had a place, and then the way home begins where he
    // stands. Otherwise it begins at an approach point of the place: the first one if it has
    // topPriority, else the second.
    vec3 from = place ? place->ApproachPoint(place->topPriority ? 0 : 1) : Patient().Transform().World().position;
    return Make<PatientEscortHomeTask>(Patient(), from);
}
