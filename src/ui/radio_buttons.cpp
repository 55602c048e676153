/*
 * A click on a button goes up to a handler above it; if that is the group, it selects the button,
 * deselects the others and then publishes the index. SetActiveButton does the same without
 * publishing.
 */
#include "ui/radio_buttons.h"

#include "engine/base/log.h"

void RadioButton::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] { ChildClick(*this, Owner()); });
}

void RadioButton::SetSelected(bool to) {
    selected = to;
    // The chosen button looks Normal and the others Disabled; this is a matter of looks, and
    // clicks are still heard.
    ShowAll(transitionHandlers, to ? ButtonState::Normal : ButtonState::Disabled);
}

void RadioButton::OnPointerDown(PointerEvent) {
    // OnPointerUp sets the selection it already has, which takes this look away again.
    if (!selected) ShowAll(transitionHandlers, ButtonState::Pressed);
}

void RadioButtonsGroup::OnAwake() {
    if (radioButtons.empty()) radioButtons = Owner().Below<RadioButton>(true);
}

void RadioButtonsGroup::SetActiveButton(int index) {
    for (int i = 0; i < int(radioButtons.size()); i++) radioButtons[i]->SetSelected(i == index);
    currentSelected = index;
}

void RadioButtonsGroup::EmulateClick(int index) {
    if (index >= 0 && index < int(radioButtons.size())) OnChildClick(*radioButtons[index]);
}

void RadioButtonsGroup::OnChildClick(RadioButton& button) {
    if (button.Selected()) return;
    auto found = std::find(radioButtons.begin(), radioButtons.end(), Weak(button));
    if (found == radioButtons.end()) {
        Log::Error("{} не входит в группу {}", button.Owner().Name(), Owner().Name());
        return;
    }
    // Selected before publishing, so that listeners already read the new index from
    // CurrentSelected.
    SetActiveButton(int(found - radioButtons.begin()));
    onRadioButtonSelected.Publish(currentSelected);
}
