#pragma once
#include "engine/tween/tween.h"
#include "ui/gradients.h"
#include "ui/ui_element.h"

class Particles;

// Small endless movements that decorate a screen, and machines. They rest while it is hidden.
class TweenElement : public UIElement {
public:
    bool startOnStart = true;
    MORE_FIELDS(UIElement, startOnStart);
    Tween& Moving();

protected:
    void OnStart() override;
    void OnShow(const UiContext&, TransitionMode) override { Moving().Play(); }
    void OnHide(TransitionMode) override { Moving().Pause(); }
    virtual Ref<Tween> CreateTween() = 0;

private:
    Ref<Tween> tween;
};

// Scatters particles while it is showing. They are authored switched off.
class ParticlesElement : public UIElement {
public:
    Weak<Particles> particles;
    MORE_FIELDS(UIElement, particles);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void OnDisable() override;
};

class GradientTween : public TweenElement {
public:
    Weak<UIGradientSimple> gradient;
    Color color1 = White, color2 = White;
    float duration1 = 1;
    MORE_FIELDS(TweenElement, gradient, color1, color2, duration1);

private:
    Ref<Tween> CreateTween() override;
};
class RotationPingPong : public TweenElement {  // there and back, the shortest way
public:
    vec3 targetRotation{0};  // degrees
    float duration = 1;
    Ease ease = Ease::OutQuad;
    MORE_FIELDS(TweenElement, targetRotation, duration, ease);

private:
    Ref<Tween> CreateTween() override;
};
class RotationTween : public TweenElement {  // on and on, also through whole turns
public:
    vec3 targetRotation{0};
    float duration = 3;
    MORE_FIELDS(TweenElement, targetRotation, duration);

private:
    Ref<Tween> CreateTween() override;
};
class PositionTween : public TweenElement {  // there and back
public:
    vec3 targetPosition{0};
    float duration = 0.5f;
    MORE_FIELDS(TweenElement, targetPosition, duration);

private:
    Ref<Tween> CreateTween() override;
};
class ScaleTween : public TweenElement {
public:
    vec3 targetScale{1.2f};
    float duration = 3;
    MORE_FIELDS(TweenElement, targetScale, duration);

private:
    Ref<Tween> CreateTween() override;
};
