#pragma once
#include <optional>

#include "agents/agent.h"
#include "agents/task.h"
#include "app/time/time_values.h"
#include "core/ecs/entity_controller.h"
#include "core/ecs/main_controller.h"
#include "core/library/date_timer.h"
#include "core/state_machines/states.h"
#include "patients/shuffle_bag.h"
#include "ui/screen_request.h"
#include "world/navigation_check.h"

class FightingController;
class OrderliesGuild;
class OrderlyController;
class PatientController;
class SectorController;

ENUM(OutbreakState, None, InProgress, OrderliesWon, PatientsWon);

// ---- of a sector

// How likely a sector breaks out, by its temper. The bag of an entry holds so many of each.
struct OutbreakEntry {
    float maxAggression = 0;  // it counts below this
    int notAnOutbreak = 10, outbreak = 1;
    FIELDS(maxAggression, notAnOutbreak, outbreak);
};
class OutbreakSectorSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(OutbreakSectorSettings);
    FIELDS(entries);
    std::vector<OutbreakEntry> entries;
    int IndexOf(float aggression) const;  // of the last entry for whatever is above all
};

struct OutbreakRollStatus {
    TYPE_ALIAS(OutbreakRollStatus);
    SAVED(bag.no, bag.yes);
    ShuffleBag bag;
};
class OutbreakSectorStatus : public Component {
public:
    TYPE_ALIAS(OutbreakSectorStatus);
    SAVED(statuses, aggression);
    std::map<int32_t, OutbreakRollStatus> statuses;  // by the index of the entry
    float aggression = 0;                            // at the last roll
};

// Where both sides gather. In the scene of each sector.
class OutbreakBehaviour : public Behaviour, public INavigationSource {
public:
    std::vector<Weak<SceneObject>> orderlyDestinations, patientDestinations;
    FIELDS(orderlyDestinations, patientDestinations);
    vec3 OrderlyDestination() { return Next(orderlyDestinations); }
    vec3 PatientDestination() { return Next(patientDestinations); }
    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;

private:
    vec3 Next(const std::vector<Weak<SceneObject>>& places);
    size_t index = 0;
};

// ---- one outbreak

class OutbreakGlobalSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(OutbreakGlobalSettings);
    FIELDS(cooldown, aggressionStatsAmount);
    void OnRead() const;
    Utilities::TimeInterval cooldown;  // between the beginnings of two outbreaks
    int aggressionStatsAmount = 4;     // so many needs make patients angry: those that are met worst
};

// The patients of a sector who can, against all orderlies who are free or get free. Each side fights until the other
// has fallen.
class OutbreakInstance : public Object, public ITaskSource {
public:
    OutbreakInstance(SectorController& sector, Ref<OrderliesGuild> guild, bool isTutorial);
    void Activate(std::function<void()> whenOver);
    void Deactivate() { evaluation.End(); }

    OutbreakState State() const { return state; }
    int OrderliesCasualties() const { return orderliesCasualties; }
    int PatientsCasualties() const { return patientsCasualties; }
    std::vector<Weak<FightingController>> EnemiesOf(const IAgent& agent) const;
    std::optional<vec3> TryFindEpicenter() const;  // where most patients fight; none: nobody does

    TaskInfo NextTaskInfo(IAgent&) override { return {1000}; }  // to orderlies
    Ref<AgentTask> GetNextTask(IAgent& orderly, const TaskInfo&) override;
    void OnAddedToAgent(IAgent& orderly) override;
    void OnRemovedFromAgent(IAgent& orderly) override;

    void OnJoined(IAgent& agent);  // by his task
    void OnFallen(const IAgent& agent);

private:
    void EvaluateOutbreakState();
    void Finish(OutbreakState result);
    void PartWithOrderlies();
    void PartWithPatients();

    Weak<SectorController> sector;
    Weak<OrderliesGuild> guild;  // which holds this one
    bool isTutorial;
    OutbreakState state{};
    std::vector<Weak<PatientController>> patients;
    std::vector<Weak<OrderlyController>> orderlies;
    int orderliesCasualties = 0, patientsCasualties = 0;
    std::function<void()> whenOver;
    Subscription evaluation;
};

// ---- of a center

class OutbreakGlobalStatus : public Component {
public:
    TYPE_ALIAS(OutbreakGlobalStatus);
    SAVED(lastOutbreakAt, isOutbreakActive, activeOutbreakSectorId);
    DateTime lastOutbreakAt;
    bool isOutbreakActive = false;  // a save knows it, but whoever comes back finds a calm hospital
    int32_t activeOutbreakSectorId = -1;
};

// Decides when patients break out, and tells everybody. Each part of the day that they spend in their cells or in the
// yard has one moment for it.
class OutbreakController : public MainController {
public:
    TYPE_ALIAS(OutbreakController);
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override;

    void Activate() { isActivated = true; }  // it may start outbreaks by itself, once the player knows them
    void TurnOff();
    void ScheduleOutbreakCheck(IntradayTime start, IntradayTime alarm, SectorController& sector);
    bool TryStartOutbreak(SectorController& sector, bool forceStart = false, bool isTutorial = false);

    const Reactive<bool>& OutbreakActive() const { return outbreakActive; }
    bool IsOutbreakActive() const { return outbreakActive.Value(); }
    static bool IsOutbreakHere();  // where the player is
    // Until its result has been seen
    const Ref<::OutbreakInstance>& OutbreakInstance() const { return instance; }
    void ProceedFinishedOutbreak() { instance = nullptr; }

private:
    bool IsItsTime() const;
    bool RollOutbreak(SectorController& sector) const;
    void OutbreakFinished();
    void StopSounds();

    Ref<OutbreakGlobalSettings> settings;
    Ref<OutbreakGlobalStatus> status;
    Reactive<bool> outbreakActive;
    Ref<::OutbreakInstance> instance;
    bool isActivated = false;
    ScreenRequest result;
    Subscription untilUnload;
};

// Last when a center begins to live.
class ActivateOutbreakMechanic : public InstantState {
    void Enter(SequenceSSM& machine) override;
};
