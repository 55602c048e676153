#pragma once
#include "progression/battle_pass.h"
#include "ui/interface_effects.h"
#include "ui/layout_elements.h"

class ProgressBar;
class SkinSwitcher;

// A reward of a ladder, for the tile that shows it.
struct BattlePassRewardPanelContext {
    enum Skin { OutOfReach, Claimed, Ready };
    Ref<Utilities::BattlePassController> controller;
    Ref<Utilities::BattlePassRewardEntry> entry;

    static std::vector<BattlePassRewardPanelContext> AllOf(const Ref<Utilities::BattlePassController>& ladder);
    Skin CurrentSkin() const;
};

// How far the points of a ladder are from the step before to this one.
struct BattlePassStep {
    BattlePassStep(const Utilities::BattlePassController& ladder, int index);
    int gained, wanted;
    bool isReached;
    float Progress() const;  // 0 to 1
};

class BattlePassRewardPanel : public ElementOf<BattlePassRewardPanelContext> {
public:
    Weak<SkinSwitcher> skinSwitcher;
    Weak<Button> claimButton;
    Weak<UIElement> itemPanel, itemOpenedPanel;  // the second for a container that was taken
    Weak<Label> points, amount;                  // to reach, and of the reward
    UiEffectInfo skinableBattlePassEffect;       // when it held points for the pass of the month
    MORE_FIELDS(UIElement, skinSwitcher, claimButton, itemPanel, itemOpenedPanel, points, amount,
                skinableBattlePassEffect);

private:
    void OnShow(const BattlePassRewardPanelContext& shown) override;
    void OnHide(TransitionMode) override;
    void Claim();
    void Refresh();
    BattlePassRewardPanelContext context;
};
class BattlePassRewardPanelLayout : public PanelsLayoutElement<BattlePassRewardPanel, BattlePassRewardPanelContext> {};

// A short ladder: its points, and at each step a reward.
class BattlePassPanel : public ElementOf<Ref<Utilities::BattlePassController>> {
public:
    Weak<Label> points;
    std::vector<Weak<ProgressBar>> progressBars;  // one for each step
    Weak<BattlePassRewardPanelLayout> rewardsLayout;
    MORE_FIELDS(UIElement, points, progressBars, rewardsLayout);

private:
    void OnShow(const Ref<Utilities::BattlePassController>& ladder) override;
    void OnHide(TransitionMode) override;
    void CountTo(int value);
    void ShowPoints(int value);
    int currentPoints = 0, pointsToShow = 0;
    Subscription counting;
};
