#pragma once
#include "ui/ui_element.h"

class Toggle;

// Music, sounds and the language.
class SettingsScreen : public GenericUIScreen {
public:
    Weak<Toggle> musicButton, sfxButton;
    MORE_FIELDS(GenericUIScreen, musicButton, sfxButton);
    ::UiElementType UiElementType() const override { return ::UiElementType::Settings; }

private:
    void OnStart() override;
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode) override {}
};
