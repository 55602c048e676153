/*
 * Lets steps begin, end and be cut short in one way. `Enter` remembers the machine and goes by its
 * interruption mode; `Complete` and `Fail` drop the work before they report back. `Follow` ties a
 * coroutine to these two ends, and `WhenAllState` uses them for a group of inner machines.
 */
#include "core/state_machines/states.h"

#include "engine/base/error.h"
#include "engine/flow/task.h"

void ActionState::Enter(SequenceSSM& machine) {
    actions();
    machine.StateCompleted(*this);
}

void InterruptibleState::Enter(SequenceSSM& machine) {
    stateMachine = machine;
    switch (machine.InterruptionMode()) {
        case InterruptionMode::NotInterrupted: return PerformState();
        case InterruptionMode::Cancel: return Cancel();
        case InterruptionMode::Complete: return CompleteOnStart();
    }
}

void InterruptibleState::Interrupt(SequenceSSM&, InterruptionMode mode) {
    switch (mode) {
        case InterruptionMode::Cancel: return Cancel();
        case InterruptionMode::Complete: return InterruptAndComplete();
        case InterruptionMode::NotInterrupted: throw Error("A step can be cancelled or completed, not '{}'.", mode);
    }
}

void InterruptibleState::Complete() {
    DropWork();
    stateMachine->StateCompleted(*this);
}

void InterruptibleState::Fail(std::optional<ProjectError> error) {
    DropWork();
    stateMachine->StateFailed(*this, std::move(error));
}

void InterruptibleState::DropWork() {
    work.Clear();
    cancel.Cancel();
}

void InterruptibleState::Await(Task<> task) { Follow(std::move(task)).Forget(); }

Task<> InterruptibleState::Follow(Task<> task) {
    // The token is copied and asked first, so the fields of a dropped step are no longer read.
    auto isOver = [this, dropped = cancel.Token()] {
        return dropped.IsCancelled() || !stateMachine || stateMachine->IsFinished();
    };
    try {
        co_await task;
        if (!isOver()) Complete();
    } catch (const Cancelled&) {
        if (!isOver()) Fail();
    } catch (...) {
        // Also reached when `Complete` itself throws: its `DropWork` has cancelled the token by
        // then, so the error is passed on and not charged to this step.
        if (isOver()) throw;
        DropWork();
        stateMachine->FailWithException(*this);
    }
}

void TaskState::PerformState() { Await(start()); }

void WhenAllState::PerformState() {
    if (states.empty()) return Complete();
    // All are made before one is started: its first step may interrupt us.
    for (const Ref<IStackState>& state : states)
        innerMachines.push_back(
            SequenceSSM::Create({state}, {this, [this](SequenceSSM&) { OnFinish(); }}, nullptr, stateMachine->Place()));
    for (const Ref<SequenceSSM>& machine : innerMachines) machine->Start();
}

void WhenAllState::OnFinish() {
    // With three steps the third call completes. After an interruption none counts, or the last
    // machine to be cancelled could complete a step that is about to fail.
    if (!interrupted && ++innerMachinesCompleted == innerMachines.size()) Complete();
}

void WhenAllState::Cancel() {
    // Set before the machines are cancelled, as `OnFinish` reads it; a second call does nothing.
    if (std::exchange(interrupted, true)) return;
    for (const Ref<SequenceSSM>& machine : innerMachines) machine->Cancel();
    Fail();
}

void WhenAllState::CompleteOnStart() {
    PerformState();
    for (const Ref<SequenceSSM>& machine : innerMachines) machine->Interrupt(InterruptionMode::Complete);
}
