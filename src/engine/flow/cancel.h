#pragma once
#include "engine/base/object.h"
#include "engine/flow/observable.h"

// Thrown by a wait that was cancelled. No error: `Forget` swallows it; catch it only to tidy up.
struct Cancelled {};

namespace detail {
struct CancelState : Object {
    bool cancelled = false;
    Subject<> onCancel;
};
}  // namespace detail

// Tells a wait that nobody needs its end any more. An empty token never does.
class CancelToken {
public:
    bool IsCancelled() const { return state && state->cancelled; }
    Subscription OnCancel(std::function<void()> call) const {
        return state ? state->onCancel.Subscribe(std::move(call)) : Subscription();
    }

private:
    friend class CancelSource;
    Ref<detail::CancelState> state;
};

// Cancels the waits that hold its token: when told, when it dies, when it is replaced by a new one.
// A task that waits keeps its own object alive: there cancel in `OnDisable`, not by the member's death.
class CancelSource {
public:
    CancelSource() = default;
    CancelSource(CancelSource&& other) noexcept = default;
    CancelSource& operator=(CancelSource&& other) noexcept {
        Cancel();
        state = std::move(other.state);
        return *this;
    }
    ~CancelSource() { Cancel(); }

    CancelToken Token() {
        if (!state) state = Make<detail::CancelState>();
        CancelToken token;
        token.state = state;
        return token;
    }
    // Ends the waits inside this call, clean-up included. Tokens asked for later are new ones.
    void Cancel() {
        Ref<detail::CancelState> ending = std::exchange(state, {});
        if (!ending) return;
        ending->cancelled = true;
        ending->onCancel.Publish();
    }

private:
    Ref<detail::CancelState> state;
};
