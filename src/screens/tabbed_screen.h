#pragma once
#include "ui/ui_element.h"

class RadioButtonsGroup;
class ScrollView;

// A full screen whose tabs show one panel each. It opens with the first.
class TabbedScreen : public GenericUIScreen {
public:
    Weak<RadioButtonsGroup> radioButtons;
    std::vector<Weak<UIElement>> tabs;  // the panels, in the order of the buttons
    Weak<ScrollView> list;              // they lie in, if in any: each begins at its top
    MORE_FIELDS(GenericUIScreen, radioButtons, tabs, list);

protected:
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode) override;
    virtual void OnTab(int) {}  // is about to show its panel

private:
    void ShowTab(int index, TransitionMode mode);
};
