/*
 * Gives the patients of a block their medicine. A visit reserves a dose, finds a place through the
 * office's line, asks for treatment and spends the dose when that starts. The scientists get two
 * task sources, the treatments and hanging around, for as long as the phase lasts. They may be
 * assigned before it begins, and hangAround also serves as the sign that it is running.
 */
#include "modules/medical_office.h"

#include "agents/brain.h"
#include "agents/hang_around.h"
#include "agents/scientists.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "app/time/time_scale.h"
#include "core/state_machines/waiting_states.h"
#include "modules/block.h"
#include "patients/patient.h"
#include "world/center_controller.h"

// ---- a visit

static MedicalOfficeController& OfficeOf(const PatientController& patient) {
    return dynamic_cast<MedicalOfficeController&>(*patient.Block().MedicalOffice());
}

void TakeMedsTask::OnStart() {
    // The promise counts at once: with 3 in stock and 2 reserved EnoughMeds still says yes, and
    // after this one no.
    Hold(dose = OfficeOf(Patient()).ReserveMeds());
    TreatmentTask::OnStart();
}

Ref<IStackState> TakeMedsTask::FindPlace() { return OfficeOf(Patient()).AccomodatePatient(*this); }
void TakeMedsTask::RequestTreatment() { OfficeOf(Patient()).RequestTreatment(*this); }

void TakeMedsTask::OnStarted() {
    // The promise ends where the dose is spent; kept any longer, the same dose would be missing
    // from the stock and still count as reserved.
    dose->GiveBack();
    OfficeOf(Patient()).Spend();
    Game::MessageBroker.Publish(MedsTakenMessage{});
}

void TakeMedsTask::OnTreated() { Patient().TookMeds = true; }

SequenceSSM::States MedicalBed::PatientTreatmentStates(PatientController& patient, float staffSeconds) {
    // The scientist's part shrinks with the time scale: 3 seconds at scale 2 are a wait of 1.5.
    // The rest afterwards takes the time of the bed's level.
    return {Make<WaitState>(staffSeconds / TimeScale::Scale), Treated(patient, CurrentTierInfo().time)};
}

FacilityTier MedicalBed::EffectOn(IAgent&) const {
    return Game::CurrentCenter->GetModule<LaboratoryController>()->CraftedEffect() + CurrentTierInfo();
}

// ---- the office

BlockController& MedicalOfficeController::Block() const { return dynamic_cast<BlockController&>(*Parent()); }
int MedicalOfficeController::Number() const { return Block().Number(); }
int MedicalOfficeController::PatientsAmount() const { return Block().PatientsAmount().Value(); }

Ref<Booking> MedicalOfficeController::ReserveMeds() {
    reserved++;
    // The booking may outlive the office, so it holds it weakly.
    return Make<Booking>([office = Weak(this)] {
        if (office) office->reserved--;
    });
}

Ref<IStackState> MedicalOfficeController::AccomodatePatient(TakeMedsTask& task) {
    task.Agent().currentModule = *this;
    return line.AccomodatePatient(task);
}

// ---- its scientists

float MedicalOfficeController::ScientistPatientRatio() const {
    // 3 scientists for 12 patients give 0.25. Without patients there is nothing to divide by, and
    // 100 makes the office look amply staffed.
    return PatientsAmount() ? float(scientists.size()) / float(PatientsAmount()) : 100;
}

void MedicalOfficeController::AssignScientist(ScientistController& scientist) {
    scientists.emplace_back(scientist);
    // Before the phase he is only listed, and OnTreatmentPhaseStarted gives him his tasks; whoever
    // comes later gets them here.
    if (hangAround) BeginTreating(scientist);
}

void MedicalOfficeController::RemoveScientist(ScientistController& scientist) {
    std::erase(scientists, Weak(scientist));
    if (hangAround) EndTreating(scientist);
}

Agents MedicalOfficeController::Scientists() const { return {scientists.begin(), scientists.end()}; }

void MedicalOfficeController::BeginTreating(ScientistController& scientist) {
    scientist.Brain()->AddTaskSource(treatments);
    scientist.Brain()->AddTaskSource(hangAround);
}

void MedicalOfficeController::EndTreating(ScientistController& scientist) {
    scientist.Brain()->RemoveTaskSource(treatments);
    scientist.Brain()->RemoveTaskSource(hangAround);
}

void MedicalOfficeController::OnTreatmentPhaseStarted() {
    // Made before the loop below, because BeginTreating hands it out.
    hangAround = Make<HangAroundTaskSource>(*WorldObject()->Get<HangAroundBehaviour>(), 5, 20);
    treatments->Open();
    line.Open();
    for (const Weak<ScientistController>& scientist : scientists) BeginTreating(*scientist);
}

void MedicalOfficeController::OnPreCenterUnload() {
    ServingRoomController::OnPreCenterUnload();
    treatments->Close();
    line.Close();
}

void MedicalOfficeController::OnTreatmentPhaseFinished() {
    treatments->Close();
    line.Close();
    // EndTreating still needs hangAround to take it back, so the list and the source are dropped
    // only afterwards.
    for (const Weak<ScientistController>& scientist : scientists) EndTreating(*scientist);
    scientists.clear();
    hangAround = nullptr;
    ThrowAway();
}
