/*
 * Declares the scientists, their guild, their laboratory and the two phases of their day that
 * concern medicine. A scientist holds a weak link to his office, and the office is told of each
 * change, so both sides must be changed together through AssignMedicalOffice. The laboratory gets
 * its basic numbers from the guild's settings and its working speed from each scientist.
 */
#pragma once
#include "agents/portion_phases.h"
#include "agents/room_guild.h"

class MedicalOfficeController;

class ScientistsSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(ScientistsSettings);
    FIELDS(staffInfo, basicHealth, basicComfort, basicBiomaterialsInDose);
    StaffInfo staffInfo;
    int basicHealth = 0, basicComfort = 0;  // in every dose, whatever it was brewed on
    int basicBiomaterialsInDose = 100;
    // Carries health and comfort only; the biomaterials in a dose are read separately.
    FacilityTier BasicMedsEffect() const { return {.health = basicHealth, .comfort = basicComfort}; }
};

class ScientistController : public BaseAgentController {
public:
    TYPE_ALIAS(ScientistController);
    ::AgentType AgentType() const override { return ::AgentType::Scientist; }
    float CraftTimeFactor() const;

    // The office where he works today, or none
    const Weak<MedicalOfficeController>& MedicalOffice() const { return medicalOffice; }
    // Also resets DepartedToMedicalOffice. Null means no office.
    void AssignMedicalOffice(MedicalOfficeController* office);
    void ClearOffice() { AssignMedicalOffice(nullptr); }
    bool DepartedToMedicalOffice = false;  // he fetches medicine but once a day

private:
    // Gives up the office before the usual shutdown.
    void DisableSendMessages() override;
    // Weak, so a scientist does not keep an office alive.
    Weak<MedicalOfficeController> medicalOffice;
};

// Adds only its type to the room guild, whose workers pass idle time in their room.
class ScientistsGuild : public RoomGuildOf<AgentType::Scientist, ScientistController, ScientistsSettings> {
public:
    TYPE_ALIAS(ScientistsGuild);
};

class LaboratoryController : public ProductionRoomController {
public:
    TYPE_ALIAS(LaboratoryController);
    ::ModuleType ModuleType() const override { return ::ModuleType::Laboratory; }
    Stat CraftedStat() const override { return Stat::CraftedMeds; }

private:
    float TimeFactor(const BaseAgentController& scientist) const override {
        // Throws if the worker is no scientist.
        return dynamic_cast<const ScientistController&>(scientist).CraftTimeFactor();
    }
    void PrimeInitialization() override;
    void PrepareModule() override;
    void Disable() override;
    FacilityTier BasicEffect() const override;
    // Set in PrimeInitialization; BasicEffect uses it without a check, so it must not be called
    // earlier.
    Ref<ScientistsGuild> guild;
    // Lasts from PrepareModule to Disable.
    Subscription cardChanges;
};

// They push the medicine to the offices.
class DeliveringTheMedsPhaseCreator : public SchedulePhaseCreator {
public:
    Ref<WorldObjectSource> trolley;
    MORE_FIELDS(SchedulePhaseCreator, trolley);
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* laboratory, const SchedulePhaseInfo& info) const override;
};

// They give injections there.
class TreatmentPhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController*, const SchedulePhaseInfo& info) const override;
};
