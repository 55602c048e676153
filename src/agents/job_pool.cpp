/*
 * Offers new jobs to a group's workers and keeps what nobody takes in a line for whoever comes
 * free. NextTaskInfo drops finished or vanished jobs before GetNextTask picks one, so the two
 * belong together in that order. A cancelled job that is still open is requested again while the
 * pool is open.
 */
#include "agents/job_pool.h"

#include <algorithm>

#include "agents/agent.h"
#include "agents/brain.h"

namespace {

class JobTask : public StackTask {
public:
    explicit JobTask(Weak<IJob> job, Weak<ITaskSource> pool) : job(std::move(job)) { SetSource(std::move(pool)); }
    int Priority() const override { return 500; }
    const Weak<IJob> job;

private:
    SequenceSSM::States States() override { return job->StatesFor(Agent()); }
};

}  // namespace

bool JobPool::Offer(IJob& job) {
    return std::ranges::any_of(workers(), [&](const Weak<IAgent>& worker) {
        return worker->Brain()->ReviewTask(Make<JobTask>(job, *this), *this);
    });
}

void JobPool::Request(IJob& job) {
    // Offer is reached only if the pool is open and nothing waits, so a new job does not overtake
    // older ones.
    if (!isOpen || !waiting.empty() || !Offer(job)) waiting.emplace_back(job);
}

void JobPool::Close() {
    isOpen = false;
    waiting.clear();
}

TaskInfo JobPool::NextTaskInfo(IAgent&) {
    std::erase_if(waiting, [](const Weak<IJob>& job) { return !job || !job->IsOpen(); });
    return {isOpen && !waiting.empty() ? 500 : -1};
}

Ref<AgentTask> JobPool::GetNextTask(IAgent& worker, const TaskInfo& info) {
    // A negative priority means the line may be empty, and then there is no element to take.
    if (info.priority < 0) return nullptr;
    auto next = waiting.begin();
    if (nearestFirst)
        next = std::ranges::min_element(waiting, {}, [from = worker.Transform().World().position](const auto& job) {
            return glm::distance(from, job->Place());
        });
    Weak<IJob> job = *next;
    waiting.erase(next);
    return Make<JobTask>(job, *this);
}

void JobPool::OnRemovedFromAgent(IAgent& worker) {
    if (auto task = worker.Brain()->CurrentTask<JobTask>()) task->Cancel();
}

void JobPool::OnTaskCanceled(AgentTask& task) {
    const Weak<IJob>& job = static_cast<JobTask&>(task).job;
    if (isOpen && job && job->IsOpen()) Request(*job);
}
