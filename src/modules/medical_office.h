#pragma once
#include "modules/portions.h"
#include "modules/treatment.h"

class BlockController;
class ScientistController;

// Today's medicine for a patient: an injection in the office of his block, and a rest.
class TakeMedsTask : public TreatmentTask {
    void OnStart() override;
    Ref<IStackState> FindPlace() override;
    void RequestTreatment() override;
    void OnStarted() override;
    void OnTreated() override;
    Ref<Booking> dose;
};

class MedicalBed : public TreatmentFacility {
public:
    float injectionTime = 1.5f;  // seconds
    MORE_FIELDS(TreatmentFacility, injectionTime);

private:
    float VisitTime(IAgent&) const override { return injectionTime; }
    SequenceSSM::States PatientTreatmentStates(PatientController& patient, float staffSeconds) override;
    FacilityTier EffectOn(IAgent& patient) const override;  // with what is in a dose
};

// Where the patients of a block get their medicine: a bed, a scientist, a dose.
class MedicalOfficeController : public ServingRoomController {
public:
    TYPE_ALIAS(MedicalOfficeController);
    ::ModuleType ModuleType() const override { return ::ModuleType::MedicalOffice; }
    int Number() const override;
    BlockController& Block() const;
    int PatientsAmount() const override;

    // Its scientists, from one delivery to the end of the injections
    void AssignScientist(ScientistController& scientist);
    void RemoveScientist(ScientistController& scientist);
    float ScientistPatientRatio() const;  // 100 without patients
    void OnTreatmentPhaseStarted();
    void OnTreatmentPhaseFinished();

    // Its patients. A dose is promised to whoever sets out for it, until he has had it or turns back.
    bool EnoughMeds() const { return IsBuilt() && reserved < stock.Value(); }
    Ref<Booking> ReserveMeds();
    Ref<IStackState> AccomodatePatient(TakeMedsTask& task);
    void RequestTreatment(TakeMedsTask& task) { treatments->Request(task); }
    void OnPreCenterUnload() override;

private:
    void InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) override { line.LetIn(); }
    Agents Scientists() const;
    void BeginTreating(ScientistController& scientist);
    void EndTreating(ScientistController& scientist);

    TreatmentLine line{*this};
    int reserved = 0;
    std::vector<Weak<ScientistController>> scientists;
    Ref<JobDispatcher> treatments = Make<JobDispatcher>([this] { return Scientists(); });
    Ref<ITaskSource> hangAround;  // until somebody needs them
};
