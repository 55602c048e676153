#pragma once
#include <optional>

#include "core/localization/localizable_text.h"
#include "engine/flow/fwd.h"
#include "modules/facility.h"
#include "ui/ui_element.h"

class FacilitiesModuleController;
class GemsButton;
class Image;
class Label;
class NotEnoughGroup;
class PriceButton;
class ProgressBar;
class ResourceButton;
class StatInfoGroup;

// While a lesson runs: only this equipment can be raised.
struct ModuleScreenRestrictionMode {
    std::vector<FacilityType> allowedFacilitiesToUpgrade;
    FIELDS(allowedFacilitiesToUpgrade);
};

// What a ward earns an hour with all its beds taken, where each patient pays so much for its equipment: as the balance
// counts it without a guest of honour, who soon leaves.
float IncomeOfWard(float ofOnePatient);

bool IsDone(const IFacility& piece);  // its next level can't be bought: there is none, or not now

// One piece of equipment: what it does, what its next level changes, and the button that buys it. A child click
// says that one was bought, or can be bought again.
class FacilityPanel : public UIElement {
public:
    Weak<Image> picture;
    Weak<Label> facilityName, description, levelText;
    std::vector<Weak<StatInfoGroup>> statInfos;
    Weak<SceneObject> additionalEffect;
    Weak<Label> additionalEffectText;
    LocalizableText areaEffectText, improves;  // everybody in the room, or another piece
    Weak<SceneObject> nextModel;               // of a tool in a workshop: how far it is,
    Weak<ProgressBar> modelProgress;
    Weak<Label> modelGain;  // and how much more it will earn
    Weak<::NotEnoughGroup> notEnoughGroup;
    Weak<PriceButton> upgradeButton;
    Weak<::GemsButton> gemsButton;
    Weak<Label> buttonText, gemsButtonText;
    Weak<SceneObject> nextButton;  // instead of them at the highest level
    Weak<Label> nextText;
    Weak<SceneObject> spare;  // fills up to the tallest piece
    LocalizableText build, upgrade, next, finished;
    MORE_FIELDS(UIElement, picture, facilityName, description, levelText, statInfos, additionalEffect,
                additionalEffectText, areaEffectText, improves, nextModel, modelProgress, modelGain, notEnoughGroup,
                upgradeButton, gemsButton, buttonText, gemsButtonText, nextButton, nextText, spare, build, upgrade,
                next, finished);

    void Restrict(ModuleScreenRestrictionMode mode);     // until hidden
    void FitTo(const FacilitiesModuleController& room);  // at least as high as its tallest piece needs
    bool CanShow(const UiContext& context) const override;

private:
    void OnShow(const UiContext& context, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void ShowWhatItIs();
    void ShowStats();
    void ShowNextModel();
    void ShowPrice();
    float HeightOf(const IFacility& piece) const;
    void FillUp();
    ResourceButton& Button() const;
    void CheckUpgradeButtonRestriction();
    bool IsAllowed(FacilityType type) const;
    Task<> UpgradeFacility();

    std::optional<ModuleScreenRestrictionMode> restrictionMode;
    Ref<IFacility> facility;
    float tallest = 0;  // of all rooms since it opened: the arrows stay under the finger
};
