#pragma once
#include "agents/escort.h"
#include "app/assets/world_object_source.h"
#include "engine/content/asset_name.h"
#include "engine/content/content.h"
#include "patients/shuffle_bag.h"
#include "world/center_time.h"

// How a meltdown looks, and how it is calmed.
class HysteriaViewConfig : public Asset {
public:
    std::string patientAnimation, orderlyAnimation;
    float orderlyInjectionTime = 4;               // seconds
    std::vector<Ref<WorldObjectSource>> syringe;  // what the orderly holds meanwhile
    AssetName<Template> hysteriaEffect;           // over the patient
    FIELDS(patientAnimation, orderlyAnimation, orderlyInjectionTime, syringe, hysteriaEffect);
};

struct StatDamage {
    Stat stat{};
    float damage = 0;
    FIELDS(stat, damage);
};

// Who has one in a sector, and what it does to the others.
class HysteriaSettingsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(HysteriaSettingsComponent);
    FIELDS(statRate, hysteria, notAHysteria, maxReactionTime, areaEffectInterval, statsToDamage, viewConfig);
    float statRate = 0.25f;                 // whoever has less of any need may
    int hysteria = 2, notAHysteria = 20;    // of so many of them, so many do
    float maxReactionTime = 200;            // seconds until an orderly is called, less what he perceives
    int areaEffectInterval = 15;            // seconds between two blows
    std::vector<StatDamage> statsToDamage;  // of everybody in the same room
    Ref<HysteriaViewConfig> viewConfig;
};

// Decides who of a sector will lose his nerve, whenever a part of the day begins.
class SectorHysteriaController : public Object {
public:
    explicit SectorHysteriaController(Ref<HysteriaSettingsComponent> settings) : settings(std::move(settings)) {}
    void Roll(PatientController& patient, IntradayTime phaseStart, IntradayTime latestTime);

private:
    Ref<HysteriaSettingsComponent> settings;
    ShuffleBag bag;  // of all patients together
};

// Offers somebody his meltdown from its time on. A meal or an escort is finished first.
class HysteriaTaskSource : public Object, public ITaskSource {
public:
    HysteriaTaskSource(PatientController& patient, Ref<HysteriaSettingsComponent> settings)
        : patient(patient), settings(std::move(settings)) {}
    void Schedule(TimeSpan timeOfDay);

    TaskInfo NextTaskInfo(IAgent&) override;
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo&) override;
    void OnTaskAssigned(AgentTask&, IAgent& agent) override;
    void OnRemovedFromAgent(IAgent&) override { timestamp.End(); }

private:
    Weak<PatientController> patient;
    Ref<HysteriaSettingsComponent> settings;
    bool isActive = false;
    Subscription timestamp;
};

// He rages, and spoils the mood of everybody around him, until an orderly comes. That one takes him away.
class HysteriaTask : public AgentTask, public IJob {
public:
    explicit HysteriaTask(Ref<HysteriaSettingsComponent> settings) : settings(std::move(settings)) {}
    int Priority() const override { return 1000; }
    const HysteriaViewConfig& View() const { return *settings->viewConfig; }
    PatientController& Patient() const { return static_cast<PatientController&>(Agent()); }
    void OnHysteriaSuppressed(IAgent& by);

    bool IsOpen() const override { return !IsOver(); }
    vec3 Place() const override { return Patient().Transform().World().position; }
    int Rank() const override;
    bool WantsNearest() const override { return true; }
    Ref<JobTask> CreateTask() override;

private:
    void OnStart() override;
    void OnCancel() override { StopRaging(); }
    Ref<AgentTask> FollowUp() override;
    void StartHysteria();
    void StopRaging();

    Ref<HysteriaSettingsComponent> settings;
    Weak<IAgent> orderly;
    Shown<WorldSpaceEffect> effect;
    Subscription damage, reaction;
};

// The orderly who calmed him leads him to intensive therapy.
class EscortToIntensiveTherapyTask : public RequesterEscortTask {
public:
    EscortToIntensiveTherapyTask(PatientController& patient, Weak<IAgent> overseer);
    int Priority() const override { return 1000; }

private:
    bool ShowWaitingEffect() const override { return false; }
    void OnArrivedToDestination() override;
};
