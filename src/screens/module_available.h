#pragma once
#include "core/localization/localizable_text.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class BlockedPanel;
class GemsButton;
struct GemsQuestion;
class Label;
class Material;
class ModuleController;
class NotEnoughGroup;
class PriceButton;
class ProgressBar;
class ResourceButton;
class StatDefinitionGroup;
class StatInfoGroup;
class TapGuard;

// Builds a room: says what it gives and costs, then how long it still takes. Closes when it is built.
class ModuleAvailableScreen : public UiElementsRoot {
public:
    Ref<Material> previewMaterial, equipmentMaterial;
    Ref<Template> outline;  // of one unit; stretched around the ground of the room to come
    Weak<Label> moduleName, description;
    SpriteLoader picture;
    Weak<::NotEnoughGroup> notEnoughGroup;
    Weak<::BlockedPanel> blockedPanel;
    Weak<StatInfoGroup> energy, water, time;
    Weak<Label> energyLeft, waterLeft;
    Weak<StatDefinitionGroup> primaryStat, secondaryStat;
    Weak<PriceButton> cashButton;
    Weak<::GemsButton> gemsButton;
    LocalizableText buildText, speedUpText;
    Weak<Label> gemsButtonText, timerTMP, buildersCountTMP, shared;
    Weak<ProgressBar> constructionProgress;
    Weak<SceneObject> timeLeftPanel, requirementsPanel;
    Weak<TapGuard> guard;  // of the buttons
    MORE_FIELDS(UiElementsRoot, previewMaterial, equipmentMaterial, outline, moduleName, description, picture,
                notEnoughGroup, blockedPanel, energy, water, time, energyLeft, waterLeft, primaryStat, secondaryStat,
                cashButton, gemsButton, buildText, speedUpText, gemsButtonText, timerTMP, buildersCountTMP, shared,
                constructionProgress, timeLeftPanel, requirementsPanel, guard);

    ::UiElementType UiElementType() const override { return ::UiElementType::ModuleAvailableOrUnderConstruction; }
    bool CanShow(const UiContext& context) const override;
    Ref<ModuleController> Module() const { return module; }

private:
    void ShowSelf(const UiContext& context, TransitionMode) override;
    void HideSelf(TransitionMode) override;
    void ShowRoom();
    void ShowPreview();
    void HidePreview();
    void ShowAvailable();
    void ShowConstructing(bool wasPlot);
    void ShowWork();
    void ShowTimeLeft();
    GemsQuestion FinishQuestion() const;
    void CheckRequirements(ResourceButton& build, bool isBlocked);
    ResourceButton& ShowPrice();

    Ref<ModuleController> module;
    Weak<SceneObject> shownOutline;
    int shownBuilders = -1;
    Subscription click;     // of the one button that means something now
    Subscription blocking;  // the room that comes first may be finished meanwhile
};
