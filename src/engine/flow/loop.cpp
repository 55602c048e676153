/*
 * Turns measured time into frames: `Run` paces the turns, `Turn` takes out sleep and unseen time,
 * and `Frame` moves the clocks, then publishes the phases, with posted calls and timers in
 * between. The clocks, streams and timers hang on one `State`, which `Start` replaces with a fresh
 * one. Posted calls lie outside it under a mutex, since other threads may add to them; the rest
 * takes no lock and belongs to the loop's thread.
 */
#include "engine/flow/loop.h"

#include <chrono>
#include <ctime>
#include <mutex>
#include <queue>
#include <thread>

#include "engine/base/log.h"
#include "engine/scene/scene_loop.h"

namespace {

// Ending a timer from inside its own call only marks it, because clearing `call` would destroy the
// captures in use. `Fire` ends it again once the call has returned.
struct Timer : Connection {
    void End() override {
        over = true;
        if (!running) call = nullptr;
    }
    std::function<void()> call;
    std::source_location place;
    double due = 0, period = 0;  // seconds or frames; a period of 0 fires once
    int64_t order = 0, madeIn = 0;
    bool running = false;
};

// Turned round, since a `priority_queue` puts the greatest on top: here that is the earliest, and
// of equals the one made first.
struct Later {
    bool operator()(const Ref<Timer>& a, const Ref<Timer>& b) const {
        return a->due != b->due ? a->due > b->due : a->order > b->order;
    }
};
using Timers = std::priority_queue<Ref<Timer>, std::vector<Ref<Timer>>, Later>;

struct State {
    // Sized by `Draw`, which must therefore stay the last phase.
    Subject<float> phases[int(Phase::Draw) + 1];
    Subject<bool> onFocus;
    Subject<> onCloseRequest, onEnd;
    Timers bySeconds, byFrames;
    std::vector<Ref<Timer>> again;  // those due later, while the others are called; its memory stays
    // `unseen` is the part of `realTime` that no frame has accounted for yet; `Turn` takes it off.
    double frameTime = 0, realTime = 0, unseen = 0;
    int64_t frames = 0, timersMade = 0;
    bool focused = true, quitting = false, closing = false;
    bool inFrame = false, stopAfterFrame = false;
};
std::unique_ptr<State> state = std::make_unique<State>();

std::mutex postedMutex;
std::vector<std::function<void()>> posted;

Subscription AddTimer(Timers& timers, double now, double in, double period, std::function<void()> call,
                      std::source_location place) {
    Ref<Timer> timer = Make<Timer>();
    timer->call = std::move(call);
    timer->place = place;
    timer->due = now + std::max(0.0, in);  // in this order, "not a number" is now
    timer->period = period;
    timer->order = ++state->timersMade;
    timer->madeIn = state->frames;
    // While the loop closes the timer is not queued, so its subscription is valid but never fires.
    if (!state->closing) timers.push(timer);
    return Subscription(timer);
}

void Fire(Timers& timers, double now) {
    std::vector<Ref<Timer>> again = std::move(state->again);
    while (!timers.empty() && timers.top()->due <= now) {
        Ref<Timer> timer = timers.top();
        timers.pop();
        if (timer->over) continue;
        // Made in this frame, so it is set aside. Without this, a call that asks for `After(0)`
        // each time would keep the loop going forever.
        if (timer->madeIn == state->frames) {
            again.push_back(timer);
            continue;
        }
        timer->running = true;
        Guard("a timer", timer->place, timer->call);
        timer->running = false;
        if (timer->period > 0 && !timer->over) {
            // Goes to the first tick after `now`, in step with the old ones: due at 1.0 with a
            // period of 0.5 and now at 2.2, it skips 3 periods to 2.5.
            timer->due += timer->period * (std::floor((now - timer->due) / timer->period) + 1);
            again.push_back(timer);
        } else {
            timer->End();
        }
    }
    // Only now, as those set aside may still be due and would be popped again at once.
    for (const Ref<Timer>& timer : again) timers.push(timer);
    again.clear();
    state->again = std::move(again);
}

// The calls run outside the lock, so they may post themselves; what they post waits for the next
// frame.
void RunPosted() {
    std::vector<std::function<void()>> calls;
    {
        std::lock_guard lock(postedMutex);
        calls.swap(posted);
    }
    for (const std::function<void()>& call : calls) Guard("a posted call", std::source_location::current(), call);
}

void Publish(Phase phase, float seconds) { state->phases[int(phase)].Publish(seconds); }

}  // namespace

void Loop::Start() {
    Stop();
    state = std::make_unique<State>();
    SceneLoop::Start();
}

void Loop::Stop() {
    if (state->inFrame) {  // whoever is running now must still find its surroundings
        state->quitting = state->stopAfterFrame = true;
        return;
    }
    // Set before anybody is told, so that timers made by the listeners of `onEnd` are not queued.
    state->closing = true;
    state->onEnd.Publish();
    SceneLoop::Stop();
    for (Timers* timers : {&state->bySeconds, &state->byFrames})
        for (; !timers->empty(); timers->pop()) Ref(timers->top())->End();
    std::vector<std::function<void()>> dropped;  // outside the lock: what a call holds may post when it dies
    // Must be declared after `dropped`: locals die in reverse order, so the lock is released
    // before the calls are destroyed.
    std::lock_guard lock(postedMutex);
    posted.swap(dropped);
}

void Loop::Frame(double seconds) {
    state->inFrame = true;
    // Counted before the phases, because timers compare with it. `AfterFrames(0)` and
    // `AfterFrames(1)` made in frame 5 both fire in frame 6.
    state->frames++;
    state->frameTime += seconds;
    state->realTime += seconds;
    float length = float(seconds);

    Publish(Phase::Input, length);
    SceneLoop::RunStarts();
    RunPosted();
    Publish(Phase::Update, length);
    Fire(state->bySeconds, state->frameTime);
    Fire(state->byFrames, double(state->frames));
    SceneLoop::RunUpdates(length);
    Publish(Phase::Motion, length);
    Publish(Phase::Late, length);
    SceneLoop::RunLateUpdates(length);
    Publish(Phase::End, length);
    Publish(Phase::Layout, length);
    Publish(Phase::Draw, length);
    // Cleared first, or `Stop` would only put itself off again.
    state->inFrame = false;
    if (std::exchange(state->stopAfterFrame, false)) Stop();
}

namespace {
double Seconds(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}
}  // namespace

double Loop::Uptime() { return Seconds(CLOCK_BOOTTIME); }

void Loop::Run() {
    constexpr double shortest = 1.0 / 300;
    // The boot clock runs on while the machine sleeps and the monotonic one does not, so their
    // difference grows by the time slept.
    auto sleepSoFar = [] { return Uptime() - Seconds(CLOCK_MONOTONIC); };
    double last = Uptime(), slept = sleepSoFar();
    while (!state->quitting) {
        // Sleeps for what is left of the shortest frame; if the last turn took longer, the time is
        // negative and this returns at once.
        std::this_thread::sleep_for(std::chrono::duration<double>(last + shortest - Uptime()));
        double now = Uptime(), sleptNow = sleepSoFar();
        Turn(now - std::exchange(last, now), sleptNow - std::exchange(slept, sleptNow));
    }
}

// Real time already passed on must not reach `Frame`, which would add it twice. Of 10 seconds with
// 4 unseen, 6 remain; 5 slept go to `PassRealTime`, and the frame gets 1. Real time has then moved
// by 10, frame time by 1. A sleep of up to a second just counts as frame length.
void Loop::Turn(double seconds, double slept) {
    seconds -= std::exchange(state->unseen, 0);
    slept = std::min(slept, seconds);  // the rest was told by a minimised window
    if (slept > 1) {
        SetFocus(false);
        PassRealTime(slept);
        SetFocus(true);
        seconds -= std::exchange(state->unseen, 0);
    }
    Frame(std::max(seconds, 0.0));
}

void Loop::Quit() { state->quitting = true; }
bool Loop::Quitting() { return state->quitting; }

Observable<float>& Loop::On(Phase phase) { return state->phases[int(phase)]; }
double Loop::FrameTime() { return state->frameTime; }
double Loop::RealTime() { return state->realTime; }
int64_t Loop::FrameCount() { return state->frames; }
Observable<bool>& Loop::OnFocus() { return state->onFocus; }
bool Loop::Focused() { return state->focused; }
Observable<>& Loop::OnCloseRequest() { return state->onCloseRequest; }
Observable<>& Loop::OnEnd() { return state->onEnd; }
bool Loop::Ended() { return state->closing; }

void Loop::PassRealTime(double seconds) {
    state->realTime += seconds;
    state->unseen += seconds;
}

void Loop::SetFocus(bool focused) {
    if (state->focused == focused) return;
    // Changed before publishing, so that listeners who ask `Focused` get the new answer.
    state->focused = focused;
    state->onFocus.Publish(focused);
}

void Loop::RequestClose() { state->onCloseRequest.Publish(); }

double FrameTime() { return Loop::FrameTime(); }

Subscription After(double seconds, std::function<void()> call, std::source_location place) {
    return AddTimer(state->bySeconds, state->frameTime, seconds, 0, std::move(call), place);
}

Subscription AfterFrames(int frames, std::function<void()> call, std::source_location place) {
    return AddTimer(state->byFrames, double(state->frames), frames, 0, std::move(call), place);
}

Subscription Every(double seconds, std::function<void()> call, std::source_location place) {
    // The period is kept above 0, which would mean firing once. `Every(0)` thus ticks once in each
    // later frame.
    return AddTimer(state->bySeconds, state->frameTime, seconds, std::max(1e-6, seconds), std::move(call), place);
}

Subscription EveryFrames(int frames, std::function<void()> call, std::source_location place) {
    frames = std::max(frames, 1);
    return AddTimer(state->byFrames, double(state->frames), frames, frames, std::move(call), place);
}

void Post(std::function<void()> call) {
    std::lock_guard lock(postedMutex);
    posted.push_back(std::move(call));
}
