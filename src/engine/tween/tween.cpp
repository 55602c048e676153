/*
 * Advances tweens once a frame and lets them write their values. A started tween goes into
 * `fresh`; the Layout phase moves it to `running` and shows its first state, and from then on the
 * Motion phase advances it. `Advance` leads to `MoveTo` or `MoveBackTo`, and these to `Show`,
 * where a `ValueTween` calls its setter and a `Sequence` moves its steps by the same functions.
 * Callbacks may pause or restart what is just running, so the walking code compares `turns` before
 * and after and gives way if it changed.
 */
#include "engine/tween/tween.h"

#include <cmath>
#include <limits>

#include "engine/base/log.h"
#include "engine/flow/loop.h"
#include "engine/scene/scene_object.h"

namespace {
// Moments this close are one, so that sums of frame lengths arrive in time.
constexpr double closeEnough = 1e-6;
bool Due(double at, double now) { return at <= now + closeEnough; }
}  // namespace

// ---- whoever plays

// Tweens in the order of their last start, so that on a shared property the later one wins.
struct TweenPlayer {
    // One start of a tween. Starting, stopping and putting back all raise `turns`, so older
    // entries go stale by themselves and a tween has at most one valid entry.
    struct Entry {
        Ref<Tween> tween;
        unsigned turn;
        bool Valid() const { return tween->playing && tween->turns == turn; }
    };

    static void Step(const Entry& entry, double seconds) {
        if (!entry.Valid()) return;
        Ref<Tween> tween = entry.tween;
        // Paused on failure, or the same step would be tried again in the next frame.
        if (!Guard("a tween", std::source_location::current(), [&] { tween->Advance(seconds); })) tween->Pause();
    }

    void Run(double seconds) {
        for (size_t i = 0; i < running.size(); i++) Step(running[i], seconds);
        std::erase_if(running, [](const Entry& entry) { return !entry.Valid(); });
    }

    // Shows what was started in this frame. What these first steps start waits for the next one.
    void RunFirstSteps() {
        size_t first = running.size();
        running.insert(running.end(), fresh.begin(), fresh.end());
        fresh.clear();
        for (size_t i = first; i < running.size(); i++) Step(running[i], 0);
    }

    std::vector<Entry> running, fresh;
    Subscriptions subscriptions;
};

namespace {
TweenPlayer player;
}

void StartTweens() {
    player.subscriptions.Clear();
    player.running.clear();
    player.fresh.clear();
    player.subscriptions += Loop::On(Phase::Motion).Subscribe([](float seconds) { player.Run(seconds); });
    player.subscriptions += Loop::On(Phase::Layout).Subscribe([] { player.RunFirstSteps(); });
    player.subscriptions += Loop::OnEnd().Subscribe([] {
        player.running.clear();
        player.fresh.clear();
    });
}

void PauseTweensOf(const Object& target) {
    auto pause = [&](std::vector<TweenPlayer::Entry>& entries) {
        for (size_t i = 0; i < entries.size(); i++)
            if (entries[i].Valid() && entries[i].tween->target.Get() == &target) entries[i].tween->Pause();
    };
    pause(player.running);
    pause(player.fresh);
}

// ---- Tween

Ref<Tween> Tween::SetEase(Ease to, float reach) {
    ease = to;
    overshoot = reach;
    return Ref(this);
}

Ref<Tween> Tween::SetDelay(float seconds) {
    delay = std::max(seconds, 0.f);
    // A time below 0 is what remains of the delay; nothing is shown until it reaches 0.
    time = -delay;
    return Ref(this);
}

Ref<Tween> Tween::SetLoops(int count, bool returning) {
    loops = count;
    backAndForth = returning;
    return Ref(this);
}

Ref<Tween> Tween::OnComplete(std::function<void()> action) {
    onComplete = std::move(action);
    return Ref(this);
}

Ref<Tween> Tween::OnRewind(std::function<void()> action) {
    onRewind = std::move(action);
    return Ref(this);
}

double Tween::Total() const { return loops < 0 ? std::numeric_limits<double>::infinity() : length * loops; }

// The last pass keeps its very end: with length .5 and 2 loops, time 1 gives 2, cut to 1, and
// `InPass` then yields .5 instead of the start of a third pass.
int64_t Tween::PassAt(double at) const {
    if (loops == 1 || length <= 0 || !std::isfinite(length)) return 0;
    int64_t pass = ToInt64(std::floor((at + closeEnough) / length));
    return loops < 0 ? pass : std::min<int64_t>(pass, loops - 1);
}

double Tween::InPass(double at, int64_t pass) const {
    // Pass 0 is not multiplied, as 0 times an infinite length would be NaN.
    double in = std::clamp(pass ? at - double(pass) * length : at, 0.0, length);
    return backAndForth && pass % 2 ? length - in : in;
}

void Tween::Start(bool back) {
    backwards = back;
    playing = true;
    player.fresh.push_back({Ref(this), ++turns});
}

void Tween::Stop() {
    playing = false;
    turns++;
}

// Leaves `playing` to the callers: `Rewind` and `Advance` stop the tween, `Restart` starts it
// anew.
void Tween::PutBack() {
    turns++;
    finished = false;
    ShowStart();
    time = -delay;
}

Ref<Tween> Tween::Play() {
    if (!finished && (!playing || backwards)) Start(false);
    return Ref(this);
}

void Tween::PlayBackwards() {
    if (playing && backwards) return;
    // Passes already done are not run back: with length 2, time 5 becomes 1.
    time = InPass(time, PassAt(time));
    finished = false;
    Start(true);
}

void Tween::Pause() { Stop(); }

void Tween::Rewind() {
    Stop();
    PutBack();
    if (std::function<void()> action = onRewind) action();
}

void Tween::Restart() {
    PutBack();
    Start(false);
}

void Tween::Complete() {
    if (finished || !target || !std::isfinite(Total())) return;
    JumpToEnd();
    End();
}

void Tween::JumpToEnd() {
    ShowEnd();
    time = Total();
    finished = true;
}

// All is settled before the action runs, so that a `Restart` in it stays in force.
void Tween::End() {
    Stop();
    finished = true;
    if (std::function<void()> action = onComplete) action();  // a copy: the action may drop this
}

void Tween::Advance(double seconds) {
    if (!target) return Stop();
    // A sequence moves its steps without coming through here, so their own `timeScale` has no
    // effect.
    seconds *= timeScale;
    if (!backwards) return MoveTo(time + seconds);
    MoveBackTo(time - seconds);
    if (Due(time, 0)) Stop();
}

void Tween::MoveTo(double to) {
    unsigned turn = turns;
    bool arrives = Due(Total(), to);
    if (!Due(0, to)) {  // still waiting
        time = to;
        return;
    }
    // Arriving lands on the exact total: .2499999 of .25 counts as the end, and what a long frame
    // has left over is dropped.
    to = arrives ? Total() : std::max(to, 0.0);
    Show(to);
    if (turns != turn) return;  // a callback took over
    time = to;
    if (arrives && target) End();
}

void Tween::MoveBackTo(double to) {
    finished = false;
    if (Due(to, 0)) return PutBack();
    Show(to);
    time = to;
}

// ---- Sequence

namespace {
// A callback as a step of a sequence.
class CallTween : public Tween {
public:
    CallTween(Weak<Object> owner, std::function<void()> action)
        : Tween(std::move(owner), 0), action(std::move(action)) {}

private:
    // With length 0 it arrives on its first move and is finished, so it does not run again until
    // `PutBack`. The owner is held while the action runs.
    void Show(double) override {
        Ref<Object> owner(target.Get());
        if (owner && action) Guard("a callback of a sequence", std::source_location::current(), action);
    }
    void ShowStart() override {}
    void ShowEnd() override {}
    std::function<void()> action;
};
}  // namespace

// Delay, loops and length of the tween are read here once, so they must be set before. Unless
// `first` is set, a step goes behind those of the same moment.
void Sequence::Add(double at, Ref<Tween> tween, bool first) {
    length = std::max(length, at + tween->delay + tween->Total());
    auto later = [](double at, const Step& step) { return at < step.at; };
    auto place = first ? steps.begin() : std::upper_bound(steps.begin(), steps.end(), at, later);
    // `begun` splits the list: with steps at 0, 1 and 2 and two of them begun, one inserted at .5
    // counts as begun too and catches up on the next move.
    if (size_t(place - steps.begin()) < begun) begun++;
    steps.insert(place, {at, std::move(tween)});
}

void Sequence::Append(Ref<Tween> tween) {
    // Taken before `Add` lengthens the line, so that a `Join` starts where this tween starts.
    joinAt = length;
    Add(length, std::move(tween));
}

void Sequence::Join(Ref<Tween> tween) { Add(joinAt, std::move(tween)); }
void Sequence::Insert(float at, Ref<Tween> tween) { Add(at, std::move(tween)); }

void Sequence::Wait(float seconds) {
    joinAt = length;
    length += std::max(seconds, 0.f);
}

void Sequence::Call(std::function<void()> action) { Add(length, Make<CallTween>(target, std::move(action))); }
void Sequence::CallFirst(std::function<void()> action) { Add(0, Make<CallTween>(target, std::move(action)), true); }

void Sequence::Show(double to) {
    unsigned turn = turns;
    // Each pass is walked to its end, so that a long frame skips no callback: looping with length
    // 1, the way from .9 to 2.1 goes to 1, resets, goes to 1, resets and goes to .1.
    for (int64_t last = PassAt(to); pass < last;) {
        WalkTo(InPass(double(pass + 1) * length, pass));
        if (turns != turn) return;
        int64_t next = pass + 1;
        // After a way back the steps at 0 are still begun, so they are put back too. `ShowStart`
        // clears `pass`, hence the assignment after it.
        if (!backAndForth || next % 2 == 0) ShowStart();
        pass = next;
    }
    pass = PassAt(to);
    WalkTo(InPass(to, pass));
}

// Goes from the last step to the first, so that on a shared property the start value of the
// earliest remains.
void Sequence::ShowStart() {
    while (begun > 0) steps[--begun].tween->PutBack();
    walked = 0;
    pass = 0;
}

void Sequence::ShowEnd() {
    if (backAndForth && loops % 2 == 0) return ShowStart();
    for (const Step& step : steps)
        if (!step.tween->finished) step.tween->JumpToEnd();
    begun = steps.size();
    walked = length;
    pass = loops - 1;
}

// Running steps are first brought to the moment where the next one begins, so that it reads the
// right start value. From .9 to 1.1, a step ending at 1 arrives, then one at 1 begins and moves on
// to .1.
void Sequence::WalkTo(double at) {
    if (at < walked) return WalkBackTo(at);
    unsigned turn = turns;
    while (begun < steps.size() && Due(steps[begun].at, at)) {
        Step step = steps[begun];  // a copy: a callback may add steps
        if (!MoveRunning(std::max(step.at, walked))) return;
        begun++;
        step.tween->MoveTo(-step.tween->delay);
        if (turns != turn || !target) return;
    }
    MoveRunning(at);
}

// False when a callback took over. The time is set first, so that a paused sequence goes on from here.
bool Sequence::MoveRunning(double at) {
    time = double(pass) * (pass ? length : 0) + at;
    if (at <= walked) return true;
    walked = at;
    unsigned turn = turns;
    for (size_t i = 0; i < begun; i++) {
        if (steps[i].tween->finished) continue;
        Ref<Tween> tween = steps[i].tween;
        // In the step's own time: at 2, a step at 1 with a delay of .25 moves to .75.
        tween->MoveTo(at - steps[i].at - tween->delay);
        if (turns != turn || !target) return false;
    }
    return true;
}

// Steps that begin later are put back; those that were over before `at` stay as they are. A
// `CallTween` has no length, so its action does not run on the way back.
void Sequence::WalkBackTo(double at) {
    while (begun > 0 && !Due(steps[begun - 1].at, at)) steps[--begun].tween->PutBack();
    for (size_t i = begun; i-- > 0;) {
        Tween& tween = *steps[i].tween;
        double in = at - steps[i].at - tween.delay;
        if (in < tween.Total()) tween.MoveBackTo(in);
    }
    walked = at;
}

// ---- tweens of a value

namespace {
template <class T>
T Mix(T from, T to, float part) {
    // Both ends return the very value, free of rounding; `Eased` gives exactly 0 and 1 there.
    if (part == 0) return from;
    if (part == 1) return to;
    if constexpr (std::is_same_v<T, quat>) return glm::slerp(from, to, part);
    else return from + (to - from) * part;
}

template <class T>
class ValueTween : public Tween {
public:
    ValueTween(Object& target, std::function<T()> get, std::function<void(T)> set, T end, double seconds)
        : Tween(target, seconds), get(std::move(get)), set(std::move(set)), end(end) {}

private:
    void Show(double time) override {
        Ref<Object> alive(target.Get());
        if (!alive) return;
        if (!start) start = get();
        int64_t pass = PassAt(time);
        // Without length it goes straight to the end. With length 2, back and forth, time 3 is 1
        // second into pass 1: part .5, which `OutQuad` makes .75 of the way.
        float part = length > 0 ? float(InPass(time, pass) / length) : 1;
        set(Mix(*start, end, Eased(ease, part, overshoot)));
    }
    void ShowStart() override {
        Ref<Object> alive(target.Get());
        if (alive && start) set(*start);
    }

    std::function<T()> get;
    std::function<void(T)> set;
    std::optional<T> start;
    T end;
};
}  // namespace

template <class T>
Ref<Tween> TweenTo(Object& target, std::type_identity_t<std::function<T()>> get,
                   std::type_identity_t<std::function<void(T)>> set, T end, float seconds) {
    return Make<ValueTween<T>>(target, std::move(get), std::move(set), end, std::max(seconds, 0.f));
}
// `TweenTo` is defined here and not in the header, so a type without a line below does not link.
#define TWEEN_OF(T)                                                                   \
    template Ref<Tween> TweenTo<T>(Object&, std::type_identity_t<std::function<T()>>, \
                                   std::type_identity_t<std::function<void(T)>>, T, float);
TWEEN_OF(float)
TWEEN_OF(vec2)
TWEEN_OF(vec3)
TWEEN_OF(vec4)
TWEEN_OF(quat)

Ref<Tween> TweenScale(SceneObject& target, vec3 end, float seconds) {
    // The lambdas hold a bare reference; `ValueTween` calls them only while its weak target lives.
    return TweenTo<vec3>(
        target, [&target] { return target.Scale(); }, [&target](vec3 scale) { target.SetScale(scale); }, end, seconds);
}

Ref<Tween> TweenPosition(SceneObject& target, vec3 end, float seconds) {
    return TweenTo<vec3>(
        target, [&target] { return target.Local().position; }, [&target](vec3 to) { target.SetPosition(to); }, end,
        seconds);
}
