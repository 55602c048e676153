/*
 * Puts coroutines to sleep on the main loop and wakes them. Delay, Frames and When give Suspend a
 * subscription to start; Begin ties it to the token and the loop's end. The first call of Resume
 * decides the outcome, and await_resume throws Cancelled if that was a cancellation.
 */
#include "engine/flow/task.h"

#include "engine/base/log.h"
#include "engine/flow/loop.h"

void detail::PromiseBase::ReportError() noexcept {
    if (!error) return;
    try {
        std::rethrow_exception(std::exchange(error, {}));
    } catch (const Cancelled&) {
    } catch (...) {
        ReportException("a task", place);
    }
}

bool Suspend::await_ready() const { return token.IsCancelled(); }

bool Suspend::Begin(std::coroutine_handle<> who) {
    // A task dropped while it ran gets here at its next wait: returning false leads straight to
    // the throw in await_resume, which unwinds it.
    if (Loop::Ended() || promise->dropped) {
        cancelled = true;
        return false;
    }
    waiting = who;
    links += start([this] { Resume(false); });
    if (over) return false;  // answered before we fell asleep: go on in the same call
    links += token.OnCancel([this] { Resume(true); });
    links += Loop::OnEnd().Subscribe([this] { Resume(true); });
    suspended = true;
    promise->running = false;
    return true;
}

void Suspend::Resume(bool cancel) {
    if (over) return;
    over = true;
    cancelled = cancel;
    // Begin is still on the stack here; it sees `over` and returns false instead of sleeping.
    if (!suspended) return;
    promise->running = true;
    waiting.resume();
}

void Suspend::await_resume() const {
    if (cancelled || token.IsCancelled() || (promise && promise->Orphaned())) throw Cancelled();
}

Task<> Delay(double seconds, CancelToken cancel) {
    if (seconds > 0) co_await Suspend(cancel, [&](auto resume) { return After(seconds, resume); });
}

Task<> Frames(int count, CancelToken cancel) {
    if (count > 0) co_await Suspend(cancel, [&](auto resume) { return AfterFrames(count, resume); });
}

Task<> When(std::function<bool()> condition, CancelToken cancel) {
    if (condition()) co_return;
    std::exception_ptr failure;
    co_await Suspend(cancel, [&](auto resume) {
        return EveryFrames(1, [&, resume] {
            try {
                if (!condition()) return;
            } catch (...) {
                failure = std::current_exception();  // belongs to whoever waits
            }
            resume();
        });
    });
    if (failure) std::rethrow_exception(failure);
}

Task<> All(std::vector<Task<>> tasks) {
    std::exception_ptr failure;
    // The tasks already run, so delays of 1 and 3 seconds take about 3 together. The error kept is
    // the first in list order, not in time.
    for (Task<>& task : tasks) {
        try {
            co_await task;
        } catch (...) {
            if (!failure) failure = std::current_exception();
        }
    }
    if (failure) std::rethrow_exception(failure);
}
