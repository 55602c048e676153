#pragma once
#include "patients/patients_community.h"

// All patients of a center, and their turns when the player comes and goes.
class PatientsFellowship : public EntityController {
public:
    TYPE_ALIAS(PatientsFellowship);
    void Disable() override { Deactivate(); }

    // A visit
    Task<> InitPatients();       // those of the save; others after a long absence
    void StartPatientsBrains();  // once everybody is there
    void Deactivate();

    const std::vector<Ref<PatientsCommunity>>& Communities() const { return communities; }  // by sector
    const Reactive<int>& PatientsAmount() const { return patientsAmount; }
    const Reactive<float>& Subsidies() const { return subsidies; }  // cash an hour
    int PatientsCap() const;
    std::vector<CellInfo> AvailableCells() const;
    std::vector<Ref<PatientController>> AllPatients() const;
    void ApplyEffectsInModule(const ModuleController& room, const std::vector<NeedInfo>& deltas);

    // Somebody new who has a bed there; he has yet to appear and to be initialized.
    Ref<PatientController> CreatePatient(const CellInfo& cell);
    Ref<PatientController> CreatePatient(int32_t config, CellId cell);
    Ref<PatientController> CreateSpecialPatientDebug(const CellInfo& cell);  // or none
    Ref<PatientController> CreateRandomPatient();                            // none when all beds are taken

private:
    Task<> KeepPatients();
    Task<> RenewPatients();
    void Count();

    std::vector<Ref<PatientsCommunity>> communities;
    Reactive<int> patientsAmount;
    Reactive<float> subsidies;
    Subscriptions untilDeactivated;
};
