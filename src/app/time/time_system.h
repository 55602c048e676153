#pragma once
#include <vector>

#include "app/time/timer.h"
#include "core/ecs/main_controller.h"

// Completes the running game's timers. Each game has its own; it stands still until the center is prepared.
class TimeSystem : public MainController {
public:
    TYPE_ALIAS(TimeSystem);
    DateTime DateTimeNow() const;
    void RunTime() { timeIsRunning = true; }  // what is overdue completes in the next frame, earliest first
    void PauseTime() { timeIsRunning = false; }
    bool TimeIsRunning() const { return timeIsRunning; }

    // A delay passes faster in a faster game.
    Ref<SimpleTimer> AddTimer(TimeSpan delay, ITimer::Callback callback = {}, std::string name = {});
    Ref<SimpleTimer> AddTimer(double seconds, ITimer::Callback callback = {}, std::string name = {});
    Ref<SimpleTimer> AddTimer(DateTime finish, ITimer::Callback callback = {});
    Ref<SimpleTimer> AddTimer(DateTime start, DateTime finish, ITimer::Callback callback = {}, std::string name = {});

    void Restart(Ref<ITimer> timer);  // an overdue one completes at once, also while time stands still
    void UpdateTimer(ITimer& timer);  // its finish has changed
    void FastForward(ITimer& timer);  // completes it now

    void Disable() override;  // calls no timer any more

protected:
    void PrimeInitialization() override;
    void FinishInitialization() override;

private:
    void Insert(Ref<ITimer> timer);
    void UpdateTimers();
    std::vector<Ref<ITimer>> timers;  // the next to complete is the last
    bool timeIsRunning = false;
    Subscription everyFrame;
};
