#pragma once
#include "ui/ui_element.h"

class CountingNumber;

// The cash of the center the player is in.
class MoneyPanel : public UIElement {
public:
    Weak<CountingNumber> money;
    MORE_FIELDS(UIElement, money);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};

class GemsPanel : public UIElement {
public:
    Weak<CountingNumber> gems;
    MORE_FIELDS(UIElement, gems);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};
