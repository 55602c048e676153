/*
 * Carries out the looks that elements take on as they come and go: fades, scaling, sliding anchors
 * and the delayed switching of objects. Where a tween is used, the start value is put in place,
 * the tween kept from the last time is paused and a new one takes its place. That kept tween is
 * what links one call to the next: without it an older fade would go on writing to the same value
 * as the new one.
 */
#include "ui/transition_handlers.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect.h"
#include "engine/flow/loop.h"

namespace {
void SetTouchable(CanvasGroup& group, bool on) { group.interactable = group.blocksPointer = on; }

// Touch is given back at once, not when the fade ends, so the group also reacts during the delay.
void FadeIn(CanvasGroup& group, const TransitionInfo& info, Ref<Tween>& tween) {
    SetTouchable(group, true);
    if (tween) tween->Pause();
    if (info.IsInstant()) {
        group.alpha = 1;
        return;
    }
    group.alpha = 0;
    tween = info.Apply(TweenTo(group, &CanvasGroup::alpha, 1, info.duration))->Play();
}

void FadeOut(CanvasGroup& group, const TransitionInfo& info, Ref<Tween>& tween) {
    SetTouchable(group, false);
    if (tween) tween->Pause();
    if (info.IsInstant()) group.alpha = 0;
    // Already invisible, through an instant fade or from before: going on would set alpha to 1 and
    // make the group flash up.
    if (group.alpha == 0) return;
    group.alpha = 1;
    tween = info.Apply(TweenTo(group, &CanvasGroup::alpha, 0, info.duration))->Play();
}
}  // namespace

void TweenTransition::Start(Ref<Tween> next) {
    Interrupt();
    tween = info.Apply(std::move(next))->Play();
}

void CanvasGroupShowTransition::Play(Behaviour&) { FadeIn(*canvasGroup, info, tween); }
void CanvasGroupHideTransition::Play(Behaviour&) { FadeOut(*canvasGroup, info, tween); }

void AlphaShowTransition::Fade(float from, float to) {
    Image& image = *picture;
    image.color.a = from;
    auto get = [&image] { return image.color.a; };
    auto set = [&image](float alpha) { image.color.a = alpha; };
    Start(TweenTo<float>(image, get, set, to, info.duration));
}

void EventHandlers::ScaleTransition::Play(Behaviour&) {
    transform->SetScale({from, from, 1});
    Start(TweenScale(*transform, {to, to, 1}, info.duration));
}

void WorldObjectsToggleTransition::Play(Behaviour& handler) {
    // The list and the switch are copied, so a delayed call works with both as they were when it
    // was played.
    auto toggle = [objects = static_cast<WorldObjectsShowHideHandlerV2&>(handler).targets, on = enable] {
        for (auto object = objects.rbegin(); object != objects.rend(); ++object)
            if (*object) (*object)->SetActive(on);
    };
    // A switch still waiting from an earlier play must not go off after this one.
    pending.End();
    if (delay <= 0) toggle();
    else pending = After(delay, toggle);
}

void CanvasGroupShowHideHandler::OnShow(UIElement&, TransitionMode) { FadeIn(*canvasGroup, showTransition, fade); }
void CanvasGroupShowHideHandler::OnHide(UIElement&, TransitionMode) { FadeOut(*canvasGroup, hideTransition, fade); }

void AnchorsTransitionShowHideHandler::Slide(const AnchorsInfo& from, const AnchorsInfo& to,
                                             const Transition& transition) {
    Rect& rect = *rectTransform;
    rect.anchorMin = from.anchorMin;
    rect.anchorMax = from.anchorMax;
    if (slide) slide->Pause();
    // One sequence moves both corners, and the delay is set on the whole, so neither corner starts
    // before the other.
    slide = Make<Sequence>(*this);
    slide->Append(TweenTo(rect, &Rect::anchorMin, to.anchorMin, transition.duration)->SetEase(transition.ease));
    slide->Join(TweenTo(rect, &Rect::anchorMax, to.anchorMax, transition.duration)->SetEase(transition.ease));
    slide->SetDelay(transition.delay)->Play();
}
