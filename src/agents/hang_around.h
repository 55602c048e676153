#pragma once
#include "agents/schedule.h"
#include "agents/task.h"
#include "world/navigation_check.h"

class DecorFacilityBehavior;
class InteractionInfo;
class RectAreas;

// What somebody finds to do in a room who has no work there: he uses its decor, one piece after another, looks after
// its equipment, or stands about.
class HangAroundBehaviour : public Behaviour, public INavigationSource {
public:
    std::vector<Weak<DecorFacilityBehavior>> decorFacilities;
    std::vector<Weak<InteractionInfo>> workplaces;  // at the equipment; whoever works there comes first
    Weak<RectAreas> rectAreas;                      // where he stands about: somewhere in here,
    Weak<SceneObject> nothingToDoAtAllPoint;        // or else here
    float nothingToDoTime = 5;                      // for so many seconds
    FIELDS(decorFacilities, workplaces, rectAreas, nothingToDoAtAllPoint, nothingToDoTime);

    void Prepare();  // once the room stands
    Ref<IStackState> FindSomethingToDo(IAgent& agent);
    vec3 NothingToDoPoint() const;

    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;

private:
    Ref<IStackState> LookAfterEquipment(IAgent& agent);  // none: there is nothing, or no place
};

// Does so many things in a room, or goes on until the task is marked for completion.
class HangAroundTask : public StackTask {
public:
    HangAroundTask(HangAroundBehaviour& place, int maxCycles, int priority)
        : place(place), maxCycles(maxCycles), priority(priority) {}
    int Priority() const override { return priority; }

private:
    SequenceSSM::States States() override;
    Weak<HangAroundBehaviour> place;
    int maxCycles, priority;  // 0 cycles: no end
};

// Offers that to everybody: what a guild has for its idle workers, or a phase of their day.
class HangAroundTaskSource : public TaskSourceSchedulePhase {
public:
    HangAroundTaskSource(HangAroundBehaviour& place, int maxCycles, int priority, const SchedulePhaseInfo& info = {})
        : TaskSourceSchedulePhase(info), place(place), maxCycles(maxCycles), priority(priority) {}
    TaskInfo NextTaskInfo(IAgent&) override { return {place ? priority : -1}; }
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo&) override {
        return Make<HangAroundTask>(*place, maxCycles, priority);
    }
    void OnRemovedFromAgent(IAgent& agent) override;

private:
    Weak<HangAroundBehaviour> place;
    int maxCycles, priority;
};

class HangAroundPhaseCreator : public SchedulePhaseCreator {
public:
    int maxCycles = 0, priority = 20;
    MORE_FIELDS(SchedulePhaseCreator, maxCycles, priority);
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* module, const SchedulePhaseInfo& info) const override;
};
