#pragma once
#include <concepts>
#include <functional>
#include <optional>
#include <source_location>
#include <vector>

#include "core/state_machines/project_error.h"
#include "core/state_machines/stack_state.h"
#include "engine/flow/subscription.h"

class Entity;

// Whose sequence it is, and what to call at its end. Only what captures nothing needs no owner.
struct SequenceCallback {
    SequenceCallback() = default;
    SequenceCallback(const Object* owner, std::function<void(SequenceSSM&)> call = {})
        : owner(owner), isOwned(owner), call(std::move(call)) {}
    template <std::invocable<SequenceSSM&> Call>
    SequenceCallback(Call call) : call(std::move(call)) {
        static_assert(std::is_empty_v<Call>, "Say whose it is: {this, [this](SequenceSSM& sequence) { ... }}");
    }
    bool OwnerIsGone() const { return isOwned && !owner; }

    Weak<const Object> owner;
    bool isOwned = false;
    std::function<void(SequenceSSM&)> call;
};

// Runs steps one after another, then calls back once. Every operation of several steps is one of these.
//
//   SequenceSSM::CreateAndRun({Make<CloseScreens>(), Make<LoadSave>(path)}, {this, [this](SequenceSSM& load) {
//       if (load.IsFailed()) ShowTechnicalMessage(load.Error());
//   }});
//
// - It belongs to the object before the callback, which its steps and the callback may use without a thought: it stays
//   in memory until the sequence is over. A controller that is disabled cancels its sequences; neither it nor an object
//   that was destroyed is called back any more.
// - Started, it lives until it is over: its owner may forget it.
// - What a step throws is logged and fails the sequence.
// - Interrupted, it still runs the steps left: instant ones do their work, those that take time complete or fail at
// once.
class SequenceSSM final : public Object {
public:
    using States = std::vector<Ref<IStackState>>;
    using Callback = SequenceCallback;

    static Ref<SequenceSSM> Create(States states = {}, Callback callback = {}, Ref<::Entity> entity = {},
                                   std::source_location place = std::source_location::current());
    static Ref<SequenceSSM> CreateAndRun(States states, Callback callback = {}, Ref<::Entity> entity = {},
                                         std::source_location place = std::source_location::current());
    void Start();
    void Interrupt(::InterruptionMode mode);
    void Cancel() { Interrupt(InterruptionMode::Cancel); }

    // For the current state. What follows is entered once its own `Enter` has returned. After a later report the
    // machine lets go of it: nothing of the state may be touched any more.
    void StateCompleted(const IStackState& state);
    void StateFailed(const IStackState& state, std::optional<ProjectError> error = {});
    void FailWithException(const IStackState& state);  // in a `catch`: logs what was thrown, and fails with it
    void ReplaceState(Ref<IStackState> by) { ReplaceState(States{std::move(by)}); }
    void ReplaceState(const States& by);
    void PushState(Ref<IStackState> state) { PushStates({std::move(state)}); }
    void PushStates(const States& states);  // the first runs first

    ::Entity& Entity();  // what the steps know in common; a blank one unless the owner gave its own
    ::InterruptionMode InterruptionMode() const { return interruptionMode; }
    Ref<IStackState> CurrentState() const;
    const std::source_location& Place() const { return place; }  // where it was made, for the log
    bool IsStarted() const { return isStarted; }
    bool IsFinished() const { return isFinished; }
    bool IsCompleted() const { return isFinished && completed; }
    bool IsFailed() const { return isFinished && !completed; }
    const std::optional<ProjectError>& Error() const { return error; }  // a failure may have none

private:
    template <class U, class... Args>
    friend Ref<U> Make(Args&&... args);
    SequenceSSM() = default;
    class OwnersEnd;
    void Abandon();  // its owner goes
    void EnterTop();
    bool IsInTurn(const IStackState& state) const;
    void Finish(bool asCompleted, std::optional<ProjectError> why = {});

    States stackStates;  // the last one is the current one
    Callback callback;
    Ref<::Entity> entity;
    std::source_location place;
    std::optional<ProjectError> error;
    ::InterruptionMode interruptionMode{};
    bool isStarted = false, isFinished = false, completed = false;
    bool entering = false;  // a state's `Enter` is running
    bool topIsNew = false;  // the current state waits to be entered
    Ref<SequenceSSM> self;  // while it runs
    Ref<const Object> owner;
    Ref<OwnersEnd> ownersEnd;
    Subscription untilLoopEnds;
};
