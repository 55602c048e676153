/*
 * Turns the steps that designers list into one playable sequence, and works out how long it takes.
 * GetTween builds the sequence once and keeps it; building walks through the steps, asks tween
 * infos, components or other constructors for their parts, and appends each part or lets it start
 * with its group. TotalDuration walks through the steps by the same grouping, so the two have to
 * be changed together. The components at the end each make one tween and may put callbacks into
 * the sequence that is being built.
 */
#include "ui/tween_constructor.h"

#include <limits>

#include <glm/gtc/constants.hpp>

#include "engine/canvas/canvas.h"
#include "engine/canvas/rect.h"

// Only the target that `type` calls for is used and has to be set. A scale is the same on all
// axes: 0.5 becomes (0.5, 0.5, 0.5).
Ref<Tween> TweenInfo::MakeTween() const {
    Ref<::Tween> tween = type == TweenType::Scale ? TweenScale(*transform, vec3(floatValue), duration)
                                                  : TweenTo(*canvasGroup, &::CanvasGroup::alpha, floatValue, duration);
    return tween->SetEase(ease)->SetDelay(delay);
}

// A component or other sequence that isn't set counts as 0, just as the building skips it. A
// negative delay doesn't shorten a tween.
double SequenceStep::TotalDuration() const {
    switch (stepType) {
        case StepType::Tween: return tweenInfo.duration + std::max(tweenInfo.delay, 0.0f);
        case StepType::Interval: return interval;
        case StepType::Component: return tweenComponent ? tweenComponent->TotalDuration() : 0;
        case StepType::OtherSequence: return otherSequence ? otherSequence->tweenConstructor.TotalDuration() : 0;
        case StepType::Callback: return 0;
    }
    return 0;
}

// `owner` matters only in the call that builds the sequence; later calls get the kept one, whoever
// asks.
const Ref<Sequence>& TweenConstructor::GetTween(Behaviour& owner) {
    if (!tween) tween = GetBrandNewTween(owner);
    return tween;
}

// Steps of 0.2 s, a joined 0.5 s and then 0.3 s: the second is inserted at 0, the group grows to
// 0.5, and the third moves `groupStart` to 0.5. Intervals and callbacks never join, but a step can
// join them: after an interval it plays during the wait, not after it.
Ref<Sequence> TweenConstructor::GetBrandNewTween(Behaviour& owner) const {
    Ref<Sequence> sequence = Make<Sequence>(owner);
    double groupStart = 0, groupLength = 0;  // joined steps start together with the first of their group
    for (const SequenceStep& step : steps) {
        if (!step.Joins()) groupStart += std::exchange(groupLength, 0);
        if (step.stepType == StepType::Interval) sequence->Wait(step.interval);
        if (step.stepType == StepType::Callback) sequence->Call([call = step.callback] { call(); });

        Ref<Tween> part;
        if (step.stepType == StepType::Tween) part = step.tweenInfo.MakeTween();
        if (step.stepType == StepType::Component && step.tweenComponent)
            part = step.tweenComponent->MakeTween(*sequence);
        // Made anew, as the other constructor's kept tween is its own to restart. Its loops and
        // rewind call come along.
        if (step.stepType == StepType::OtherSequence && step.otherSequence)
            part = step.otherSequence->tweenConstructor.GetBrandNewTween(*step.otherSequence);
        if (part && step.Joins()) sequence->Insert(float(groupStart), part);
        else if (part) sequence->Append(part);
        groupLength = std::max(groupLength, step.TotalDuration());
    }
    if (!onRewind.wires.empty()) sequence->OnRewind([call = onRewind] { call(); });
    // Without `loop`, neither the number of cycles nor `backAndForth` has any effect.
    if (loop) sequence->SetLoops(loopCycles, backAndForth);
    return sequence;
}

// A group lasts as long as its longest step: 0.2 s with a joined 0.5 s, then 0.3 s, makes 0.8 s.
// Three cycles make 2.4 s, a negative number infinity, and 0 counts as a single pass.
double TweenConstructor::TotalDuration() const {
    double total = 0, group = 0;
    for (const SequenceStep& step : steps) {
        if (!step.Joins()) total += std::exchange(group, 0);
        group = std::max(group, step.TotalDuration());
    }
    total += group;
    if (!loop || loopCycles == 0) return total;
    return loopCycles < 0 ? std::numeric_limits<double>::infinity() : total * loopCycles;
}

void TweenConstructor::Interrupt() {
    if (tween) tween->Pause();
}

// Does nothing before the tween has been built. The components are told first, also those in
// nested sequences, then the tween jumps to its end.
void TweenConstructor::FastForward() {
    if (!tween) return;
    FastForwardSteps();
    tween->Complete();
}

void TweenConstructor::FastForwardSteps() const {
    for (const SequenceStep& step : steps) {
        if (step.stepType == StepType::Component && step.tweenComponent) step.tweenComponent->OnFastForward();
        if (step.stepType == StepType::OtherSequence && step.otherSequence)
            step.otherSequence->tweenConstructor.FastForwardSteps();
    }
}

// ---- components

namespace {
template <class T>
T& OwnUnlessSet(const Weak<T>& target, const Behaviour& component) {
    // Without a target, the component's own object must have a `T`, since the result is
    // dereferenced.
    return target ? *target : *component.Owner().Get<T>();
}
}  // namespace

Ref<Tween> AnchorsPositionTweenComponent::MakeTween(Sequence& into) {
    Rect& rect = OwnUnlessSet(target, *this);
    // The start value is set by a callback of the sequence, so building the tween doesn't move
    // anything yet.
    if (startPosition) into.CallFirst([rect = Weak(rect), at = *startPosition] { rect->position = at; });
    return TweenTo(rect, &Rect::position, targetPosition, duration)->SetEase(ease)->SetDelay(delay);
}

Ref<Tween> AnchorsTweenComponent::MakeTween(Sequence& into) {
    Rect& rect = OwnUnlessSet(rectTransform, *this);
    if (startAnchors)
        into.CallFirst([rect = Weak(rect), at = *startAnchors] {
            rect->anchorMin = {at.x, at.y};
            rect->anchorMax = {at.z, at.w};
        });
    // Both corners form one part, so the step gets a single tween and its delay counts once.
    Ref<Sequence> both = Make<Sequence>(*this);
    both->Append(TweenTo(rect, &Rect::anchorMin, {targetAnchors.x, targetAnchors.y}, duration)->SetEase(ease));
    both->Join(TweenTo(rect, &Rect::anchorMax, {targetAnchors.z, targetAnchors.w}, duration)->SetEase(ease));
    return both->SetDelay(delay);
}

Ref<Tween> CanvasGroupTweenComponent::MakeTween(Sequence& into) {
    ::CanvasGroup& group = OwnUnlessSet(canvasGroup, *this);
    if (startAlpha) into.CallFirst([group = Weak(group), at = *startAlpha] { group->alpha = at; });
    // Put in before the tween is handed back, so touch is switched without waiting for the opacity
    // to arrive.
    into.Call([self = Weak(*this)] { self->OnFastForward(); });
    return TweenTo(group, &::CanvasGroup::alpha, targetAlpha, duration)->SetEase(ease)->SetDelay(delay);
}

// Visible groups can be touched, invisible ones can't; between the two it stays as it is.
void CanvasGroupTweenComponent::OnFastForward() {
    ::CanvasGroup& group = OwnUnlessSet(canvasGroup, *this);
    if (targetAlpha > 0.5f) group.interactable = group.blocksPointer = true;
    // The target decides, not the present opacity. A target of 0.3 meets neither condition.
    if (targetAlpha < 0.1f) group.interactable = group.blocksPointer = false;
}

Ref<Tween> ScaleTweenComponent::MakeTween(Sequence& into) {
    // Any object has a scale, so without a target the owner itself will do, with no component to
    // look up.
    SceneObject& object = target ? *target : Owner();
    if (startScale) into.CallFirst([object = Weak(object), at = *startScale] { object->SetScale(at); });
    return TweenScale(object, targetScale, duration)->SetEase(ease)->SetDelay(delay);
}

// `part` runs evenly from 0 to 1 through `times` full sine waves. With 4 degrees and 3 times it
// leans to 4 at 1/12, to -4 at 1/4 and is back at 0 at the end, since `times` is a whole number.
// The rotation is set outright, not added to the one the object had.
Ref<Tween> ShakeTweenComponent::MakeTween(Sequence&) {
    auto turn = [this](float part) {
        Owner().SetRotation(Turn({0, 0, angle * std::sin(part * float(times) * glm::two_pi<float>())}));
    };
    return TweenTo<float>(
               *this, [] { return 0.f; }, turn, 1, duration)
        ->SetEase(Ease::Linear)
        ->SetDelay(delay);
}
