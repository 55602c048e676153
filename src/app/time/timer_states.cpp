/*
 * Lets a step of a sequence wait on a timer of the game's `TimeSystem`, whose callback completes
 * the step. The connection stored in `work` cancels the timer when it is ended, which also drops
 * the callback that points to the step.
 */
#include "app/time/timer_states.h"

#include "app/game.h"
#include "app/time/time_system.h"

namespace {

// Cancels the timer with the step that waits for it.
class TimerConnection : public Connection {
public:
    explicit TimerConnection(Ref<SimpleTimer> timer) : timer(std::move(timer)) {}
    void End() override {
        over = true;
        timer->Cancel();
    }

private:
    Ref<SimpleTimer> timer;
};

Subscription Until(Ref<SimpleTimer> timer) { return Subscription(Make<TimerConnection>(std::move(timer))); }

}  // namespace

void WaitTimerState::PerformState() {
    work += Until(Game::TimeSystem->AddTimer(double(seconds), [this](ITimer&) { Complete(); }));
}

void WaitDateTimeState::PerformState() {
    // A moment already past completes the step in the next update while time runs, not within this
    // call.
    work += Until(Game::TimeSystem->AddTimer(dateTime, [this](ITimer&) { Complete(); }));
}
