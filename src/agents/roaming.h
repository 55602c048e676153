#pragma once
#include "agents/schedule.h"
#include "core/ecs/entity_builder.h"
#include "core/library/object_database_reference.h"
#include "engine/scene/singleton.h"
#include "world/movement.h"

// For developers: people without a guild or a ward, who walk from point to point as long as nobody has anything better
// for them.

class DraftRoamingTaskSource : public SingletonBehaviour<DraftRoamingTaskSource>, public ITaskSource {
public:
    std::vector<Weak<SceneObject>> roamingPositions;
    float minDistance = 15;  // nearer ones are not worth the walk
    MoveMode mode{};
    FIELDS(roamingPositions, minDistance, mode);

    Weak<SceneObject> GetNextPoint(const SceneObject& from) const;  // none when all are too near
    TaskInfo NextTaskInfo(IAgent&) override { return {5}; }
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo&) override;
};

// A timetable may let a group roam.
class DraftRoamingSchedulePhase : public SchedulePhase {
public:
    using SchedulePhase::SchedulePhase;
    void StartPhase(const Agents& existing) override;
    void OperateNewAgent(IAgent& agent) override;
    void FinishPhase(const Agents& agents) override;
};
class DraftRoamingSchedulePhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController*, const SchedulePhaseInfo& info) const override {
        return Make<DraftRoamingSchedulePhase>(info);
    }
};

// Runs to a place, whatever else there is to do.
class DraftMoveTask : public StackTask {
public:
    DraftMoveTask(int priority, MoveMode mode, vec3 target) : priority(priority), mode(mode), target(target) {}
    int Priority() const override { return priority; }

private:
    SequenceSSM::States States() override;
    int priority;
    MoveMode mode;
    vec3 target;
};

// Sends each patient of a group to his cell, once.
class GoBackToCellsSource : public TaskSourceSchedulePhase {
public:
    using TaskSourceSchedulePhase::TaskSourceSchedulePhase;
    TaskInfo NextTaskInfo(IAgent&) override { return {1000}; }
    Ref<AgentTask> GetNextTask(IAgent& patient, const TaskInfo&) override;
    void OnAddedToAgent(IAgent& patient) override;
    void OnTaskAssigned(AgentTask&, IAgent& patient) override;
};
class DraftGoToYouCellsPhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController*, const SchedulePhaseInfo& info) const override {
        return Make<GoBackToCellsSource>(info);
    }
};

// Puts somebody into the scene: an orderly who roams, or a patient who has yet to get to his cell.
class DraftAgentsSpawner : public SingletonBehaviour<DraftAgentsSpawner> {
public:
    std::vector<Utilities::ObjectDatabaseReference<EntityBuilder>> staffConfigs;
    std::vector<Weak<SceneObject>> staffPoints, patientPoints;
    FIELDS(staffConfigs, staffPoints, patientPoints);
    CALLS(SpawnStaff, SpawnPatient);
    void SpawnStaff();
    void SpawnPatient();  // nobody while admissions or all beds are full

    // Of the present center. Where its scene has none, its points are where orderlies patrol and where trucks stop.
    static DraftAgentsSpawner& Here();

private:
    Task<> SpawnAsync(SceneObject* root);
};
