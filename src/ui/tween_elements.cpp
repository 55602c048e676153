/*
 * Keeps decorations moving while their element is showing. The tween is created when it is first
 * needed and afterwards only played and paused, so it goes on from where it rested. What the
 * object looks like at that first moment counts, as the rotations are reckoned from it.
 */
#include "ui/tween_elements.h"

#include "engine/canvas/particles.h"

void TweenElement::OnStart() {
    if (startOnStart) Moving().Play();
}

Tween& TweenElement::Moving() {
    if (!tween) tween = CreateTween();
    return *tween;
}

void ParticlesElement::OnShow(const UiContext&, TransitionMode) {
    particles->SetEnabled(true);
    particles->Play();
}
// Only stopped here; switching off is left to OnDisable.
void ParticlesElement::OnHide(TransitionMode) { particles->Stop(); }
void ParticlesElement::OnDisable() {
    if (!IsShowing() && particles) particles->SetEnabled(false);  // else they would begin again with the object
}

Ref<Tween> GradientTween::CreateTween() {
    Ref<Sequence> both = Make<Sequence>(*this);
    both->Append(TweenTo(*gradient, &UIGradientSimple::color1, color1, duration1)->SetEase(Ease::Linear));
    both->Join(TweenTo(*gradient, &UIGradientSimple::color2, color2, duration1)->SetEase(Ease::Linear));
    return both->SetLoops(-1, true);
}

Ref<Tween> RotationPingPong::CreateTween() {
    SceneObject& object = Owner();
    // Relative to the present rotation. Only the end orientation counts, so 360 degrees about one
    // axis would lead back to the start.
    quat end = object.Local().rotation * Turn(targetRotation);
    return TweenTo<quat>(
               object, [&object] { return object.Local().rotation; }, [&object](quat to) { object.SetRotation(to); },
               end, duration)
        ->SetEase(ease)
        ->SetLoops(-1, true);
}

Ref<Tween> RotationTween::CreateTween() {
    SceneObject& object = Owner();
    quat start = object.Local().rotation;
    // Scales the angles instead of blending orientations: of 360 degrees, a quarter of the way is
    // 90, so whole turns are really made.
    auto turn = [&object, start, whole = targetRotation](float part) {
        object.SetRotation(start * Turn(whole * part));
    };
    return TweenTo<float>(
               object, [] { return 0.0f; }, turn, 1, duration)
        ->SetEase(Ease::Linear)
        ->SetLoops(-1);
}

Ref<Tween> PositionTween::CreateTween() {
    // The easing slows down at both ends, which softens the turning points.
    return TweenPosition(Owner(), targetPosition, duration)->SetEase(Ease::InOutSine)->SetLoops(-1, true);
}
Ref<Tween> ScaleTween::CreateTween() {
    return TweenScale(Owner(), targetScale, duration)->SetEase(Ease::Linear)->SetLoops(-1, true);
}
