/*
 * A screen that sets the local save against the one in the cloud, with a button for each.
 */
#pragma once
#include "app/saves/game_summary.h"
#include "ui/ui_element.h"

class Button;
class Label;

// Asks what `SaveChoice` says.
class SaveChoiceScreen : public ElementOf<SaveChoice> {
public:
    Weak<Label> here, inCloud;
    Weak<::Button> hereButton, cloudButton;
    MORE_FIELDS(UIElement, here, inCloud, hereButton, cloudButton);

private:
    void OnShow(const SaveChoice& between) override;
};
