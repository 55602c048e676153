#pragma once
#include <vector>

#include "engine/scene/wired_event.h"
#include "engine/tween/tween.h"

class CanvasGroup;
class Rect;

// One animation that a designer put on an object, for the steps of a `TweenConstructor`.
class TweenComponent : public Behaviour {
public:
    float duration = 0.2f, delay = 0;
    Ease ease = Ease::OutQuad;
    FIELDS(duration, delay, ease);

    double TotalDuration() const { return duration + std::max(delay, 0.0f); }
    virtual Ref<Tween> MakeTween(Sequence& into) = 0;  // may add callbacks of its own
    virtual void OnFastForward() {}
};

ENUM(StepType, Tween, Interval, Callback, OtherSequence, Component);
ENUM(TweenMode, Append, Join);
ENUM(TweenType, CanvasGroup, Scale);

struct TweenInfo {
    TweenType type{};
    Weak<::CanvasGroup> canvasGroup;
    Weak<SceneObject> transform;
    float floatValue = 0;  // the opacity or scale to reach
    float duration = 0.2f, delay = 0;
    Ease ease = Ease::OutQuad;
    FIELDS(type, canvasGroup, transform, floatValue, duration, delay, ease);
    Ref<Tween> MakeTween() const;
};

class TweenConstructorBehaviour;

struct SequenceStep {
    StepType stepType = StepType::Interval;
    float interval = 0;  // seconds
    TweenMode mode{};    // Join: together with the step before
    TweenInfo tweenInfo;
    WiredEvent callback;
    Weak<TweenComponent> tweenComponent;
    Weak<TweenConstructorBehaviour> otherSequence;
    FIELDS(stepType, interval, mode, tweenInfo, callback, tweenComponent, otherSequence);

    bool Joins() const {
        return mode == TweenMode::Join && stepType != StepType::Interval && stepType != StepType::Callback;
    }
    double TotalDuration() const;
};

// An animation that designers build of steps instead of code.
struct TweenConstructor {
    bool loop = false;
    int loopCycles = -1;  // endless
    bool backAndForth = false;
    std::vector<SequenceStep> steps;
    WiredEvent onRewind;
    FIELDS(loop, loopCycles, backAndForth, steps, onRewind);

    const Ref<Sequence>& GetTween(Behaviour& owner);  // made once; callers restart it
    Ref<Sequence> GetBrandNewTween(Behaviour& owner) const;
    double TotalDuration() const;  // seconds; infinity when endless
    void Interrupt();
    void FastForward();  // to its end, as if it had played

private:
    void FastForwardSteps() const;
    Ref<Sequence> tween;
};

class TweenConstructorBehaviour : public Behaviour {
public:
    TweenConstructor tweenConstructor;
    FIELDS(tweenConstructor);
};

// ---- the components there are

class AnchorsPositionTweenComponent : public TweenComponent {
public:
    Weak<Rect> target;  // without one: its own
    std::optional<vec2> startPosition;
    vec2 targetPosition{0};
    MORE_FIELDS(TweenComponent, target, startPosition, targetPosition);
    Ref<Tween> MakeTween(Sequence& into) override;
};
class AnchorsTweenComponent : public TweenComponent {
public:
    Weak<Rect> rectTransform;
    std::optional<vec4> startAnchors;  // min x, min y, max x, max y
    vec4 targetAnchors{0, 0, 1, 1};
    MORE_FIELDS(TweenComponent, rectTransform, startAnchors, targetAnchors);
    Ref<Tween> MakeTween(Sequence& into) override;
};
class CanvasGroupTweenComponent : public TweenComponent {
public:
    Weak<::CanvasGroup> canvasGroup;
    std::optional<float> startAlpha;
    float targetAlpha = 1;
    MORE_FIELDS(TweenComponent, canvasGroup, startAlpha, targetAlpha);
    Ref<Tween> MakeTween(Sequence& into) override;
    void OnFastForward() override;
};
class ScaleTweenComponent : public TweenComponent {
public:
    Weak<SceneObject> target;
    std::optional<vec3> startScale;
    vec3 targetScale{1};
    MORE_FIELDS(TweenComponent, target, startScale, targetScale);
    Ref<Tween> MakeTween(Sequence& into) override;
};
class ShakeTweenComponent : public TweenComponent {  // to both sides, and back upright
public:
    float angle = 4;  // degrees
    int times = 3;
    MORE_FIELDS(TweenComponent, angle, times);
    Ref<Tween> MakeTween(Sequence& into) override;
};
