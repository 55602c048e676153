#pragma once
#include <functional>
#include <vector>

#include "core/state_machines/sequence_ssm.h"
#include "engine/flow/cancel.h"
#include "engine/flow/fwd.h"

// The ready-made steps, and the bases of all others.

// Ends its turn inside `Enter`; can't be interrupted.
class InstantState : public IStackState {};

class EmptyState : public InstantState {
public:
    void Enter(SequenceSSM& machine) override { machine.StateCompleted(*this); }
};

class ActionState : public InstantState {
public:
    explicit ActionState(std::function<void()> actions) : actions(std::move(actions)) {}
    void Enter(SequenceSSM& machine) override;

private:
    std::function<void()> actions;
};

// Decides only when it is reached what comes in its place.
class FuncState : public InstantState {
public:
    explicit FuncState(std::function<Ref<IStackState>()> getter) : getter(std::move(getter)) {}
    void Enter(SequenceSSM& machine) override { machine.ReplaceState(getter()); }

private:
    std::function<Ref<IStackState>()> getter;
};

class CompositeState : public InstantState {
public:
    explicit CompositeState(SequenceSSM::States states) : states(std::move(states)) {}
    void Enter(SequenceSSM& machine) override { machine.ReplaceState(states); }

private:
    SequenceSSM::States states;
};

// A step that takes time. `PerformState` starts the work and keeps its subscriptions in `work`; what ends it calls
// `Complete` or `Fail`. Work that is a coroutine goes to `Await`, and its waits get `cancel.Token()`.
// Cut short, the work is dropped; a step with more to tidy up overrides the other three.
class InterruptibleState : public IInterruptibleState {
public:
    void Enter(SequenceSSM& machine) override;
    void Interrupt(SequenceSSM& machine, InterruptionMode mode) override;

protected:
    virtual void PerformState() = 0;
    virtual void InterruptAndComplete() { Complete(); }
    virtual void Cancel() { Fail(); }
    virtual void CompleteOnStart() { Complete(); }  // interrupted before it began

    // The last thing a step does.
    void Complete();
    void Fail(std::optional<ProjectError> error = {});
    void Await(Task<> task);  // completes with it; what it throws fails the sequence

    Weak<SequenceSSM> stateMachine;  // the one that entered it
    Subscriptions work;
    CancelSource cancel;

private:
    Task<> Follow(Task<> task);
    void DropWork();
};

// A step that is one coroutine.
class TaskState : public InterruptibleState {
public:
    explicit TaskState(std::function<Task<>()> start) : start(std::move(start)) {}

private:
    void PerformState() override;
    std::function<Task<>()> start;
};

// Runs all steps side by side, each in a machine of its own, and completes with the last of them. A failed one counts
// as done. Interrupted, whichever way, it cancels them and fails.
class WhenAllState : public InterruptibleState {
public:
    explicit WhenAllState(SequenceSSM::States states) : states(std::move(states)) {}

protected:
    void PerformState() override;
    void InterruptAndComplete() override { Cancel(); }
    void Cancel() override;
    void CompleteOnStart() override;

private:
    void OnFinish();
    SequenceSSM::States states;
    std::vector<Ref<SequenceSSM>> innerMachines;
    size_t innerMachinesCompleted = 0;
    bool interrupted = false;
};
