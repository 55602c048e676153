#pragma once
#include <optional>

#include "app/localization/localizable_text.h"
#include "engine/flow/fwd.h"
#include "modules/facility.h"
#include "ui/ui_element.h"

class GemsButton;
class Image;
class Label;
class NotEnoughGroup;
class PriceButton;
class ResourceButton;
class StatInfoGroup;

// While a lesson runs: only this equipment can be raised.
struct ModuleScreenRestrictionMode {
    std::vector<FacilityType> allowedFacilitiesToUpgrade;
    FIELDS(allowedFacilitiesToUpgrade);
};

// One piece of equipment: what it does, what its next level changes, and the button that buys it. A purchase is
// reported upwards by a child click.
class FacilityPanel : public UIElement {
public:
    Weak<Image> picture;
    Weak<Label> facilityName, description, levelText;
    std::vector<Weak<StatInfoGroup>> statInfos;
    Weak<SceneObject> additionalEffect;
    Weak<Label> additionalEffectText;
    LocalizableText areaEffectText;  // serves everybody in the room
    Weak<::NotEnoughGroup> notEnoughGroup;
    Weak<PriceButton> upgradeButton;
    Weak<::GemsButton> gemsButton;
    Weak<Label> buttonText, gemsButtonText;
    Weak<SceneObject> nextButton;  // instead of them at the highest level
    LocalizableText build, upgrade;
    MORE_FIELDS(UIElement, picture, facilityName, description, levelText, statInfos, additionalEffect,
                additionalEffectText, areaEffectText, notEnoughGroup, upgradeButton, gemsButton, buttonText,
                gemsButtonText, nextButton, build, upgrade);

    void Restrict(ModuleScreenRestrictionMode mode);  // until hidden
    bool CanShow(const UiContext& context) const override;

private:
    void OnShow(const UiContext& context, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void ShowWhatItIs();
    void ShowStats(std::vector<StatInfo> stats);
    void ShowNextLevel();
    ResourceButton& Button() const;
    void CheckUpgradeButtonRestriction();
    bool IsAllowed(FacilityType type) const;
    Task<> UpgradeFacility();

    std::optional<ModuleScreenRestrictionMode> restrictionMode;
    Ref<IFacility> facility;
};
