#pragma once
#include "modules/module_type.h"
#include "ui/interface_effects.h"
#include "ui/screen_buttons.h"
#include "ui/ui_element.h"

class Label;
class LaborSource;
class ModuleController;
class PlacesRow;

// How many work at one source: less, more, and the way to its rooms.
class LaborSourcePanel : public ElementOf<Weak<LaborSource>> {
public:
    ::ModuleType moduleType{};  // of the rooms
    Weak<Label> workersText, capText;
    Weak<PlacesRow> places;
    Weak<SceneObject> nothingBuilt;        // instead, while there is no place
    Weak<Button> minusButton, plusButton;  // held, they go on
    Weak<Button> showSourceButton;
    MORE_FIELDS(UIElement, moduleType, workersText, capText, places, nothingBuilt, minusButton, plusButton,
                showSourceButton);

private:
    void OnStart() override;
    void OnShow(const Weak<LaborSource>& source) override;
    void OnHide(TransitionMode) override { laborSource = nullptr; }
    void Change(const Button& button, int by);
    void ShowValues();
    void ShowModuleView();
    Weak<LaborSource> laborSource;
};

// Shares the patients of the first event's center out among all that can be worked at.
class LaborScreen : public GenericUIScreen,
                    public IChildClickHandler<LaborSourcePanel>,
                    public IChildClickHandler<ChildButton> {
public:
    Weak<Label> centerName, totalWorkersText;
    std::vector<Weak<LaborSourcePanel>> panels;
    MORE_FIELDS(GenericUIScreen, centerName, totalWorkersText, panels);
    ::UiElementType UiElementType() const override { return ::UiElementType::LaborScreen; }

    void OnChildClick(LaborSourcePanel&) override;  // leads to its rooms
    void OnChildClick(ChildButton&) override { clicksOnButtons++; }

private:
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode) override;
    int clicksOnButtons = 0, hideMode = 0;
};

// The key that opens it.
class LaborScreenInvoker : public UIElement {
public:
    Weak<::Button> button;
    MORE_FIELDS(UIElement, button);
    Observable<>& ButtonClick() const { return button->OnClick(); }
    void SetTutorialMode(bool on) { isTutorialMode = on; }  // it opens nothing

private:
    void OnStart() override;
    void OnShow(const UiContext&, TransitionMode) override;
    bool isTutorialMode = false;
};

// Celebrates there what workers bring.
class ResourceProductionReactor : public UIElement {
public:
    UiEffectInfo effect;
    bool isWater = false;
    MORE_FIELDS(UIElement, effect, isWater);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};
