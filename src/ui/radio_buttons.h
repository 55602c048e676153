#pragma once
#include <vector>

#include "ui/child_click.h"
#include "ui/control_looks.h"

// One of several, such as a tab. It does not select itself: it reports its click upwards, and who hears it decides.
class RadioButton : public Behaviour, public IPointerPress {
public:
    Weak<::Button> button;
    Looks transitionHandlers;  // none named: all those on the object and below
    FIELDS(button, transitionHandlers);
    bool Selected() const { return selected; }
    void SetSelected(bool to);
    void OnPointerDown(PointerEvent) override;
    void OnPointerUp(PointerEvent) override { SetSelected(selected); }

private:
    void OnAwake() override { FindUnlessNamed(transitionHandlers, Owner()); }
    void OnStart() override;
    bool selected = false;
};

// Keeps exactly one of its buttons selected.
class RadioButtonsGroup : public Behaviour, public IChildClickHandler<RadioButton> {
public:
    std::vector<Weak<RadioButton>> radioButtons;  // none named: all below
    FIELDS(radioButtons);
    int CurrentSelected() const { return currentSelected; }
    void SetActiveButton(int index);  // without a word
    void EmulateClick(int index);     // as if the player had chosen it
    Observable<int>& OnRadioButtonSelected() { return onRadioButtonSelected; }
    void OnChildClick(RadioButton& button) override;

private:
    void OnAwake() override;
    int currentSelected = 0;
    Subject<int> onRadioButtonSelected;
};
