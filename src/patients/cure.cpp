#include "patients/cure.h"

#include <algorithm>

#include "agents/brain.h"
#include "app/game.h"
#include "app/time/time_system.h"
#include "engine/base/random.h"
#include "patients/discharge.h"
#include "patients/patient.h"
#include "patients/patient_generator.h"
#include "patients/patients_community.h"
#include "world/center_controller.h"
#include "world/center_time.h"

Ref<CureStrategy> CureStrategy::Of(Ref<PatientsGenerationSettings> settings) {
    if (settings->cure == PatientsCure::Genetics) return Make<GeneticsCureStrategy>();
    return Make<RegularPatientsCureStrategy>(std::move(settings), Make<CuredTaskSource>());
}

RegularPatientsCureStrategy::RegularPatientsCureStrategy(Ref<PatientsGenerationSettings> settings,
                                                         Ref<ITaskSource> discharge)
    : settings(std::move(settings)), discharge(std::move(discharge)) {}

static bool IsAsleep(const PatientController& patient, DateTime when) {
    const CenterTimeController& clock = *Game::CurrentCenter->CenterTimeController();
    TimeSpan passed = Seconds(TotalSeconds(when - Game::TimeSystem->DateTimeNow()) * clock.TotalTimeScale());
    IntradayTime time = DateTimeExtensions::ToIntradayTime(clock.CenterTimeOfDay() + passed);
    const Ref<ScheduleController>& schedule = patient.Community().Schedule();
    return schedule && std::ranges::any_of(schedule->Phases(), [&](const SchedulePhaseInfo& phase) {
               return phase.context == PhaseContext::PatientsSleep && phase.IsActiveAt(time);
           });
}

// Of some moments, the one farthest from all other goodbyes.
DateTime RegularPatientsCureStrategy::GoodMoment(const PatientController& patient, DateTime earliest) const {
    constexpr int tries = 8;
    DateTime best = earliest;
    TimeSpan widest(-1);
    for (int i = 0; i < tries; i++) {
        DateTime when =
            earliest + Seconds(60 * Chance().Float(0, settings->maxMinutesToCure - settings->minMinutesToCure));
        TimeSpan distance = std::chrono::hours(1);
        if (IsAsleep(patient, when)) distance = {};
        for (const Ref<PatientController>& other : patient.Community().Patients())
            if (other.Get() != &patient)
                distance = std::min(distance, TimeSpan(std::chrono::abs(other->PatientStatus().cureTime - when)));
        if (distance > widest) widest = distance, best = when;
    }
    return best;
}

void RegularPatientsCureStrategy::OnSettledDown(PatientController& patient, DateTime when) {
    PatientStatusComponent& status = patient.PatientStatus();
    status.settleDownTime = when;
    status.cureTime = GoodMoment(patient, when + Seconds(60 * settings->minMinutesToCure));
}

void RegularPatientsCureStrategy::Proceed(PatientController& patient) {
    PatientStatusComponent& status = patient.PatientStatus();
    BeginByNow(status.settleDownTime, status.cureTime);
    if (status.isCured || status.cureTime <= Game::TimeSystem->DateTimeNow()) return Cure(patient);
    if (IsAsleep(patient, status.cureTime)) status.cureTime = GoodMoment(patient, status.cureTime);
    Await(patient);
}

// Nobody leaves in the middle of his punishment. After an outbreak that ends for many at once, and then they would all
// go.
void RegularPatientsCureStrategy::Cure(PatientController& patient) {
    PatientStatusComponent& status = patient.PatientStatus();
    status.isCured = !status.isPunished;
    if (status.isCured) return patient.Brain()->AddTaskSource(discharge);
    status.cureTime = GoodMoment(patient, std::max(status.redemptionTime, Game::TimeSystem->DateTimeNow()));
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
