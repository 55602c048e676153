#pragma once
#include "modules/facility.h"
#include "modules/module_controller.h"
#include "ui/child_click.h"
#include "ui/screen_buttons.h"
#include "ui/ui_element.h"

class FacilitiesModuleController;
class FacilityBehaviour;
class FacilityCollectionPanel;
class FacilityMiniPanel;
class FacilityPanel;
class Label;
class Material;
class ModuleInfoPanel;
class ProgressBar;
class StatInfoGroup;
class TapGuard;
struct ModuleScreenRestrictionMode;

// Names the room, and says what it earns and takes, and how the chosen equipment would change that.
class ModuleHeaderPanel : public Behaviour {
public:
    Weak<Label> moduleName;
    Weak<StatInfoGroup> incomeGroup, energyGroup, waterGroup;
    Weak<SceneObject> uses;  // before those two, where they could be taken for what the room makes
    FIELDS(moduleName, incomeGroup, energyGroup, waterGroup, uses);
    void Show(const FacilitiesModuleController& module, const IFacility* facility);  // none: nothing is about to change

private:
    static void SetGroup(float current, const IFacility* facility, Stat stat, StatInfoGroup& group);
};

// A built room: its equipment, one piece after the other, and the way to the rooms beside it.
class ModuleBuiltScreen : public UiElementsRoot,
                          public IEquipmentScreen,
                          public IChildClickHandler<FacilityPanel>,
                          public IChildClickHandler<FacilityMiniPanel>,
                          public IChildClickHandler<ChildButton>,
                          public IBackButtonHandler {
public:
    ::UiElementType elementType = ::UiElementType::ModuleBuiltGeneric;
    Weak<ModuleHeaderPanel> moduleHeaderPanel;
    Weak<::FacilityPanel> facilityPanel;
    Weak<FacilityCollectionPanel> facilityCollectionPanel;
    Weak<ProgressBar> facilitiesProgress;
    Weak<Label> facilitiesProgressText;
    Weak<SceneObject> allDone;  // instead, when there is nothing left to raise
    Ref<Material> buildMaterial, selectedMaterial;
    Ref<Template> frame;  // of one unit; stretched around what is chosen
    Weak<Button> previousButton, nextButton, info_button, close_info_button;
    Weak<SceneObject> normalState;
    Weak<ModuleInfoPanel> infoStatePanel;
    Weak<TapGuard> guard;  // of the buttons
    MORE_FIELDS(UiElementsRoot, elementType, moduleHeaderPanel, facilityPanel, facilityCollectionPanel,
                facilitiesProgress, facilitiesProgressText, allDone, buildMaterial, selectedMaterial, frame,
                previousButton, nextButton, info_button, close_info_button, normalState, infoStatePanel, guard);

    ::UiElementType UiElementType() const override { return elementType; }
    bool CanShow(const UiContext& context) const override;
    Ref<FacilitiesModuleController> Module() const { return module; }
    void Select(int index) override;
    void Restrict(ModuleScreenRestrictionMode mode);
    void TryGoToAnotherModule(bool next);

    void OnChildClick(::FacilityPanel&) override;         // something was bought, or can be bought again
    void OnChildClick(FacilityMiniPanel& tile) override;  // was chosen
    void OnChildClick(ChildButton&) override;             // the next piece, round and round
    void OnBackButton() override;                         // from what is said about the room to its equipment first

private:
    void OnStart() override;
    void ShowSelf(const UiContext& context, TransitionMode) override;
    void HideSelf(TransitionMode) override;
    void ShowPanels();
    void ShowProgress();
    void SetInfoState(bool on);
    void Highlight(bool on);
    void ShowFrame(const FacilityBehaviour& facility);  // around all that stands there

    Ref<FacilitiesModuleController> module;
    Ref<IFacility> selected;
    int selectedIndex = 0;
    Weak<SceneObject> shownFrame;
};
