#pragma once
#include "ui/ui_element.h"

class Button;
class Label;

// Asks whether to leave the game, and tells what would be lost.
class QuitGameScreen : public UIElement {
public:
    Weak<::Button> quitGameButton, closeButton;
    Weak<Label> description;
    MORE_FIELDS(UIElement, quitGameButton, closeButton, description);
    ::UiElementType UiElementType() const override { return ::UiElementType::QuitGame; }

private:
    void OnStart() override;
    void OnShow(const UiContext&, TransitionMode) override;
};
