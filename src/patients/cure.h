#pragma once
#include "agents/task.h"
#include "engine/base/date.h"

class PatientController;

// Decides when patients are well. Whoever is gets the way home from `discharge`.
class CureStrategy : public Object {
public:
    virtual void OnSettledDown(PatientController& patient, DateTime when) = 0;
    virtual void Proceed(PatientController& patient) = 0;  // with a patient who is here, at the start of a visit
};

// After the minutes that each of them has.
class RegularPatientsCureStrategy : public CureStrategy {
public:
    RegularPatientsCureStrategy();
    void OnSettledDown(PatientController& patient, DateTime when) override;
    void Proceed(PatientController& patient) override;

private:
    void Cure(PatientController& patient);
    Ref<ITaskSource> discharge;  // of all patients
};

// By treatment only.
class GeneticsCureStrategy : public CureStrategy {
public:
    void OnSettledDown(PatientController&, DateTime) override {}
    void Proceed(PatientController&) override {}
};
