#pragma once
#include "ui/ui_element.h"

class Button;

// Asks whether to leave the game.
class QuitGameScreen : public UIElement {
public:
    Weak<::Button> quitGameButton, closeButton;
    MORE_FIELDS(UIElement, quitGameButton, closeButton);
    ::UiElementType UiElementType() const override { return ::UiElementType::QuitGame; }

private:
    void OnStart() override;
    void OnShow(const UiContext&, TransitionMode) override {}
};
