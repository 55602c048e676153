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

// Puts somebody into the scene who roams.
class DraftAgentsSpawner : public SingletonBehaviour<DraftAgentsSpawner> {
public:
    std::vector<Utilities::ObjectDatabaseReference<EntityBuilder>> staffConfigs;
    std::vector<Weak<SceneObject>> staffPoints;
    FIELDS(staffConfigs, staffPoints);
    CALLS(SpawnStaff);
    void SpawnStaff();

private:
    Task<> SpawnAsync(SceneObject* root);
};
