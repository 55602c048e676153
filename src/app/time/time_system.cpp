/*
 * Keeps the game's timers sorted with the latest finish first, and in each frame completes the due
 * ones from the back while time runs. The forms of `AddTimer` all end in the one that makes the
 * timer and inserts it. Insertion and the frame's loop both rely on the order, so a timer whose
 * finish changes has to pass through `UpdateTimer`.
 */
#include "app/time/time_system.h"

#include <algorithm>

#include "app/app.h"
#include "app/time/time_scale.h"
#include "core/ecs/entity_streams.h"
#include "engine/flow/loop.h"

void TimeSystem::PrimeInitialization() {
    everyFrame = Loop::On(Phase::Update).Subscribe([this] { UpdateTimers(); });
}

void TimeSystem::FinishInitialization() { PublishInitialized(*this); }

void TimeSystem::Disable() {
    MainController::Disable();
    everyFrame.End();
    // The list is emptied before the first cancel, so the loop walks over a list of its own that
    // no call into this system can change.
    for (const Ref<ITimer>& timer : std::exchange(timers, {})) timer->Cancel();
}

DateTime TimeSystem::DateTimeNow() const { return App::Time(); }

Ref<SimpleTimer> TimeSystem::AddTimer(TimeSpan delay, ITimer::Callback callback, std::string name) {
    DateTime now = DateTimeNow();
    // At a scale of 4 a delay of 60 seconds finishes 15 seconds from now.
    TimeSpan scaled(int64_t(double(delay.count()) / TimeScale::Scale));
    return AddTimer(now, now + scaled, std::move(callback), std::move(name));
}

Ref<SimpleTimer> TimeSystem::AddTimer(double seconds, ITimer::Callback callback, std::string name) {
    return AddTimer(Seconds(seconds), std::move(callback), std::move(name));
}

Ref<SimpleTimer> TimeSystem::AddTimer(DateTime finish, ITimer::Callback callback) {
    return AddTimer(DateTimeNow(), finish, std::move(callback));
}

Ref<SimpleTimer> TimeSystem::AddTimer(DateTime start, DateTime finish, ITimer::Callback callback, std::string name) {
    auto timer = Make<SimpleTimer>(start, finish, std::move(callback), std::move(name));
    Insert(timer);
    return timer;
}

void TimeSystem::Restart(Ref<ITimer> timer) {
    std::erase(timers, timer);  // a cancelled one may still be there
    if (timer->FinishTime() <= DateTimeNow()) timer->Complete(SimpleTimerState::ExpiredOnRestart);
    else Insert(std::move(timer));
}

void TimeSystem::UpdateTimer(ITimer& timer) {
    // Holds the timer while the list gives up its reference. One that is not in the list is not
    // added.
    Ref<ITimer> moved(timer);
    if (std::erase(timers, moved)) Insert(moved);
}

void TimeSystem::FastForward(ITimer& timer) {
    Ref<ITimer> alive(timer);
    // The timer stays in the list; `UpdateTimers` drops it at its old finish, since it is no
    // longer active.
    if (timer.State() == SimpleTimerState::Active) timer.Complete(SimpleTimerState::Expired);
}

// Of two with the same finish the older one completes first.
void TimeSystem::Insert(Ref<ITimer> timer) {
    // Strictly later, so a new timer lands before its equals and farther from the back: a new 5
    // put into 9, 5, 3 gives 9, new 5, 5, 3.
    auto isLater = [&](const Ref<ITimer>& other) { return other->FinishTime() > timer->FinishTime(); };
    auto at = std::partition_point(timers.begin(), timers.end(), isLater);
    timers.insert(at, std::move(timer));
}

void TimeSystem::UpdateTimers() {
    // Asked anew each time: a callback may add, cancel and move timers, or stop time.
    while (timeIsRunning && !timers.empty() && timers.back()->FinishTime() <= DateTimeNow()) {
        Ref<ITimer> due = std::move(timers.back());
        // Removed before the call, because a callback that adds timers moves the elements of the
        // list.
        timers.pop_back();
        if (due->State() == SimpleTimerState::Active) due->Complete(SimpleTimerState::Expired);
    }
}
