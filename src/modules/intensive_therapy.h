#pragma once
#include "agents/task.h"
#include "modules/portions.h"

class IntensiveTherapySettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(IntensiveTherapySettings);
    FIELDS(punishmentDurationMin, punishmentDurationMax);
    float punishmentDurationMin = 4, punishmentDurationMax = 8;  // minutes
    TimeSpan PunishmentTime() const;
};

class IntensiveTherapyBehaviour : public EntityBehaviour, public INavigationSource {
public:
    TYPE_ALIAS(IntensiveTherapyBehaviour);
    Weak<SceneObject> patientPoint, patientsIndicatorPoint, orderlyEscortPoint;
    FIELDS(patientPoint, patientsIndicatorPoint, orderlyEscortPoint);
    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;
};

// Where a patient thinks about what he has done: his meltdown, or an outbreak. He does nothing else until his time is
// over or radiation therapy has a place for him; then an orderly takes him there, or home. The room itself offers all
// of it to his brain, before anything else.
class IntensiveTherapyController : public FacilitiesModuleController, public ITaskSource, public IRemainedSource {
public:
    TYPE_ALIAS(IntensiveTherapyController);
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override;
    ::ModuleType ModuleType() const override { return ::ModuleType::IntensiveTherapy; }
    vec3 PatientPoint() const { return Scene().patientPoint->World().position; }
    vec3 OrderlyEscortPoint() const { return Scene().orderlyEscortPoint->World().position; }
    const Reactive<int>& Remained() const override { return patientsAmount; }

    void Punish(PatientController& patient);
    void ContinuePunishment(PatientController& patient);  // after a load
    void OnRedemption(PatientController& patient);        // he leaves
    bool IsPunishmentOver(const PatientController& patient) const;

    TaskInfo NextTaskInfo(IAgent& patient) override;
    Ref<AgentTask> GetNextTask(IAgent& patient, const TaskInfo& info) override;
    void OnAddedToAgent(IAgent& patient) override;

private:
    IntensiveTherapyBehaviour& Scene() const { return *WorldObject()->Get<IntensiveTherapyBehaviour>(); }
    Ref<IntensiveTherapySettings> settings;
    Reactive<int> patientsAmount;
    Shown<WorldSpaceEffect> indicator;
};
