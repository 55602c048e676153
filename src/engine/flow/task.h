#pragma once
#include <coroutine>
#include <exception>
#include <functional>
#include <optional>
#include <source_location>
#include <vector>

#include "engine/flow/cancel.h"

// A coroutine on the main loop: it runs at once up to its first real wait, and awaiting finished work goes on in
// the same call.
//   Task<> Door::OpenWhenBuilt() { co_await Until(openAt); Open(); }      OpenWhenBuilt().Forget();
//
// - A member coroutine keeps its object in memory. If that object was destroyed meanwhile, the task ends as if
//   cancelled. Lambdas with captures and reference parameters die before the first wait is over: avoid both.
// - A task that is dropped without `Forget` ends where it stands; one that is running, at its next wait.
template <class T>
class Task;

namespace detail {

class PromiseBase {
public:
    PromiseBase() = default;
    // Gets `*this` of a member coroutine.
    template <class Self, class... Args>
    explicit PromiseBase(Self& self, Args&...) {
        BelongTo(&self);
    }

    std::suspend_never initial_suspend() noexcept { return {}; }
    void unhandled_exception() noexcept { error = std::current_exception(); }

    struct FinalAwaiter {
        bool await_ready() noexcept { return false; }
        template <class P>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<P> self) noexcept {
            PromiseBase& promise = self.promise();
            promise.running = false;
            if (promise.waiting) {
                promise.waiting->running = true;
                return promise.continuation;
            }
            if (promise.forgotten) {
                promise.ReportError();
                self.destroy();
            }
            return std::noop_coroutine();
        }
        void await_resume() noexcept {}
    };
    FinalAwaiter final_suspend() noexcept { return {}; }

    // Nobody wants the rest: the object this task belongs to was destroyed, or the task dropped while it ran.
    bool Orphaned() const { return dropped || (owner && !watch); }
    void DropRunning() {
        dropped = forgotten = true;
        waiting = nullptr;
    }
    void ReportError() noexcept;

    std::coroutine_handle<> continuation;
    PromiseBase* waiting = nullptr;  // that of the continuation
    std::exception_ptr error;
    std::source_location place;
    bool forgotten = false, dropped = false;
    bool running = true;  // not waiting, not done: can't be taken down

private:
    void BelongTo(const Object* object) {
        owner = Ref(object);
        watch = object;
    }
    void BelongTo(const volatile void*) {}
    Ref<const Object> owner;
    Weak<const Object> watch;
};

template <class T>
struct Promise : PromiseBase {
    using PromiseBase::PromiseBase;
    Task<T> get_return_object();
    void return_value(T result) { value = std::move(result); }
    T Take() {
        if (error) std::rethrow_exception(error);
        return std::move(*value);
    }
    std::optional<T> value;
};

template <>
struct Promise<void> : PromiseBase {
    using PromiseBase::PromiseBase;
    Task<void> get_return_object();
    void return_void() {}
    void Take() {
        if (error) std::rethrow_exception(error);
    }
};

}  // namespace detail

template <class T>
class [[nodiscard]] Task {
public:
    using promise_type = detail::Promise<T>;
    Task(Task&& other) noexcept : coroutine(std::exchange(other.coroutine, {})) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(coroutine, other.coroutine);
        return *this;
    }
    ~Task() {
        if (!coroutine) return;
        if (coroutine.promise().running) coroutine.promise().DropRunning();
        else coroutine.destroy();
    }

    bool Done() const { return !coroutine || coroutine.done(); }
    // Lets it run on by itself; its error is reported instead of lost.
    void Forget(std::source_location place = std::source_location::current()) {
        auto mine = std::exchange(coroutine, {});
        if (!mine) return;
        mine.promise().place = place;
        mine.promise().forgotten = true;
        if (!mine.done()) return;
        mine.promise().ReportError();
        mine.destroy();
    }

    auto operator co_await() && noexcept { return Awaiter{coroutine}; }
    auto operator co_await() & noexcept { return Awaiter{coroutine}; }

private:
    friend promise_type;
    explicit Task(std::coroutine_handle<promise_type> coroutine) : coroutine(coroutine) {}

    struct Awaiter {
        std::coroutine_handle<promise_type> awaited;
        detail::PromiseBase* waiting = nullptr;
        bool await_ready() const noexcept { return awaited.done(); }
        template <class P>
        bool await_suspend(std::coroutine_handle<P> who) noexcept {
            waiting = &who.promise();
            if (waiting->dropped) return false;
            waiting->running = false;
            awaited.promise().waiting = waiting;
            awaited.promise().continuation = who;
            return true;
        }
        T await_resume() {
            if (waiting && waiting->Orphaned()) throw Cancelled();
            return awaited.promise().Take();
        }
    };
    std::coroutine_handle<promise_type> coroutine;
};

template <class T>
Task<T> detail::Promise<T>::get_return_object() {
    return Task<T>(std::coroutine_handle<Promise>::from_promise(*this));
}
inline Task<void> detail::Promise<void>::get_return_object() {
    return Task<void>(std::coroutine_handle<Promise>::from_promise(*this));
}

// The one wait below all others: `co_await Suspend(token, start)`. `start` gets the call that ends the wait and
// returns the subscription behind it. Cancelled by the token, and all of them when the loop ends.
class [[nodiscard]] Suspend {
public:
    using Start = std::function<Subscription(std::function<void()> resume)>;
    Suspend(CancelToken token, Start start) : token(std::move(token)), start(std::move(start)) {}
    Suspend(const Suspend&) = delete;

    bool await_ready() const;
    template <class P>
    bool await_suspend(std::coroutine_handle<P> who) {
        promise = &who.promise();
        return Begin(who);
    }
    void await_resume() const;

private:
    bool Begin(std::coroutine_handle<> who);
    void Resume(bool cancel);
    CancelToken token;
    Start start;
    std::coroutine_handle<> waiting;
    detail::PromiseBase* promise = nullptr;
    bool cancelled = false, suspended = false, over = false;
    Subscriptions links;
};

// For an answer that comes from a callback. One answer; asking for it later gives the same.
template <class T = Unit>
class Promise {
public:
    void Set(T value = {}) {
        Ref<State> mine = state;
        if (!mine->value) {
            mine->value = std::move(value);
            mine->onSet.Publish();
        }
    }
    Task<T> Wait(CancelToken cancel = {}) const { return WaitFor(state, std::move(cancel)); }

private:
    struct State : Object {
        std::optional<T> value;
        Subject<> onSet;
    };
    static Task<T> WaitFor(Ref<State> state, CancelToken cancel) {
        if (!state->value) co_await Suspend(cancel, [&](auto resume) { return state->onSet.Subscribe(resume); });
        co_return *state->value;
    }
    Ref<State> state = Make<State>();
};

Task<> Delay(double seconds, CancelToken cancel = {});
Task<> Frames(int count, CancelToken cancel = {});
Task<> When(std::function<bool()> condition, CancelToken cancel = {});  // asked at once, then each frame

template <class T>
Task<std::vector<T>> All(std::vector<Task<T>> tasks) {
    std::vector<T> results;
    std::exception_ptr failure;
    for (Task<T>& task : tasks) {
        try {
            results.push_back(co_await task);
        } catch (...) {
            if (!failure) failure = std::current_exception();
        }
    }
    if (failure) std::rethrow_exception(failure);
    co_return results;
}
Task<> All(std::vector<Task<>> tasks);

namespace detail {
template <class T>
Task<T> NextOf(Observable<T> stream, CancelToken cancel) {
    std::optional<T> value;
    co_await Suspend(cancel, [&](auto resume) {
        return stream.Subscribe([&value, resume](const T& next) {
            if (value) return;
            value = next;
            resume();
        });
    });
    co_return std::move(*value);
}
}  // namespace detail

template <class T>
Task<T> Observable<T>::Next(CancelToken cancel) const {
    return detail::NextOf(*this, std::move(cancel));
}
template <class T>
Task<T> Observable<T>::Next() const {
    return Next(CancelToken());
}
