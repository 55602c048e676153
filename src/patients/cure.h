#pragma once
#include "agents/task.h"
#include "engine/base/date.h"

class PatientController;
class PatientsGenerationSettings;

// Decides when patients are well. Which one does so in a center is said by its `PatientsGenerationSettings`.
class CureStrategy : public Object {
public:
    static Ref<CureStrategy> Of(Ref<PatientsGenerationSettings> settings);
    virtual void OnSettledDown(PatientController& patient, DateTime when) = 0;
    virtual void Proceed(PatientController& patient) = 0;  // he is here, whether from today or from a save
};

// Some minutes after they came.
class RegularPatientsCureStrategy : public CureStrategy {
public:
    // `discharge` brings home whoever is well.
    RegularPatientsCureStrategy(Ref<PatientsGenerationSettings> settings, Ref<ITaskSource> discharge);
    void OnSettledDown(PatientController& patient, DateTime when) override;
    void Proceed(PatientController& patient) override;

private:
    void Cure(PatientController& patient);
    void Await(PatientController& patient);
    Ref<PatientsGenerationSettings> settings;
    Ref<ITaskSource> discharge;
};

// Only by a dose, at once.
class GeneticsCureStrategy : public CureStrategy {
public:
    void OnSettledDown(PatientController&, DateTime) override {}
    void Proceed(PatientController& patient) override;
    // He has had it. If anything keeps him from leaving by himself, an orderly brings him home.
    static void Cure(PatientController& patient);
};
