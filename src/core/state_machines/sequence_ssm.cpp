/*
 * Runs a stack of steps, the last being current, until none is left or one fails. Start ties the
 * machine to its owner and the loop, then EnterTop enters the current state; its report through
 * StateCompleted pops it and leads back to EnterTop. Every ending goes through Finish, which lets
 * go of steps and owner and calls back at most once.
 */
#include "core/state_machines/sequence_ssm.h"

#include "core/ecs/entity_streams.h"
#include "engine/base/log.h"
#include "engine/flow/loop.h"

// Lies among the subscriptions that end with a controller.
class SequenceSSM::OwnersEnd : public Connection {
public:
    explicit OwnersEnd(SequenceSSM& machine) : machine(machine) {}
    void End() override {
        if (machine && !std::exchange(over, true)) machine->Abandon();
    }

private:
    // Weak, because the machine holds this object by a Ref: a Ref back would close a cycle.
    Weak<SequenceSSM> machine;
};

Ref<SequenceSSM> SequenceSSM::Create(States states, Callback callback, Ref<::Entity> entity,
                                     std::source_location place) {
    auto machine = Make<SequenceSSM>();
    machine->callback = std::move(callback);
    machine->entity = std::move(entity);
    machine->place = place;
    machine->PushStates(states);
    return machine;
}

Ref<SequenceSSM> SequenceSSM::CreateAndRun(States states, Callback callback, Ref<::Entity> entity,
                                           std::source_location place) {
    Ref<SequenceSSM> machine = Create(std::move(states), std::move(callback), std::move(entity), place);
    machine->Start();
    return machine;
}

void SequenceSSM::Start() {
    if (isStarted || isFinished) return;
    Ref<SequenceSSM> alive(this);
    owner = Ref(callback.owner.Get());
    auto* controller = dynamic_cast<const IEntityController*>(owner.Get());
    if (controller && controller->HasEntity()) {
        ownersEnd = Make<OwnersEnd>(*this);
        AddToEntity(Subscription(ownersEnd), controller->Entity());
        // If the subscription was ended at once, Abandon has already finished the machine, and
        // going on would set `self` again with nothing left to clear it.
        if (isFinished) return;
    }
    // Without states this stays false, and EnterTop completes the sequence right away.
    isStarted = !stackStates.empty();
    self = Ref(this);
    untilLoopEnds = Loop::OnEnd().Subscribe([this] {
        callback.call = {};  // nobody is left to be told
        Finish(false);
    });
    EnterTop();
}

void SequenceSSM::Interrupt(::InterruptionMode mode) {
    if (isFinished) return;
    if (!isStarted) return Finish(true);
    interruptionMode = mode;
    Ref<IStackState> current = CurrentState();
    // A state inside its `Enter` that can't be interrupted is left to finish its work. One that
    // has returned from `Enter` and is still current must be an IInterruptibleState, or CastTo
    // throws.
    bool isInstant = entering && !As<IInterruptibleState>(current);
    if (topIsNew || isInstant) return;  // whoever is entered next sees the mode
    CastTo<IInterruptibleState>(current)->Interrupt(*this, mode);
}

void SequenceSSM::Abandon() {
    // Cleared before Cancel, which may run the sequence to its end and would otherwise call the
    // owner that is going.
    callback.call = {};
    bool isCancelled = isStarted && Guard("cancelling a sequence", place, [&] { Cancel(); });
    if (!isCancelled) Finish(false);
}

void SequenceSSM::StateCompleted(const IStackState& state) {
    if (!IsInTurn(state)) return;
    // The stack may hold the last reference to the state, whose own method is usually still
    // running here.
    Ref<const IStackState> alive(state);
    stackStates.pop_back();
    EnterTop();
}

void SequenceSSM::StateFailed(const IStackState& state, std::optional<ProjectError> why) {
    if (IsInTurn(state)) Finish(false, std::move(why));
}

void SequenceSSM::FailWithException(const IStackState& state) {
    ReportException(fmt::format("the step {}", TypeName(typeid(state))), place);
    std::string message;
    try {
        throw;
    } catch (const std::exception& thrown) {
        message = thrown.what();
    } catch (...) {
        message = "Something that is no exception was thrown.";
    }
    Finish(false, ProjectError{ProjectErrors::Unknown, std::move(message), std::current_exception()});
}

void SequenceSSM::ReplaceState(const States& by) {
    if (isFinished) return;
    Ref<IStackState> alive = std::move(stackStates.back());
    stackStates.pop_back();
    PushStates(by);
}

void SequenceSSM::PushStates(const States& states) {
    if (isFinished) return;
    // Reversed, since the back runs first: pushing {A, B} onto [C] gives [C, B, A], so A runs,
    // then B, then C.
    stackStates.insert(stackStates.end(), states.rbegin(), states.rend());
    if (isStarted) EnterTop();
}

// A loop, not a recursion: an agent's steps may complete at once for hours.
void SequenceSSM::EnterTop() {
    if (stackStates.empty()) return Finish(true);
    topIsNew = true;
    if (entering) return;  // the loop below goes on
    Ref<SequenceSSM> alive(this);
    entering = true;
    // A state that reports within its `Enter` sets topIsNew through the nested EnterTop, and
    // another round follows. One that takes time leaves it false, and the loop ends until its
    // report. Finish clears it too, so back() is not reached on the emptied stack.
    while (std::exchange(topIsNew, false)) {
        if (callback.OwnerIsGone()) {
            Finish(false);
            break;
        }
        Ref<IStackState> state = stackStates.back();  // its report takes it off the stack while it runs
        try {
            state->Enter(*this);
        } catch (...) {
            FailWithException(*state);
        }
    }
    entering = false;
}

bool SequenceSSM::IsInTurn(const IStackState& state) const {
    // Null before the start and after the end, so a late or repeated report is logged and changes
    // nothing.
    Ref<IStackState> current = CurrentState();
    if (current.Get() == &state) return true;
    Log::Error("{} Завершился {}, активен {}", ToText(place), TypeName(typeid(state)),
               current ? TypeName(typeid(*current)) : "");
    return false;
}

void SequenceSSM::Finish(bool asCompleted, std::optional<ProjectError> why) {
    if (isFinished) return;
    Ref<SequenceSSM> alive(this);
    self = nullptr;
    untilLoopEnds.End();
    isFinished = true;
    completed = asCompleted;
    error = std::move(why);
    topIsNew = false;
    if (ownersEnd) ownersEnd->over = true;
    // Members are moved to locals before the call, so the callback meets a machine that is already
    // over. Locals die in reverse order: the callback and the steps go before the owner they may
    // point to, and `alive` goes last.
    Ref<const Object> owning = std::exchange(owner, {});  // to the end of the call
    States ending = std::exchange(stackStates, {});
    Callback last = std::exchange(callback, {});
    if (last.call && !last.OwnerIsGone()) last.call(*this);
}

::Entity& SequenceSSM::Entity() {
    if (!entity) entity = Make<::Entity>();
    return *entity;
}

Ref<IStackState> SequenceSSM::CurrentState() const {
    return isStarted && !stackStates.empty() ? stackStates.back() : nullptr;
}
