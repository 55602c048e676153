/*
 * Brings jobs and workers together from both sides. A new job is offered to the workers; what
 * nobody takes waits until a free worker asks for it or HandOut offers the line again. Cancelled
 * jobs that are still open gather in givenUp and rejoin the line at the next HandOut. Finished or
 * vanished jobs are dropped before a job is chosen, because TakeNext reads each one in the line.
 */
#include "agents/job_dispatcher.h"

#include <algorithm>

#include "agents/agent.h"
#include "agents/brain.h"
#include "engine/flow/loop.h"

Ref<JobTask> IJob::CreateTask() { return Make<JobTask>(*this); }

void JobDispatcher::Request(IJob& job) {
    ForgetWhatIsOver();
    if (isOpen) {
        Weak<IAgent> preferred = job.PreferredWorker();
        if (preferred && preferred->Brain()->ReviewTask(TaskFor(job), *this)) return;
        // Only with an empty line, or a new job would overtake those that wait already.
        if (waiting.empty() && Offer(job)) return;
    }
    waiting.emplace_back(job);
}

Ref<JobTask> JobDispatcher::TaskFor(IJob& job) {
    Ref<JobTask> task = job.CreateTask();
    task->SetSource(*this);
    return task;
}

bool JobDispatcher::Offer(IJob& job) {
    std::vector<std::pair<float, Weak<IAgent>>> asked;
    constexpr float nearby = 150;
    for (const Weak<IAgent>& worker : workers()) {
        float distance = glm::distance(worker->Transform().World().position, job.Place());
        // Unless the job wants the nearest, workers are just near (0) or far (1), and the stable
        // sort keeps their given order within each. At 140, 20 and 200 the first is asked first,
        // though the second is nearer.
        bool isFar = !nearestFirst && distance >= nearby;
        asked.emplace_back(job.WantsNearest() ? distance : float(isFar), worker);
    }
    std::ranges::stable_sort(asked, {}, [](const auto& one) { return one.first; });
    Ref<JobTask> task = TaskFor(job);
    return std::ranges::any_of(asked, [&](const auto& one) { return one.second->Brain()->ReviewTask(task, *this); });
}

void JobDispatcher::Open() {
    isOpen = true;
    OfferAgain();
}

void JobDispatcher::Close() {
    isOpen = false;
    later.End();
}

void JobDispatcher::OfferAgain() {
    if (isOpen) later = AfterFrames(1, [this] { HandOut(); });
}

// ---- the line

void JobDispatcher::ForgetWhatIsOver() {
    std::erase_if(waiting, [](const Weak<IJob>& job) { return !job || !job->IsOpen(); });
}

Weak<IJob> JobDispatcher::TakeNext(std::optional<vec3> from) {
    // Rank decides before distance: rank 0 at 300 goes before rank 1 at 5. Among equals the oldest
    // wins. The line must not be empty.
    auto next = std::ranges::min_element(waiting, {}, [from](const Weak<IJob>& job) {
        return std::pair(job->Rank(), from ? glm::distance(*from, job->Place()) : 0);
    });
    Weak<IJob> job = *next;
    waiting.erase(next);
    return job;
}

void JobDispatcher::HandOut() {
    waiting.insert(waiting.end(), givenUp.begin(), givenUp.end());
    givenUp.clear();
    ForgetWhatIsOver();
    isHandingOut = true;
    while (!waiting.empty()) {
        Weak<IJob> next = TakeNext({});
        if (Offer(*next)) continue;
        // Back to the front, so it still counts as the oldest. Once nobody takes a job, the rest
        // are not tried.
        waiting.insert(waiting.begin(), next);
        break;
    }
    isHandingOut = false;
}

// ---- workers who come free

TaskInfo JobDispatcher::NextTaskInfo(IAgent&) {
    ForgetWhatIsOver();
    return {isOpen && !waiting.empty() ? 500 : -1};
}

Ref<AgentTask> JobDispatcher::GetNextTask(IAgent& worker, const TaskInfo& info) {
    if (info.priority < 0) return nullptr;
    Weak<IJob> next = TakeNext(nearestFirst ? std::optional(worker.Transform().World().position) : std::nullopt);
    return TaskFor(*next);
}

// What he has begun he finishes.
void JobDispatcher::OnRemovedFromAgent(IAgent& worker) {
    auto task = worker.Brain()->CurrentTask<JobTask>();
    if (task && (!task->job || task->job->IsOpen())) task->Cancel();
}

// Not offered at once, or a job that fails as soon as somebody begins it would be offered inside its own failure.
void JobDispatcher::OnTaskCanceled(AgentTask& task) {
    const Weak<IJob>& job = static_cast<JobTask&>(task).job;
    if (!job || !job->IsOpen()) return;
    // Kept out of `waiting`, so that the loop in HandOut does not meet a job again that failed
    // while being handed out.
    givenUp.push_back(job);
    constexpr float rest = 0.5f;  // seconds, for one that has just failed again
    if (isHandingOut) later = After(rest, [this] { HandOut(); });
    else OfferAgain();
}
