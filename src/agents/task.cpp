/*
 * Carries a task from start to its single end, finished or cancelled. Its steps run in a state
 * machine whose outcome comes back through a callback, and the brain is told once the task is
 * over. Either ending sets the status first, which turns later calls and callbacks into no-ops.
 */
#include "agents/task.h"

#include "agents/agent.h"
#include "agents/brain.h"
#include "core/state_machines/waiting_states.h"
#include "engine/base/log.h"

::Entity& AgentTask::Entity() {
    // Made on first use, so tasks that never need an entity have none.
    if (!entity) entity = Make<::Entity>();
    return *entity;
}

void AgentTask::Start(IAgent& by) {
    agent = by;
    status = TaskStatus::Performing;
    OnStart();
}

void AgentTask::MarkForCompletion() {
    if (!IsOver()) status = TaskStatus::MarkedForCompletion;
}

void AgentTask::Finish() {
    if (IsOver()) return;
    // Keeps the task alive to the end of this method, even if the brain drops its last reference.
    Ref<AgentTask> alive(this);
    status = TaskStatus::Finished;
    if (running) running->Cancel();
    Ref<AgentTask> next;
    Guard("what follows a task", {}, [&] { next = FollowUp(); });
    // Bookings pass to the next task; clearing the list keeps GiveAllBack from returning them.
    if (next) next->held.insert(next->held.end(), held.begin(), held.end()), held.clear();
    GiveAllBack();
    if (agent && agent->Brain()) agent->Brain()->OnTaskOver(*this, std::move(next));
}

void AgentTask::Cancel() {
    if (IsOver()) return;
    Ref<AgentTask> alive(this);
    status = TaskStatus::Canceled;
    if (running) running->Cancel();
    Guard("the end of a task", {}, [&] { OnCancel(); });
    GiveAllBack();
    if (agent && agent->Brain()) agent->Brain()->OnTaskOver(*this, nullptr);
    // Told last, when the bookings are back and the brain knows.
    if (source) Guard("what a source makes of a cancelled task", {}, [&] { source->OnTaskCanceled(*this); });
}

void AgentTask::GiveAllBack() {
    // The list is emptied before the first booking goes back, so none is returned twice.
    for (const Ref<Booking>& booking : std::exchange(held, {})) booking->GiveBack();
}

void AgentTask::Run(SequenceSSM::States steps, std::function<void()> then) {
    if (IsOver()) return;
    auto whenOver = [this, then = std::move(then)](SequenceSSM& machine) {
        // Ignores a machine that has been replaced, or one that stops because the task ended.
        if (IsOver() || running.Get() != &machine) return;
        if (machine.IsCompleted()) return then();
        Log::Warning("{} gave up: a step failed.", TypeName(typeid(*this)));
        Cancel();
    };
    Ref<SequenceSSM> machine = SequenceSSM::Create(std::move(steps), {this, std::move(whenOver)}, Ref(Entity()));
    // The new machine is stored before the old one is cancelled, so the old callback no longer
    // matches.
    if (Ref<SequenceSSM> before = std::exchange(running, machine)) before->Cancel();
    machine->Start();
}

void CheckCompletionState::Enter(SequenceSSM& machine) {
    // Completes at once when the task is gone, marked or over; a mark takes effect here, between
    // steps.
    if (!task || task->TaskStatus() >= TaskStatus::MarkedForCompletion || AdditionalCompletionConditions())
        return machine.StateCompleted(*this);
    Continue(machine);
}

void WaitForCompletionState::Continue(SequenceSSM& machine) { machine.PushState(Make<WaitState>(period)); }
