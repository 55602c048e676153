/*
 * Turns pointer events into clicks and a look. `pressed` lasts from an accepted press until the
 * click or a cancel, while `held` ends with the release, so the look springs back before the click
 * is judged. ShowState derives the look from these flags.
 */
#include "engine/controls/button.h"

#include "engine/canvas/canvas.h"

void Button::SetInteractable(bool on) {
    interactable = on;
    if (!on) pressed = false;
    ShowState();
}

void Button::SetLooksPossible(bool on) {
    looksPossible = on;
    ShowState();
}

void Button::CancelPress() {
    pressed = held = false;
    ShowState();
}

void Button::OnPointerDown(PointerEvent) {
    pressed = held = AnswersPointer(Owner());
    ShowState();
}

void Button::OnPointerUp(PointerEvent) {
    held = false;
    ShowState();
}

void Button::OnPointerClick(PointerEvent) {
    // Cleared before publishing, so one press gives one click at most.
    if (std::exchange(pressed, false) && AnswersPointer(Owner())) onClick.Publish();
}

void Button::OnEnable() {
    shown = interactable && looksPossible ? ButtonState::Normal : ButtonState::Disabled;
    DoStateTransition(shown);
}

void Button::ShowState() {
    ButtonState state = pressed && held ? ButtonState::Pressed : ButtonState::Normal;
    if (!interactable || !looksPossible) state = ButtonState::Disabled;
    // While not running, `shown` stays untouched; OnEnable sets the look afresh.
    if (Running() && std::exchange(shown, state) != state) DoStateTransition(state);
}

bool AnswersPointer(const SceneObject& object) {
    // A button that merely looks impossible still answers.
    if (Weak<Button> button = object.Get<Button>(); button && !button->Interactable()) return false;
    for (const SceneObject* at = &object; at; at = at->Parent().Get()) {
        Weak<CanvasGroup> group = at->Get<CanvasGroup>();
        if (group && group->Enabled() && !group->interactable) return false;
    }
    return true;
}
