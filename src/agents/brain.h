#pragma once
#include "agents/task.h"
#include "core/ecs/entity_controller.h"

// Chooses what somebody does. It plans nothing: it asks its sources for their offers and takes the best one, the one of
// the source that came first among equals. It asks when it starts, when a task ends, and when an idle one gets a
// source. Whoever has something better in between says so: `ReviewTaskSource`, `ReviewTask`.
class BrainController : public EntityController {
public:
    TYPE_ALIAS(BrainController);
    Task<> Initialize() override;
    void Disable() override;

    void StartBrain();  // until then it takes nothing
    void AddTaskSource(Weak<ITaskSource> source);
    void RemoveTaskSource(Weak<ITaskSource> source);  // a running task of it runs on
    void RemoveAllTaskSources();
    template <class T>
    bool HasTaskSourceOfType() const {
        return std::ranges::any_of(sources, [](const Ref<ITaskSource>& one) { return bool(As<T>(one)); });
    }

    const Ref<AgentTask>& CurrentTask() const { return currentTask; }  // none while idle
    template <class T>
    Ref<T> CurrentTask() const {  // none unless it is one of these
        return As<T>(currentTask);
    }
    int CurrentTaskPriority() const { return currentTask ? currentTask->Priority() : -1; }

    // For something new: taken only when it is more urgent than what runs. True: it was.
    bool ReviewTaskSource(ITaskSource& source);  // an idle brain takes what it gives, whatever its offer says
    bool ReviewTask(Ref<AgentTask> task, Weak<ITaskSource> source = {});
    void SetTask(Ref<AgentTask> task, Weak<ITaskSource> source = {});  // whatever runs

    void OnTaskOver(const AgentTask& task, Ref<AgentTask> followUp);  // by the task itself

    bool ForbidStartingTasks = true;  // lifted by `SetTask`

private:
    struct Choice {
        Ref<AgentTask> task;
        Ref<ITaskSource> source;
    };
    Choice FindNextTask();
    void Begin(Choice next);

    Weak<IAgent> agent;
    std::vector<Ref<ITaskSource>> sources;
    Ref<AgentTask> currentTask;
    bool isStarted = false;
    bool beginning = false;     // a task is in its `Start`,
    bool isOverAtOnce = false;  // and has ended there
    Ref<AgentTask> followUp;    // of that one
    Subscription later, untilLoopEnds;
};
