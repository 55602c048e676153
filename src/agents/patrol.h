#pragma once
#include "agents/spawn_points.h"
#include "agents/task.h"

class RectAreas;

// Ground on which idle orderlies walk about; new ones appear there, too. It sits on a room, or on the center itself.
class PatrolBehaviour : public Behaviour, public INavigationSource {
public:
    float weight = 1;                        // how often it is chosen, beside the others
    float minWaitTime = 2, maxWaitTime = 3;  // seconds at each point
    std::vector<SpawnInfo> patrolInfos;      // its points,
    Weak<RectAreas> rectAreas;               // or areas with a point anywhere
    FIELDS(weight, minWaitTime, maxWaitTime, patrolInfos, rectAreas);

    PointInfo SamplePoint() const;
    float WaitTime() const;

    std::string NavigationName() const override { return Owner().Name() + (rectAreas ? " [Area]" : " [Points]"); }
    NavigationDestinations Destination() const override;
};

// Knows the patrol grounds of a center: its own, and those of the rooms that stand.
class PatrolMechanic : public Behaviour {
public:
    void Activate();  // with the guild of those who patrol
    void Deactivate();
    std::vector<PointInfo> SamplePoints() const;            // one of each ground
    SequenceSSM::States PatrolStates(IAgent& agent) const;  // to one of them, and a rest there

private:
    void AddModule(SceneObject& room);
    std::vector<Weak<PatrolBehaviour>> patrols;
    Subscription untilDeactivated;
};

// Walks from ground to ground until there is something better to do.
class PatrolTask : public StackTask {
public:
    int Priority() const override { return 5; }

private:
    SequenceSSM::States States() override;
};
class PatrolTaskSource : public Object, public ITaskSource {
    TaskInfo NextTaskInfo(IAgent&) override { return {5}; }
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo&) override { return Make<PatrolTask>(); }
};
