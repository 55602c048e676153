#pragma once
#include <set>

#include "agents/schedule.h"
#include "agents/security_level.h"
#include "core/ecs/entity_builder.h"
#include "core/library/object_database_reference.h"
#include "modules/cell.h"

class CureStrategy;
class SectorController;
class ValueCard;

struct SpecialPatientInfo {
    float chance = 0;  // 0 to 1, each time somebody of this gender comes
    Utilities::ObjectDatabaseReference<EntityBuilder> config;
    Gender gender{};
    FIELDS(chance, config, gender);
};

// Who comes to a sector, and what the center gets for them.
class PatientsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(PatientsComponent);
    FIELDS(securityLevel, males, females, specialPatients, subsidy, curedFactor, regularRegistrationReward,
           regularReleaseReward, vipRegistrationReward, vipReleaseRewarded, hpBase, damageBase, pointsFactor);
    SecurityLevel securityLevel{};
    std::vector<Utilities::ObjectDatabaseReference<EntityBuilder>> males, females;
    std::vector<SpecialPatientInfo> specialPatients;
    float subsidy = 10;  // of a regular patient, an hour
    float curedFactor = 1;
    float regularRegistrationReward = 50, regularReleaseReward = 200;
    float vipRegistrationReward = 100, vipReleaseRewarded = 500;  // of special ones
    float hpBase = 100, damageBase = 10;
    int pointsFactor = 1;  // points for each who is cured
};

class CommunityStatusComponent : public Component {
public:
    TYPE_ALIAS(CommunityStatusComponent);
    SAVED(curedAmount);
    int32_t curedAmount = 0;
};

// The patients of a sector, from their arrival to their cure. It lives with the sector; whoever is on his way here or
// home is no part of it.
class PatientsCommunity : public EntityController, public IScheduleHandler {
public:
    TYPE_ALIAS(PatientsCommunity);
    using Patient = Ref<PatientController>;
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override { Deactivate(); }
    SectorController& Sector() const;
    const PatientsComponent& Settings() const { return *settings; }
    const SectorStatModifiersComponent& SectorModifiers() const { return *modifiers; }

    // A visit
    void Activate(Ref<CureStrategy> cure);
    void StartAgentBrains();
    void Deactivate();

    // Who is here
    const std::vector<Patient>& Patients() const { return patients; }
    Observable<> OnChanged() const { return onChanged; }  // who is here, or what they bring
    ::Agents Agents() const override { return {patients.begin(), patients.end()}; }
    ModuleController* Module() const override;
    const Ref<ScheduleController>& Schedule() const { return schedule; }
    int PatientsCap() const;                       // beds of the cells that are built,
    int PatientsMaxCap() const;                    // and of all that there can be
    std::vector<CellInfo> AvailableCells() const;  // with a free one

    // Coming. `GeneratePatient` makes somebody who has a bed, but has yet to appear and to walk there.
    Patient GeneratePatient(const CellInfo& cell);
    Patient GeneratePatient(int32_t config, CellId cell);
    Patient GenerateSpecialPatientDebug(const CellInfo& cell);  // whatever the chances; none when there is no such one
    void SettleDownPatientOnline(PatientController& patient);   // he has reached his cell
    // Going
    void SetPatientFree(PatientController& patient, bool isCured = true);  // only then it counts
    void PayReleaseReward(PatientController& patient);                     // once: from then on he has no cell any more

    void Settle(PatientController& patient);  // he will appear at home

    // From a save, or as if they had come while the player was away
    void PrepareExistingPatient(PatientController& patient);
    void PrepareOfflineGeneratedPatient(PatientController& patient);
    void ProceedInitializedPatient(PatientController& patient);
    void ProceedOfflineInitializedPatient(PatientController& patient);

    // Money: cash an hour, and once
    float RegularSubsidy() const;
    float Subsidies() const;                         // of all who are here
    float RegistrationReward(bool isRegular) const;  // for somebody who arrives,
    float ReleaseReward(bool isRegular) const;       // and who goes home

    // How they feel
    NeedRates AverageNeedRates() const;
    float Aggression() const { return patients.empty() ? 0 : AggressionOf(AverageNeedRates()); }  // 0 to 1
    void ApplyEffectsInModule(const ModuleController& room, const std::vector<NeedInfo>& deltas);

    // Cured so far
    int CuredAmount() const { return status->curedAmount; }
    int CuredPoints() const { return status->curedAmount * settings->pointsFactor; }
    int PointsOf(int cured) const { return cured * CuredFactor() * settings->pointsFactor; }  // for these, from now on
    void AddCured(int amount);
    void AddCuredPoints(int points);
    int offlineCuredAmount = 0, timeSkipCuredAmount = 0;  // what time away brings, and time that is skipped for money
    void AddOfflineCured() { AddCured(std::exchange(offlineCuredAmount, 0)); }
    void AddTimeSkipCured() { AddCured(std::exchange(timeSkipCuredAmount, 0)); }

    // Special patients are there once each, twice with the card of Xavier, until the player comes anew.
    int PossibleSpecialPatientsCount() const;
    int ExistingSpecialPatientsCount() const { return int(specialPatients.size()); }

private:
    int CuredFactor() const;  // an event's wheel makes each cure count for more; it stays worth that
    void CountCured(int amount);
    void ActivateSchedule();
    void ApplyAreaEffects();
    int32_t PickSpecialPatient(Gender gender) const;  // 0: none
    void Remember(const PatientController& special);
    bool IsLimited(int32_t special) const;
    int MostOfASpecialPatient() const;
    Ref<ValueCard> SubsidiesCard() const;

    Ref<PatientsComponent> settings;
    Ref<SectorStatModifiersComponent> modifiers;
    Ref<CommunityStatusComponent> status;
    Ref<ScheduleController> schedule;
    Ref<CureStrategy> cure;
    std::vector<Patient> patients;
    std::multiset<int32_t> specialPatients;  // the blueprints of those who came
    Subject<> onChanged;
    Subscriptions untilDeactivated;
};
