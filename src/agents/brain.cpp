/*
 * Runs one task at a time for an agent. `FindNextTask` picks the best offer, `Begin` replaces the
 * running task and starts the new one, and the task reports its end to `OnTaskOver`, which leads
 * back to `Begin`. `ForbidStartingTasks` stops that circle while a task is being cancelled or the
 * brain is disabled. `beginning` marks a start in progress, so that an end reported meanwhile is
 * left to the loop in `Begin`.
 */
#include "agents/brain.h"

#include "agents/agent.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/main_controller.h"
#include "engine/base/log.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"

namespace {
constexpr int mostTasksAtOnce = 20;  // that end in the moment they begin
constexpr float restSeconds = 0.5f;  // before the next one then
}  // namespace

Task<> BrainController::Initialize() {
    agent = As<IAgent>(ExistingMainController(Entity()));
    untilLoopEnds = Loop::OnEnd().Subscribe([this] {  // a guild holds its workers, and is a source of theirs
        // Letting go of the sources may release the last other reference to this brain, so it
        // holds itself until the end.
        Ref<BrainController> alive(this);
        std::exchange(sources, {}).clear();
        currentTask = nullptr;
    });
    return EntityController::Initialize();
}

void BrainController::Disable() {
    // Set before the cancel below, or the end of that task would make `OnTaskOver` look for
    // another.
    ForbidStartingTasks = true;
    later.End();
    untilLoopEnds.End();
    if (Ref<AgentTask> task = currentTask) task->Cancel();
    sources.clear();  // untold: they may hold this agent
}

void BrainController::StartBrain() {
    if (std::exchange(isStarted, true)) return;
    ForbidStartingTasks = false;
    Begin(FindNextTask());
}

// ---- sources

void BrainController::AddTaskSource(Weak<ITaskSource> source) {
    Ref<ITaskSource> added(source.Get());
    if (!added || std::ranges::find(sources, added) != sources.end()) return;
    sources.push_back(added);
    added->OnAddedToAgent(*agent);
    if (!currentTask && !ForbidStartingTasks && !beginning) Begin(FindNextTask());
}

void BrainController::RemoveTaskSource(Weak<ITaskSource> source) {
    Ref<ITaskSource> removed(source.Get());
    if (std::erase(sources, removed)) removed->OnRemovedFromAgent(*agent);
}

void BrainController::RemoveAllTaskSources() {
    while (!sources.empty()) RemoveTaskSource(sources.back());
}

// An offer must beat the best so far, so the earlier source wins a tie. An idle brain counts as
// -1, so an offer of -1 is never taken here.
BrainController::Choice BrainController::FindNextTask() {
    TaskInfo best;
    Ref<ITaskSource> from;
    // By index and with a reference of its own, because a source may add or remove sources while
    // it is asked.
    for (size_t i = 0; i < sources.size(); i++) {
        Ref<ITaskSource> source = sources[i];
        TaskInfo offer;
        Guard("an offer of work", {}, [&] { offer = source->NextTaskInfo(*agent); });
        if (offer.priority <= best.priority) continue;
        best = offer;
        from = source;
    }
    if (!from || best.priority <= CurrentTaskPriority()) return {};
    Choice next{.source = from};
    Guard("the making of a task", {}, [&] { next.task = from->GetNextTask(*agent, best); });
    if (!next.task) later = After(restSeconds, [this] { Begin(FindNextTask()); });  // or he would stand there for ever
    return next;
}

// ---- tasks

bool BrainController::ReviewTaskSource(ITaskSource& source) {
    if (ForbidStartingTasks) return false;
    TaskInfo offer = source.NextTaskInfo(*agent);
    // Equal is not enough: a running task of 500 is not displaced by an offer of 500.
    if (currentTask && currentTask->Priority() >= offer.priority) return false;
    Ref<AgentTask> task = source.GetNextTask(*agent, offer);
    if (!task) return false;
    SetTask(std::move(task), source);
    return true;
}

bool BrainController::ReviewTask(Ref<AgentTask> task, Weak<ITaskSource> source) {
    if (ForbidStartingTasks || (currentTask && currentTask->Priority() >= task->Priority())) return false;
    SetTask(std::move(task), source);
    return true;
}

void BrainController::SetTask(Ref<AgentTask> task, Weak<ITaskSource> source) {
    Begin({std::move(task), Ref(source.Get())});
}

void BrainController::OnTaskOver(const AgentTask& task, Ref<AgentTask> next) {
    // Only the current task clears the field; one that was already replaced must not wipe out its
    // successor.
    if (currentTask.Get() == &task) currentTask = nullptr;
    if (ForbidStartingTasks) return;
    if (!beginning) return Begin(next ? Choice{std::move(next)} : FindNextTask());
    isOverAtOnce = true;
    followUp = std::move(next);
}

// A loop, not a recursion: one task after the other may end in the moment it begins.
void BrainController::Begin(Choice next) {
    if (!next.task) return;
    bool outermost = !std::exchange(beginning, true);
    later.End();
    for (int count = 0; next.task; count++) {
        // Twenty tasks may start in a row; the next waits half a second, so that tasks ending at
        // once can't block the loop.
        if (count == mostTasksAtOnce) {
            later = After(restSeconds, [this, next] { Begin(next); });
            break;
        }
        for (Ref<AgentTask> old; (old = currentTask) && !old->IsOver();) {  // its end may bring him another one
            ForbidStartingTasks = true;                                     // but no replacement of our choice
            old->Cancel();
        }
        ForbidStartingTasks = false;
        currentTask = next.task;
        // Cleared before each start, so that what an earlier task left behind is not taken for the
        // end of this one.
        isOverAtOnce = false;
        followUp = nullptr;
        if (next.source) Guard("the note of a task", {}, [&] { next.source->OnTaskAssigned(*next.task, *agent); });
        if (!Guard("the start of a task", {}, [&] { next.task->Start(*agent); })) next.task->Cancel();
        // A task set from within another's start is begun here, but the outer call goes on with
        // whatever follows.
        if (!outermost) return;
        next = {};
        if (std::exchange(isOverAtOnce, false)) next = followUp ? Choice{std::exchange(followUp, {})} : FindNextTask();
    }
    beginning = false;
}
