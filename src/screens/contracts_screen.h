/*
 * Declares the contract screen, its three alternative panels and the reward panel that two of them
 * share. The screen owns the choice between the panels and hands each the contract to draw; the
 * panels look up no contract of their own. Only the completed panel acts on the contract, by
 * claiming it.
 */
#pragma once
#include "screens/quest_panel.h"
#include "ui/sprite_loader.h"

class StatInfoGroup;

// What a contract pays for all of its quests together.
class ContractRewardPanel : public ElementOf<Ref<Contract>> {
public:
    Weak<StatInfoGroup> cashOneTime, cashPerHour, gemsOneTime, cured;
    // Takes "[amount]"; the plus sign is put in front by the code.
    LocalizableText eachHour;
    MORE_FIELDS(UIElement, cashOneTime, cashPerHour, gemsOneTime, cured, eachHour);

private:
    void OnShow(const Ref<Contract>& contract) override;
};

class ContractInProgressPanel : public ElementOf<Ref<Contract>> {
public:
    SpriteLoader picture;
    Weak<Label> titleText, descriptionText, progressText;
    // Takes "[amount]" for the quests done and "[limit]" for all of them.
    LocalizableText progress;
    Weak<ProgressBar> progressBar;
    Weak<ContractRewardPanel> rewardPanel;
    Weak<SceneObject> questPanelsRoot;
    TemplateOf<QuestPanel> questPanelTemplate;
    MORE_FIELDS(UIElement, picture, titleText, descriptionText, progressText, progress, progressBar, rewardPanel,
                questPanelsRoot, questPanelTemplate);

private:
    void OnShow(const Ref<Contract>& contract) override;
    void OnHide(TransitionMode mode) override;
    // Filled on showing and kept so that OnHide can hide each panel.
    std::vector<Weak<QuestPanel>> questPanels;
};

class ContractCompletedPanel : public ElementOf<Ref<Contract>> {
public:
    SpriteLoader picture;
    Weak<Label> titleText, descriptionText;
    std::vector<LocalizableText> thanks;  // one after the other
    Weak<ContractRewardPanel> rewardPanel;
    Weak<Button> claimButton;
    // Each plays on claiming only if the contract has that kind of reward.
    UiEffectInfo cashOneTime, cashPerHour, gems, cured;
    MORE_FIELDS(UIElement, picture, titleText, descriptionText, thanks, rewardPanel, claimButton, cashOneTime,
                cashPerHour, gems, cured);

private:
    void OnShow(const Ref<Contract>& contract) override;
    void OnHide(TransitionMode mode) override;
    void Claim(Contract& contract);
};

// Its content is fixed, so there is nothing to fill in when it shows.
class NoContractPanel : public UIElement {
    void OnShow(const UiContext&, TransitionMode) override {}
};

// The active contract: its quests, or its reward when they are all done.
class ContractsScreen : public GenericUIScreen, public IChildClickHandler<QuestPanel> {
public:
    Weak<Label> numberText;
    // Takes "[center]" and "[amount]", the contract's number; without a contract the center's
    // title stands alone.
    LocalizableText number;
    Weak<ContractInProgressPanel> contractInProgress;
    Weak<ContractCompletedPanel> contractCompleted;
    Weak<NoContractPanel> noContract;
    MORE_FIELDS(GenericUIScreen, numberText, number, contractInProgress, contractCompleted, noContract);

    ::UiElementType UiElementType() const override { return ::UiElementType::Contracts; }
    void OnChildClick(QuestPanel& panel) override;  // "Show me"

private:
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode mode) override;
    void Watch(const Ref<Contract>& contract);
    void ShowSoon(const Ref<Contract>& contract);
    void ShowPanel(const Ref<Contract>& contract);
    // Kept apart from untilPurge because they are replaced while the screen is open; HideSelf ends
    // both.
    Subscription contractStateSub, later;
};
