#pragma once
#include "agents/schedule.h"
#include "agents/task.h"

// Something that anybody of a group may do: junk to be cleaned away, a patient who waits for his injection.
class IJob {
public:
    virtual SequenceSSM::States StatesFor(IAgent& worker) = 0;
    virtual bool IsOpen() const = 0;  // still to be done, and not begun
    virtual vec3 Place() const = 0;

protected:
    ~IJob() = default;
};

// Hands out such jobs. One is offered to everybody at once; if nobody is free, or others wait already, it waits its
// turn. Whoever gives one up before it has begun gives it back.
class JobPool : public Object, public ITaskSource {
public:
    explicit JobPool(std::function<Agents()> workers, bool nearestFirst = false)
        : workers(std::move(workers)), nearestFirst(nearestFirst) {}
    bool Offer(IJob& job);  // false: nobody took it
    void Request(IJob& job);
    void Close();  // forgets them all, and takes none back
    void Open() { isOpen = true; }
    bool IsOpen() const { return isOpen; }

    TaskInfo NextTaskInfo(IAgent&) override;
    Ref<AgentTask> GetNextTask(IAgent& worker, const TaskInfo& info) override;
    void OnRemovedFromAgent(IAgent& worker) override;
    void OnTaskCanceled(AgentTask& task) override;

private:
    std::function<Agents()> workers;
    bool nearestFirst, isOpen = true;
    std::vector<Weak<IJob>> waiting;  // oldest first
};
