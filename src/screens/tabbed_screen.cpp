/*
 * Shows one of several panels at a time, chosen by radio buttons, and starts each opening at the
 * first.
 */
#include "screens/tabbed_screen.h"

#include "engine/controls/scroll_view.h"
#include "ui/radio_buttons.h"

void TabbedScreen::ShowSelf(const UiContext&, TransitionMode) {
    radioButtons->SetActiveButton(0);
    ShowTab(0, TransitionMode::Force);
    untilPurge += radioButtons->OnRadioButtonSelected().Subscribe(
        [this](int index) { ShowTab(index, TransitionMode::OpenOrClose); });
}

void TabbedScreen::HideSelf(TransitionMode mode) {
    for (const Weak<UIElement>& tab : tabs)
        if (tab->IsShowing()) tab->Hide(mode);
}

void TabbedScreen::ShowTab(int index, TransitionMode mode) {
    for (const Weak<UIElement>& tab : tabs)
        if (tab != tabs.at(index)) tab->Hide(mode);
    // Runs between hiding the other panels and showing this one, so a subclass can still prepare
    // it.
    OnTab(index);
    tabs[index]->Owner().SetActive(true);
    tabs[index]->Show({}, mode);
    if (list) list->SetNormalizedPosition({0, 1});
}
