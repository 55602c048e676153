#pragma once
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/controls/button.h"
#include "engine/tween/tween.h"

// The looks of controls. A control is normal, pressed or disabled; each handler shows one property of that, and a
// driver tells all of them. Designers put together what a button needs.

class FontMaterial;
class Image;
class Label;
class Rect;
class Sprite;

class TransitionHandler : public Behaviour {
public:
    virtual void Show(ButtonState state) = 0;
};

using Looks = std::vector<Weak<TransitionHandler>>;
void ShowAll(const Looks& handlers, ButtonState state);
void FindUnlessNamed(Looks& handlers, const SceneObject& control);  // all below, but not those of a button in it

// ---- drivers

class TransitionButton : public Button {
public:
    Looks transitionHandlers;  // none named: all those on the object and below
    MORE_FIELDS(Button, transitionHandlers);

protected:
    void OnAwake() override;
    void DoStateTransition(ButtonState state) override;
};

// Follows the pointer alone: never disabled.
class PointerDownUpBehaviour : public Behaviour, public IPointerPress {
public:
    Looks transitionHandlers;  // likewise
    FIELDS(transitionHandlers);
    void OnPointerDown(PointerEvent) override;
    void OnPointerUp(PointerEvent) override;

private:
    void OnAwake() override { FindUnlessNamed(transitionHandlers, Owner()); }
};

// A switch: on is the normal look, off the disabled one.
class OnOffButton : public Behaviour {
public:
    Weak<::Button> button;
    Looks transitionHandlers;
    FIELDS(button, selected, transitionHandlers);
    void SetSelected(bool to);
    Observable<bool>& OnSelected() { return onSelected; }  // by clicks only

private:
    void OnStart() override;
    bool selected = false;
    Subject<bool> onSelected;
};

// ---- what they show

// A look for each state; one that is not authored leaves the property as it is.
template <class T>
struct StateLook {
    T normal{};
    std::optional<T> pressed, disabled;
    FIELDS(normal, pressed, disabled);
    const T* Of(ButtonState state) const {
        if (state == ButtonState::Normal) return &normal;
        const std::optional<T>& look = state == ButtonState::Pressed ? pressed : disabled;
        return look ? &*look : nullptr;
    }
};

class AlphaTransition : public TransitionHandler {
public:
    Weak<Graphic> target;
    float transitionDuration = 0;
    StateLook<float> alpha{1};
    FIELDS(target, transitionDuration, alpha);
    void Show(ButtonState state) override;
};
class ColorTransition : public TransitionHandler {
public:
    Weak<Graphic> target;
    Ease ease = Ease::OutQuad;
    float duration = 0.1f;
    StateLook<Color> colors{White};
    FIELDS(target, ease, duration, colors);
    void Show(ButtonState state) override;

private:
    Ref<Tween> tween;
};
class TintTransition : public TransitionHandler {  // at once
public:
    Weak<Graphic> image;
    Color normal = White, pressed = White, disabled = White;
    FIELDS(image, normal, pressed, disabled);
    void Show(ButtonState state) override;
};
class FontMaterialTransition : public TransitionHandler {
public:
    Ref<FontMaterial> normal, disabled;
    std::vector<Weak<Label>> texts;
    FIELDS(normal, disabled, texts);
    void Show(ButtonState state) override;
};
class MoveTargetTransition : public TransitionHandler {
public:
    Weak<Rect> target;
    float transitionDuration = 0, releaseDuration = 0;  // the second: back to normal
    Ease ease = Ease::Linear, releaseEase = Ease::Linear;
    StateLook<vec2> position;
    FIELDS(target, transitionDuration, releaseDuration, ease, releaseEase, position);
    void Show(ButtonState state) override;
};
class RectTransition : public TransitionHandler {
public:
    Weak<Rect> target;
    float duration = 0.1f;
    StateLook<vec2> size;
    FIELDS(target, duration, size);
    void Show(ButtonState state) override;
};
class ScaleTransition : public TransitionHandler {
public:
    Weak<SceneObject> target;
    vec2 pressedScale{0.95f}, normalScale{1};
    float transitionDuration = 0.1f;
    FIELDS(target, pressedScale, normalScale, transitionDuration);
    void Show(ButtonState state) override;
};
ENUM(ESiblingType, Last, First, Target);
class SiblingTransition : public TransitionHandler {  // when disabled
public:
    Weak<SceneObject> target;
    ESiblingType disabledType = ESiblingType::First;
    int targetSibling = 0;
    FIELDS(target, disabledType, targetSibling);
    void Show(ButtonState state) override;
};
class SpriteSwapTransition : public TransitionHandler {
public:
    Weak<Image> target;
    Ref<Sprite> normal, pressed, disabled;
    FIELDS(target, normal, pressed, disabled);
    void Show(ButtonState state) override;
};
class ToggleImageTransition : public TransitionHandler {
public:
    Weak<Graphic> image;
    bool normalState = false, pressedState = false, disabledState = false;  // whether it is seen
    FIELDS(image, normalState, pressedState, disabledState);
    void Show(ButtonState state) override;
};
class EffectModeTransition : public TransitionHandler {
public:
    Weak<UiEffect> effect;
    EffectMode normalMode{}, pressedMode{}, disabledMode{};
    FIELDS(effect, normalMode, pressedMode, disabledMode);
    void Show(ButtonState state) override;
};
