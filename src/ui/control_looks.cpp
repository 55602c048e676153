/*
 * Passes a control's state on to its handlers, some of which set their property at once while
 * others start a tween towards it. Drivers call `ShowAll` from a button's states, from raw pointer
 * events or from a switch. An empty handler list is filled on awake from the hierarchy, except in
 * the switch, which uses just what is named.
 */
#include "ui/control_looks.h"

#include "core/util/world_object_extensions.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"

void ShowAll(const Looks& handlers, ButtonState state) {
    for (const Weak<TransitionHandler>& handler : handlers)
        if (handler) handler->Show(state);
}

void FindUnlessNamed(Looks& handlers, const SceneObject& control) {
    if (handlers.empty())
        handlers = WorldObjectExtensions::GetComponentsInHierarchyBelow<TransitionHandler, TransitionButton>(control);
}

namespace {
template <class T>
const T& Choose(ButtonState state, const T& normal, const T& pressed, const T& disabled) {
    // Whatever is neither normal nor pressed takes the disabled value.
    return state == ButtonState::Normal ? normal : state == ButtonState::Pressed ? pressed : disabled;
}
}  // namespace

void TransitionButton::OnAwake() { FindUnlessNamed(transitionHandlers, Owner()); }

void TransitionButton::DoStateTransition(ButtonState state) { ShowAll(transitionHandlers, state); }

void PointerDownUpBehaviour::OnPointerDown(PointerEvent) { ShowAll(transitionHandlers, ButtonState::Pressed); }
void PointerDownUpBehaviour::OnPointerUp(PointerEvent) { ShowAll(transitionHandlers, ButtonState::Normal); }

void OnOffButton::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] {
        // Flips first, so listeners hear the new value: a click while off publishes true.
        SetSelected(!selected);
        onSelected.Publish(selected);
    });
}
void OnOffButton::SetSelected(bool to) {
    selected = to;
    ShowAll(transitionHandlers, to ? ButtonState::Normal : ButtonState::Disabled);
}

void AlphaTransition::Show(ButtonState state) {
    const float* to = alpha.Of(state);
    if (!to) return;
    Graphic& graphic = *target;
    TweenTo<float>(
        graphic, [&graphic] { return graphic.color.a; }, [&graphic](float value) { graphic.color.a = value; }, *to,
        transitionDuration)
        ->Play();
}

void ColorTransition::Show(ButtonState state) {
    const Color* to = colors.Of(state);
    if (!to) return;
    // A quick press and release would otherwise leave two tweens writing the same colour.
    if (tween) tween->Pause();
    tween = TweenTo(*target, &Graphic::color, *to, duration)->SetEase(ease)->Play();
}

void TintTransition::Show(ButtonState state) { image->color = Choose(state, normal, pressed, disabled); }

void FontMaterialTransition::Show(ButtonState state) {
    // A press keeps the material of the state before it.
    if (state == ButtonState::Pressed) return;
    for (const Weak<Label>& text : texts) text->fontMaterial = state == ButtonState::Normal ? normal : disabled;
}

void MoveTargetTransition::Show(ButtonState state) {
    const vec2* to = position.Of(state);
    if (!to) return;
    PauseTweensOf(*target);
    // The way into pressed and into disabled share one duration and ease; only the return to
    // normal has its own.
    bool back = state == ButtonState::Normal;
    TweenTo(*target, &Rect::position, *to, back ? releaseDuration : transitionDuration)
        ->SetEase(back ? releaseEase : ease)
        ->Play();
}

void RectTransition::Show(ButtonState state) {
    if (const vec2* to = size.Of(state)) TweenTo(*target, &Rect::sizeDelta, *to, duration)->Play();
}

void ScaleTransition::Show(ButtonState state) {
    if (state == ButtonState::Disabled) return;
    vec2 to = state == ButtonState::Pressed ? pressedScale : normalScale;
    TweenScale(*target, {to, 1}, transitionDuration)->Play();
}

void SiblingTransition::Show(ButtonState state) {
    // Only disabling reorders: a return to normal leaves the object where it was put.
    if (state != ButtonState::Disabled) return;
    target->SetSiblingIndex(disabledType == ESiblingType::Last    ? -1
                            : disabledType == ESiblingType::First ? 0
                                                                  : targetSibling);
}

void SpriteSwapTransition::Show(ButtonState state) {
    // A state without a sprite keeps the one in place. With none for disabled, a control disabled
    // while pressed goes on showing its pressed sprite.
    if (const Ref<Sprite>& sprite = Choose(state, normal, pressed, disabled)) target->sprite = sprite;
}

void ToggleImageTransition::Show(ButtonState state) {
    image->SetEnabled(Choose(state, normalState, pressedState, disabledState));
}

void EffectModeTransition::Show(ButtonState state) {
    effect->mode = Choose(state, normalMode, pressedMode, disabledMode);
}
