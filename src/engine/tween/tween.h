#pragma once
#include <functional>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/object.h"
#include "engine/tween/ease.h"

class SceneObject;

// Leads a value to its end over time. Made paused; lives while it plays or somebody holds its `Ref`.
//   TweenTo(*group, &CanvasGroup::alpha, 1, 0.25f)->SetEase(Ease::OutCubic)->Play();
//
// The end is fixed when made. The start is read at the first run, after the delay, and kept for all later ones.
// What was started before the frame is drawn shows its first state in that frame. If the target is gone it ends
// without a word. "Kill" is `Pause` and letting go.
class Tween : public Object {
public:
    Ref<Tween> SetEase(Ease ease, float overshoot = 1.70158f);  // a sequence has none of its own
    Ref<Tween> SetDelay(float seconds);                         // counts in every `Restart`
    Ref<Tween> SetLoops(int count, bool backAndForth = false);  // -1: endless
    Ref<Tween> OnComplete(std::function<void()> action);        // runs in the final state: it may restart or drop it
    Ref<Tween> OnRewind(std::function<void()> action);          // answers `Rewind` only

    Ref<Tween> Play();     // from where it stands
    void PlayBackwards();  // from where it stands to its start, without callbacks
    void Pause();
    void Rewind();  // paused at its start
    void Restart();
    void Complete();  // jumps to the end; callbacks not reached are skipped, the completion action runs

    bool IsPlaying() const { return playing; }
    float timeScale = 1;  // when played by itself

protected:
    Tween(Weak<Object> target, double length) : target(std::move(target)), length(length) {}

    virtual void Show(double time) = 0;  // the state after so many seconds, loops included
    virtual void ShowStart() = 0;        // takes back whatever it did
    virtual void ShowEnd() { Show(Total()); }

    double Total() const;  // all loops, no delay
    int64_t PassAt(double time) const;
    double InPass(double time, int64_t pass) const;

    Weak<Object> target;  // a sequence: its owner
    double length;        // of one pass
    Ease ease = Ease::OutQuad;
    float overshoot = 0;
    double time = 0;     // seconds since the end of the delay
    unsigned turns = 0;  // counts what cuts a running step short

private:
    friend class Sequence;
    friend struct TweenPlayer;
    friend void PauseTweensOf(const Object& target);
    void Start(bool back);
    void Stop();
    void PutBack();
    void Advance(double seconds);
    void MoveTo(double to);
    void MoveBackTo(double to);
    void JumpToEnd();
    void End();

    std::function<void()> onComplete, onRewind;
    double delay = 0;
    int loops = 1;
    bool backAndForth = false, playing = false, backwards = false, finished = false;
};

// Tweens, waits and callbacks on one line of time. Ends with its owner, the object its callbacks use.
class Sequence : public Tween {
public:
    explicit Sequence(Object& owner) : Tween(owner, 0) {}
    void Append(Ref<Tween> tween);  // behind all that is there
    void Join(Ref<Tween> tween);    // beside the last appended tween or wait
    void Insert(float at, Ref<Tween> tween);
    void Wait(float seconds);
    void Call(std::function<void()> action);       // behind all that is there; on the way forth only
    void CallFirst(std::function<void()> action);  // before everything

private:
    struct Step {
        double at;
        Ref<Tween> tween;
    };
    void Show(double time) override;
    void ShowStart() override;
    void ShowEnd() override;
    void Add(double at, Ref<Tween> tween, bool first = false);
    void WalkTo(double at);
    void WalkBackTo(double at);
    bool MoveRunning(double at);

    std::vector<Step> steps;  // by time
    size_t begun = 0;         // so many of them
    double walked = 0;        // the moment in the pass that is shown
    int64_t pass = 0;
    double joinAt = 0;
};

// T: float, vec2, vec3, Color, or quat (the shortest way). Turns beyond 360 degrees and punches are tweens of a float.
template <class T>
Ref<Tween> TweenTo(Object& target, std::type_identity_t<std::function<T()>> get,
                   std::type_identity_t<std::function<void(T)>> set, T end, float seconds);

template <class C, class T>
Ref<Tween> TweenTo(std::type_identity_t<C>& target, T C::*field, std::type_identity_t<T> end, float seconds) {
    return TweenTo<T>(
        target, [&target, field] { return target.*field; }, [&target, field](T value) { target.*field = value; }, end,
        seconds);
}
Ref<Tween> TweenScale(SceneObject& target, vec3 end, float seconds);
Ref<Tween> TweenPosition(SceneObject& target, vec3 end, float seconds);  // in its parent

// Pauses what plays by itself on this target, and the sequences it owns.
void PauseTweensOf(const Object& target);

void StartTweens();  // part of the engine's start; before whatever lays out and draws
