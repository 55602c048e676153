/*
 * Waits for a date by asking the clock repeatedly, and drops its callback before calling it, so
 * that one start calls back at most once.
 */
#include "core/library/date_timer.h"

#include "core/library/services_registry.h"
#include "engine/flow/loop.h"

namespace Utilities {

TimeSpan DateTimer::TimeLeft() const { return finishTime - ServicesRegistry::Get<ITimeService>()->Now(); }

void DateTimer::Start(std::function<void()> call) {
    TimeSpan left = TimeLeft();
    if (left <= TimeSpan(0)) return call();
    callback = std::move(call);
    // Asked again and again: the clock leaps when the machine sleeps.
    sub = Every(std::min(TotalSeconds(left), 1.0), [this] {
        // With 2.5 seconds left it looks once a second and calls back at about 3.
        if (TimeLeft() <= TimeSpan(0)) Complete();
    });
}

void DateTimer::Cancel() {
    sub.End();
    callback = {};
}

void DateTimer::Complete() {
    // Taken out before Cancel clears it; the call may then start this timer again.
    std::function<void()> call = std::exchange(callback, {});
    Cancel();
    if (call) call();
}

}  // namespace Utilities
