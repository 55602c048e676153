#pragma once
#include "agents/booking.h"
#include "core/ecs/entity.h"
#include "core/state_machines/sequence_ssm.h"

class AgentTask;
class IAgent;

ENUM(TaskStatus, None, NotStarted = 1, Assigned = 5, Performing = 10, MarkedForCompletion = 15, Finished = 20,
     Canceled = 25);

// What a source has for somebody now:
//   return {};             nothing
//   return {500};          something of that priority
//   return {500, craft};   the source gets its own two numbers back when the task is wanted
struct TaskInfo {
    int priority = -1;
    int taskType = -1, index = -1;
};

// Where people get their work: a room, a phase of the day, a guild. It adds itself to the brains of those it wants and
// takes itself out again. A task it gave goes on without it, unless `OnRemovedFromAgent` ends that.
class ITaskSource {
public:
    virtual TaskInfo NextTaskInfo(IAgent& agent) = 0;
    virtual Ref<AgentTask> GetNextTask(IAgent& agent, const TaskInfo& info) = 0;  // none: he goes on as he is

    virtual void OnAddedToAgent(IAgent&) {}
    virtual void OnRemovedFromAgent(IAgent&) {}
    virtual void OnTaskAssigned(AgentTask&, IAgent&) {}  // before it starts
    virtual void OnTaskCanceled(AgentTask&) {}           // of those that had `SetSource(*this)`

protected:
    ~ITaskSource() = default;
};

// What somebody does, until it is done or something more urgent comes. Each runs once.
//
//   OnStart  ->  Run(steps, then)  ->  Finish   with its follow-up, if it has one
//                                  or  Cancel   also when a step fails
//
// Mostly it is a list of steps: see `StackTask`.
class AgentTask : public Object {
public:
    virtual int Priority() const = 0;              // 1000 must be now, 500 is work, 20 fills the time, 5 is for idlers
    virtual bool IsAway() const { return false; }  // whoever does it has left the center, or nearly so
    ::TaskStatus TaskStatus() const { return status; }
    bool IsOver() const { return status >= TaskStatus::Finished; }
    IAgent& Agent() const { return *agent; }
    ::Entity& Entity();  // what its steps know in common, see `core/ecs/entity_references.h`

    void SetSource(Weak<ITaskSource> to) { source = to; }  // hears of it when this is cancelled
    void Start(IAgent& by);                                // brains call it; it works without one, too
    void MarkForCompletion();                              // it ends at its next good moment
    void Cancel();
    void Finish();

    // Given back when this ends, or handed on to the follow-up.
    void Hold(Ref<Booking> booking) { held.push_back(std::move(booking)); }

protected:
    virtual void OnStart() = 0;
    virtual void OnCancel() {}                             // its steps have stopped already
    virtual Ref<AgentTask> FollowUp() { return nullptr; }  // comes at once, whatever else is offered

    void GiveAllBack();  // what it holds

    // Steps stop with the task, or when others take their place. A step that fails cancels the task.
    void Run(SequenceSSM::States steps, std::function<void()> then);

private:
    ::TaskStatus status{};
    Weak<IAgent> agent;
    Weak<ITaskSource> source;
    Ref<::Entity> entity;
    Ref<SequenceSSM> running;
    std::vector<Ref<Booking>> held;
};

// A task that is a list of steps.
class StackTask : public AgentTask {
protected:
    virtual SequenceSSM::States States() = 0;
    void OnStart() override {
        Run(States(), [this] { Finish(); });
    }
};

// Decides again and again what comes next, until its task is marked for completion.
class CheckCompletionState : public IStackState {
public:
    explicit CheckCompletionState(AgentTask& task) : task(task) {}
    void Enter(SequenceSSM& machine) override;

protected:
    virtual void Continue(SequenceSSM& machine) = 0;  // `PushState`: comes back here after it; `ReplaceState`: does not
    virtual bool AdditionalCompletionConditions() { return false; }
    IAgent& Agent() const { return task->Agent(); }

private:
    Weak<AgentTask> task;
};

// Holds until its task is marked for completion, which it sees after so many seconds at the latest.
class WaitForCompletionState : public CheckCompletionState {
public:
    WaitForCompletionState(AgentTask& task, float period) : CheckCompletionState(task), period(period) {}

private:
    void Continue(SequenceSSM& machine) override;
    float period;
};
