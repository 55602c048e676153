#pragma once
#include "patients/needs.h"
#include "screens/tabbed_screen.h"

class Button;
class Image;
class Label;
class NeedProgressGroup;
class Rect;
class SectorController;

// The patients of the center who are under one level of security, in all its sectors.
class SecurityPanel : public ElementOf<std::vector<Ref<SectorController>>> {
public:
    Weak<Image> background, plate, securityIcon;
    Weak<Label> titleText;
    Weak<SceneObject> mainState;  // while one of its sectors stands,
    Weak<SceneObject> notBuilt;   // and before
    Weak<Button> showButton;      // leads to where it can be built
    Weak<Label> amountText, curedText, aggressionText;
    Weak<Image> aggressionIndicator;
    Weak<SceneObject> needsRow, nobodyText;  // how they feel, if there is anybody
    std::vector<Weak<NeedProgressGroup>> needs;
    Color builtColor = White, notBuiltColor = White;
    float builtHeight = 372, notBuiltHeight = 176;
    MORE_FIELDS(UIElement, background, plate, securityIcon, titleText, mainState, notBuilt, showButton, amountText,
                curedText, aggressionText, aggressionIndicator, needsRow, nobodyText, needs, builtColor, notBuiltColor,
                builtHeight, notBuiltHeight);
    void Refresh();
    void FixNeeds(std::optional<NeedRates> rates);  // shown in a lesson, whatever the patients feel

private:
    void OnStart() override;
    void OnShow(const std::vector<Ref<SectorController>>& shown) override;
    void OnHide(TransitionMode) override { sectors.clear(); }
    void GoThere();
    std::vector<Ref<SectorController>> sectors;
    std::optional<NeedRates> fixedNeeds;
};

// How near the center is to an outbreak.
class StressLevelView : public Behaviour {
public:
    Weak<Rect> knob;
    Weak<Label> word;
    FIELDS(knob, word);
    void Show(float aggression);  // 0 to 1
};

class RegularPatientsPanel : public UIElement {
public:
    std::vector<Weak<SecurityPanel>> securityPanels;  // for each level
    Weak<StressLevelView> stressLevelView;            // of the angriest sector
    MORE_FIELDS(UIElement, securityPanels, stressLevelView);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode mode) override;
    void Refresh();
};

// How the patients feel, ward by ward, and the special ones who have been here.
class PatientsScreen : public TabbedScreen {
public:
    Weak<Label> bedsText, specialText;
    MORE_FIELDS(TabbedScreen, bedsText, specialText);
    ::UiElementType UiElementType() const override { return ::UiElementType::Patients; }

private:
    void ShowSelf(const UiContext& context, TransitionMode mode) override;
    void ShowBeds();
};
