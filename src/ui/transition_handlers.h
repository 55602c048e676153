/*
 * Lets an element be shown and hidden with transitions that are chosen by mode. A handler first
 * tells through CanHandleShow or CanHandleHide whether it has something for a mode; OnShow or
 * OnHide then plays it. The template handler keeps two lists of small transition structs, stops
 * those of the other direction and plays one of its own. The two handlers at the end have just one
 * transition each way and share a single tween between them. Each transition keeps its running
 * tween or waiting call, so that it can be interrupted later.
 */
#pragma once
#include <vector>

#include "engine/tween/tween.h"
#include "ui/tween_constructor.h"
#include "ui/ui_element.h"

// Transitions of an element: lists of looks to come and to go in, of which the last that fits the mode is played.

class CanvasGroup;
class Image;
class Rect;

// When and how a transition plays. `TransitionInfo` is always there; a `Transition` has a switch.
struct TransitionInfo {
    Ease ease = Ease::OutQuad;
    float duration = 0.2f, delay = 0;
    TransitionMode mode = TransitionMode::Any;
    FIELDS(ease, duration, delay, mode);
    bool CanHandle(TransitionMode played) const { return Any(mode & played); }
    // Both must be zero or less. A duration of 0 with a delay of 0.5 is not instant: it still
    // takes a tween, which waits half a second.
    bool IsInstant() const { return duration <= 0 && delay <= 0; }
    Ref<Tween> Apply(Ref<Tween> tween) const { return tween->SetEase(ease)->SetDelay(delay); }
};
struct Transition : TransitionInfo {
    bool enable = false;
    MORE_FIELDS(TransitionInfo, enable);
    // Hides the base method and doesn't override it, so a call through a `TransitionInfo`
    // reference would ignore the switch. As `enable` starts out false, a transition nobody has set
    // up fits no mode.
    bool CanHandle(TransitionMode played) const { return enable && TransitionInfo::CanHandle(played); }
};

// `Show` and `Hide` need no common base: it is enough that they have CanHandle(mode),
// Play(Behaviour&) and Interrupt().
template <class Show, class Hide = Show>
class TransitionsShowHideHandler : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    std::vector<Show> showTransitions;
    std::vector<Hide> hideTransitions;
    FIELDS(showTransitions, hideTransitions);

    bool CanHandleShow(TransitionMode mode) const override { return AnyHandles(showTransitions, mode); }
    bool CanHandleHide(TransitionMode mode) const override { return AnyHandles(hideTransitions, mode); }
    void OnShow(UIElement&, TransitionMode mode) override { PlayLast(*this, showTransitions, hideTransitions, mode); }
    void OnHide(UIElement&, TransitionMode mode) override { PlayLast(*this, hideTransitions, showTransitions, mode); }

private:
    static bool AnyHandles(const auto& transitions, TransitionMode mode) {
        for (const auto& transition : transitions)
            if (transition.CanHandle(mode)) return true;
        return false;
    }
    // The opposite list is stopped first, so that a hide doesn't work against a show that is still
    // running. Of a list where the first and third fit, `last` moves from the first to the third,
    // and the second is interrupted. If none fits, the first is played. The list must not be
    // empty, as front() needs an element; the CanHandle methods answer false for an empty one.
    static void PlayLast(Behaviour& by, auto& transitions, auto& opposite, TransitionMode mode) {
        for (auto& transition : opposite) transition.Interrupt();
        auto* last = &transitions.front();
        for (auto& transition : transitions) {
            if (transition.CanHandle(mode)) last = &transition;
            else transition.Interrupt();
        }
        last->Play(by);
    }
};

// A transition that is one tween, made once.
struct TweenTransition {
    TransitionInfo info;
    bool CanHandle(TransitionMode mode) const { return info.CanHandle(mode); }
    // Stops the tween where it is: the look is neither finished nor set back. Before the first
    // play there is nothing to stop.
    void Interrupt() {
        if (tween) tween->Pause();
    }

protected:
    // Pauses the tween of the last play before the new one replaces it, as the old one could no
    // longer be reached afterwards.
    void Start(Ref<Tween> next);
    Ref<Tween> tween;
};

struct CanvasGroupShowTransition : TweenTransition {
    Weak<CanvasGroup> canvasGroup;
    FIELDS(info, canvasGroup);
    void Play(Behaviour&);
};
struct CanvasGroupHideTransition : TweenTransition {
    Weak<CanvasGroup> canvasGroup;
    FIELDS(info, canvasGroup);
    void Play(Behaviour&);
};
class CanvasGroupShowHideHandlerV2
    : public TransitionsShowHideHandler<CanvasGroupShowTransition, CanvasGroupHideTransition> {};

struct AlphaShowTransition : TweenTransition {
    Weak<Image> picture;
    FIELDS(info, picture);
    void Play(Behaviour&) { Fade(0, 1); }

protected:
    void Fade(float from, float to);
};
// Derives from the show transition for its fields and Fade alone. Play is not virtual; the right
// one is called because the handler's hide list holds this very type.
struct AlphaHideTransition : AlphaShowTransition {
    void Play(Behaviour&) { Fade(1, 0); }
};
class AlphaShowHideHandler : public TransitionsShowHideHandler<AlphaShowTransition, AlphaHideTransition> {};

namespace EventHandlers {
// The namespace tells it apart from the `ScaleTransition` that RegisterUiTypes names without one.
struct ScaleTransition : TweenTransition {
    float from = 1, to = 1;
    Weak<SceneObject> transform;
    FIELDS(info, from, to, transform);
    void Play(Behaviour&);
};
}  // namespace EventHandlers
class ScaleShowHideHandler : public TransitionsShowHideHandler<EventHandlers::ScaleTransition> {};

struct TweenConstructorTransition {
    TransitionMode mode = TransitionMode::Any;
    TweenConstructor tweenConstructor;
    FIELDS(mode, tweenConstructor);
    bool CanHandle(TransitionMode played) const { return Any(mode & played); }
    // The tween is built at the first play and restarted from then on, so steps changed later have
    // no effect on it.
    void Play(Behaviour& by) { tweenConstructor.GetTween(by)->Restart(); }
    void Interrupt() { tweenConstructor.Interrupt(); }
};
class TweenConstructorShowHideHandler : public TransitionsShowHideHandler<TweenConstructorTransition> {};

// Switches the objects of its handler on or off after a delay.
struct WorldObjectsToggleTransition {
    TransitionMode mode = TransitionMode::Any;
    bool enable = false;
    float delay = 0;
    FIELDS(mode, enable, delay);
    bool CanHandle(TransitionMode played) const { return Any(mode & played); }
    // `handler` must be a `WorldObjectsShowHideHandlerV2`: it is cast to that unchecked to reach
    // the targets.
    void Play(Behaviour& handler);
    void Interrupt() { pending.End(); }

private:
    Subscription pending;
};
class WorldObjectsShowHideHandlerV2 : public TransitionsShowHideHandler<WorldObjectsToggleTransition> {
public:
    // Shared by the show and the hide transitions; each of them brings only its own switch and
    // delay.
    std::vector<Weak<SceneObject>> targets;
    MORE_FIELDS(TransitionsShowHideHandler<WorldObjectsToggleTransition>, targets);
};

// Fades a group in and out.
class CanvasGroupShowHideHandler : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    Weak<CanvasGroup> canvasGroup;
    Transition showTransition, hideTransition;
    FIELDS(canvasGroup, showTransition, hideTransition);
    bool CanHandleShow(TransitionMode mode) const override { return showTransition.CanHandle(mode); }
    bool CanHandleHide(TransitionMode mode) const override { return hideTransition.CanHandle(mode); }
    void OnShow(UIElement&, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override;

private:
    // One tween for both directions, so that starting either fade pauses the other.
    Ref<Tween> fade;
};

// Slides a rectangle by its anchors: from `hideAnchors` to `showAnchors`, and away to `showToHide`.
struct AnchorsInfo {
    vec2 anchorMin{0}, anchorMax{1};
    FIELDS(anchorMin, anchorMax);
};
class AnchorsTransitionShowHideHandler : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    Weak<Rect> rectTransform;
    // Coming and going have separate far ends, so an element can leave towards another place than
    // it came from.
    AnchorsInfo hideAnchors, showAnchors, showToHide;
    Transition showTransition, hideTransition;
    FIELDS(rectTransform, hideAnchors, showAnchors, showToHide, showTransition, hideTransition);
    bool CanHandleShow(TransitionMode mode) const override { return showTransition.CanHandle(mode); }
    bool CanHandleHide(TransitionMode mode) const override { return hideTransition.CanHandle(mode); }
    void OnShow(UIElement&, TransitionMode) override { Slide(hideAnchors, showAnchors, showTransition); }
    void OnHide(UIElement&, TransitionMode) override { Slide(showAnchors, showToHide, hideTransition); }

private:
    // Jumps to `from` first, even when an earlier slide was stopped halfway.
    void Slide(const AnchorsInfo& from, const AnchorsInfo& to, const Transition& transition);
    Ref<Sequence> slide;
};
