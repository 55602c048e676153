#include "patients/cure.h"

#include "agents/brain.h"
#include "app/game.h"
#include "app/time/time_system.h"
#include "engine/base/random.h"
#include "patients/discharge.h"
#include "patients/patient.h"
#include "patients/patient_generator.h"

Ref<CureStrategy> CureStrategy::Of(Ref<PatientsGenerationSettings> settings) {
    if (settings->cure == PatientsCure::Genetics) return Make<GeneticsCureStrategy>();
    return Make<RegularPatientsCureStrategy>(std::move(settings), Make<CuredTaskSource>());
}

RegularPatientsCureStrategy::RegularPatientsCureStrategy(Ref<PatientsGenerationSettings> settings,
                                                         Ref<ITaskSource> discharge)
    : settings(std::move(settings)), discharge(std::move(discharge)) {}

void RegularPatientsCureStrategy::OnSettledDown(PatientController& patient, DateTime when) {
    PatientStatusComponent& status = patient.PatientStatus();
    status.settleDownTime = when;
    status.cureTime = when + Seconds(60 * Chance().Float(settings->minMinutesToCure, settings->maxMinutesToCure));
}

void RegularPatientsCureStrategy::Proceed(PatientController& patient) {
    PatientStatusComponent& status = patient.PatientStatus();
    BeginByNow(status.settleDownTime, status.cureTime);
    if (status.isCured || status.cureTime <= Game::TimeSystem->DateTimeNow()) return Cure(patient);
    Await(patient);
}

// Nobody leaves in the middle of his punishment.
void RegularPatientsCureStrategy::Cure(PatientController& patient) {
    PatientStatusComponent& status = patient.PatientStatus();
    status.isCured = true;
    if (!status.isPunished) return patient.Brain()->AddTaskSource(discharge);
    status.cureTime = Game::TimeSystem->DateTimeNow() + std::chrono::minutes(2);
    Await(patient);
}

void RegularPatientsCureStrategy::Await(PatientController& patient) {
    auto cure = [this, patient = Weak(patient)](ITimer&) { Cure(*patient); };
    patient.SetCuredTimer(Game::TimeSystem->AddTimer(patient.PatientStatus().cureTime, cure));
}

// ---- by a dose

void GeneticsCureStrategy::Proceed(PatientController& patient) {
    if (patient.PatientStatus().isCured) Cure(patient);
}

void GeneticsCureStrategy::Cure(PatientController& patient) {
    patient.PatientStatus().isCured = true;
    patient.Brain()->AddTaskSource(Make<CuredTaskSource>());
}
