/*
 * Lets lessons, scene objects and a developer's slider work with the clock of the current center.
 * They all reach it through Clock(), which needs Game::CurrentCenter to be set: the lesson steps
 * rely on that, TimeOfDayHandler waits for it, and TechTimeScaler tests it first.
 */
#include "world/center_time_steps.h"

#include <algorithm>

#include "app/game.h"
#include "app/time/time_system.h"
#include "engine/base/random.h"
#include "engine/canvas/label.h"
#include "engine/controls/slider.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "world/center_controller.h"
#include "world/center_time.h"

namespace {
CenterTimeController& Clock() { return *Game::CurrentCenter->CenterTimeController(); }
}  // namespace

void PauseTimeStep::Enter(SequenceSSM& machine) {
    Game::TimeSystem->PauseTime();
    Clock().PauseTime();
    machine.StateCompleted(*this);
}

void RunTimeStep::Enter(SequenceSSM& machine) {
    Game::TimeSystem->RunTime();
    Clock().RunTime();
    machine.StateCompleted(*this);
}

void SetTimeStep::PerformState() {
    // The clock advances in the Update phase; the jump is made in the Late phase, apart from that.
    work += Loop::On(Phase::Late).Subscribe([this] {
        Clock().SetTime(time.ToTimeSpan());
        Complete();
    });
}

void WaitIntradayTime::PerformState() {
    // At 14:00, a wait for 09:00 is over at once, while one for 18:00 is scheduled.
    if (Clock().CenterTimeOfDay() >= time.ToTimeSpan()) return Complete();
    work += Subscription(Clock().Schedule(time.ToTimeSpan(), false, [this](IntradayTimestamp&) { Complete(); }));
}

void TimeOfDayHandler::OnEnable() { ActivateWithClock().Forget(); }

Task<> TimeOfDayHandler::ActivateWithClock() {
    // OnDisable cancels the old source, so switching on again needs a new one for the wait to
    // work.
    waiting = {};
    co_await When([] { return Game::CurrentCenter && Game::CurrentCenter->CenterTimeController(); }, waiting.Token());
    if (entries.empty()) co_return;
    CenterTimeController& clock = Clock();
    auto isBeforeNow = [now = clock.CenterTimeOfDay()](const TimeOfDayEntry& entry) {
        return entry.timeOfDay.ToTimeSpan() < now;
    };
    // Searches backwards, which relies on the entries being sorted. With entries at 06:00 and
    // 18:00, 20:00 finds 18:00; 03:00 finds none and takes the last, still in force from
    // yesterday. An entry for exactly now is left to the clock, which will call it.
    auto latest = std::find_if(entries.rbegin(), entries.rend(), isBeforeNow);
    Invoke(latest == entries.rend() ? entries.back() : *latest);
    // Calls find their entry by index, so the list must not be shortened or reordered while this
    // is enabled.
    for (size_t i = 0; i < entries.size(); i++)
        untilDisabled += Subscription(clock.Schedule(entries[i].timeOfDay.ToTimeSpan(), true,
                                                     [this, i](IntradayTimestamp&) { Invoke(entries[i]); }));
}

void TimeOfDayHandler::Invoke(const TimeOfDayEntry& entry) const {
    // Drawn anew for each call: 0 always passes, 0.3 lets about seven in ten through.
    if (Chance().Float(0, 1) >= entry.failChance) entry.events();
}

void TechTimeScaler::OnEnable() {
    slider->minimum = float(minScale);
    slider->maximum = float(maxScale);
    untilDisabled += slider->OnChange().Subscribe([](float scale) {
        if (Game::CurrentCenter) Clock().timeScale = ToInt(scale);
    });
}

void TechTimeScaler::OnUpdate(float) {
    if (!Game::CurrentCenter) return;
    // Read back every frame, so the slider also follows changes made elsewhere.
    slider->value = float(Clock().timeScale);
    text->text = fmt::format("Time scale: x{}", Clock().timeScale);
}
