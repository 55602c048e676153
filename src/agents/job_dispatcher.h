#pragma once
#include "agents/schedule.h"
#include "agents/task.h"

class JobTask;

// Something that anybody of a group may do: junk to be cleaned away, a patient who waits for an orderly. It outlasts
// its worker: when he is called away or fired before he has begun, somebody else gets it.
//
//   class JunkBehavior : public Behaviour, public IJob { ... };
//   janitors->Request(*junk);
class IJob {
public:
    virtual bool IsOpen() const = 0;  // still to be done, and not begun
    virtual vec3 Place() const = 0;
    virtual int Rank() const { return 0; }                       // the lowest goes first
    virtual bool WantsNearest() const { return false; }          // or else anybody nearby, or just the first
    virtual Weak<IAgent> PreferredWorker() const { return {}; }  // is asked at once, whoever else waits

    // What its worker does: some steps, or a task of its own.
    virtual SequenceSSM::States StatesFor(IAgent&) { return {}; }
    virtual Ref<JobTask> CreateTask();

protected:
    ~IJob() = default;
};

class JobTask : public StackTask {
public:
    explicit JobTask(IJob& job) : job(job) {}
    int Priority() const override { return 500; }
    const Weak<IJob> job;

private:
    SequenceSSM::States States() override { return job->StatesFor(Agent()); }
};

// Hands out the jobs of a group. Each is offered at once; if nobody is free, or others wait already, it waits its turn.
// While the dispatcher is closed all of them wait. One that was given up goes to the end of the line, which is offered
// anew in the next frame.
class JobDispatcher : public Object, public ITaskSource {
public:
    explicit JobDispatcher(std::function<Agents()> workers, bool nearestFirst = false)
        : workers(std::move(workers)), nearestFirst(nearestFirst) {}
    void Request(IJob& job);
    void Open();
    void Close();

    TaskInfo NextTaskInfo(IAgent&) override;
    Ref<AgentTask> GetNextTask(IAgent& worker, const TaskInfo& info) override;
    void OnRemovedFromAgent(IAgent& worker) override;
    void OnTaskCanceled(AgentTask& task) override;

private:
    Ref<JobTask> TaskFor(IJob& job);
    bool Offer(IJob& job);
    Weak<IJob> TakeNext(std::optional<vec3> from);
    void ForgetWhatIsOver();
    void OfferAgain();  // in the next frame
    void HandOut();

    std::function<Agents()> workers;
    bool nearestFirst;  // to whoever comes free; a new job goes to the first who is free, wherever he is
    bool isOpen = true, isHandingOut = false;
    std::vector<Weak<IJob>> waiting, givenUp;  // oldest first
    Subscription later;
};
