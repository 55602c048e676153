#pragma once
#include "agents/escort.h"
#include "agents/room_guild.h"
#include "core/ecs/entity_bindings.h"
#include "modules/queue.h"
#include "modules/treatment.h"

class TherapistsSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(TherapistsSettings);
    FIELDS(staffInfo);
    StaffInfo staffInfo;
};

class TherapistController : public BaseAgentController {
public:
    TYPE_ALIAS(TherapistController);
    ::AgentType AgentType() const override { return ::AgentType::Therapist; }
    float VisitTimeFactor() const;
};

class TherapistsGuild : public JobGuildOf<AgentType::Therapist, TherapistController, TherapistsSettings> {
public:
    TYPE_ALIAS(TherapistsGuild);

private:
    void OnWorkerFired(TherapistController&) override;
};

class RadiationTherapySettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(RadiationTherapySettings);
    FIELDS(queueLengthLimitForPunished);
    int queueLengthLimitForPunished = 6;  // so many may wait for a bed
};

class RadiationTherapyBed : public TreatmentFacility {
    float VisitTime(IAgent& therapist) const override;
};

class RadiationTherapyBehaviour : public EntityBehaviour, public INavigationSource {
public:
    TYPE_ALIAS(RadiationTherapyBehaviour);
    std::vector<Weak<SceneObject>> escortToWaypoints;  // the way in
    FIELDS(escortToWaypoints);
    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;
};

// Helps whoever is very ill. An orderly brings him and fetches him again; in between he waits for a bed and lies there
// until a therapist has treated him:
//
//   PatientEscortToRadiationTherapyTask -> TakeRadiationTreatmentTask -> PatientEscortHomeTask
class RadiationTherapyController : public FacilitiesModuleController {
public:
    TYPE_ALIAS(RadiationTherapyController);
    void SetEntity(const Ref<::Entity>& to) override;
    ::ModuleType ModuleType() const override { return ::ModuleType::Infirmary; }

    // Somebody is booked from the moment he sets out until he is on his way home.
    Ref<Booking> Book();
    int PatientsBooked() const { return patientsBooked; }
    bool HasPlaceForPunished() const;  // others come however many wait,
    bool CanTreat() const;             // as long as it has a regular therapist and a bed

    std::vector<vec3> EscortToPoint() const;
    Ref<IStackState> AccomodatePatient(TreatmentTask& task);  // on a bed, or in the line
    void RequestTreatment(TreatmentTask& task);
    void OnPreCenterUnload() override;

private:
    void PrimeInitialization() override { guild = GetOrCreateController<TherapistsGuild>(Entity()); }
    void PrepareModule() override { line.Open(); }
    void InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) override { line.LetIn(); }

    Ref<RadiationTherapySettings> settings;
    Ref<TherapistsGuild> guild;
    TreatmentLine line{*this};
    int patientsBooked = 0;
};

// Out of his cell, unless a subclass says otherwise.
class PatientEscortToRadiationTherapyTask : public PatientEscortFromCellTask {
public:
    explicit PatientEscortToRadiationTherapyTask(PatientController& patient);

protected:
    void OnStart() override;
    Ref<AgentTask> FollowUp() override;
};

class TakeRadiationTreatmentTask : public TreatmentTask {
    Ref<IStackState> FindPlace() override;
    void RequestTreatment() override;
    void OnStarted() override;
    Ref<AgentTask> FollowUp() override;
};
