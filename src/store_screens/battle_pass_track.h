#pragma once
#include "store_screens/battle_pass_panel.h"

// Both tracks of the pass of the month, level by level.

// A reward of the track for all.
class BattlePassTrackRewardPanel : public ElementOf<BattlePassRewardPanelContext> {
public:
    Weak<SkinSwitcher> skinSwitcher;  // as `BattlePassRewardPanelContext` counts them
    Weak<Button> claimButton;
    Weak<UIElement> itemPanel;
    Weak<Label> amount;  // where the button stands otherwise
    MORE_FIELDS(UIElement, skinSwitcher, claimButton, itemPanel, amount);

protected:
    void OnShow(const BattlePassRewardPanelContext& shown) override;

private:
    void OnHide(TransitionMode) override;
    void Refresh();
    BattlePassRewardPanelContext context;
    BattlePassRewardPanelContext::Skin skin{};
};
class BattlePassTrackRewardPanelLayout
    : public PanelsLayoutElement<BattlePassTrackRewardPanel, BattlePassRewardPanelContext> {};

// One of the premium track.
class BattlePassTrackRewardVipPanel : public BattlePassTrackRewardPanel {
public:
    Weak<SceneObject> lockGo;
    MORE_FIELDS(BattlePassTrackRewardPanel, lockGo);

private:
    void OnShow(const BattlePassRewardPanelContext& shown) override;
};

struct BattlePassTrackNumberContext {
    int number = 1;
    bool opened = false;
};
class BattlePassTrackNumber : public ElementOf<BattlePassTrackNumberContext> {
public:
    enum Skin { Closed, Opened, OpenedWithPremium };
    Weak<Label> number;
    Weak<SkinSwitcher> skinSwitcher;
    MORE_FIELDS(UIElement, number, skinSwitcher);

private:
    void OnShow(const BattlePassTrackNumberContext& context) override;
};

// Marks a level while it is the present one.
class BattlePassTrackItem : public UIElement {
public:
    int index = 0;
    Weak<SkinSwitcher> skin;
    MORE_FIELDS(UIElement, index, skin);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void Refresh();
};

// Only for a pass that runs.
class BattlePassTrackPanel : public UIElement {
public:
    std::vector<Weak<ProgressBar>> progressBars;  // of each level
    std::vector<Weak<BattlePassTrackNumber>> trackNumbers;
    std::vector<Weak<BattlePassTrackItem>> trackItems;
    Weak<BattlePassTrackRewardPanelLayout> simpleRewardsLayout, vipRewardsLayout;
    MORE_FIELDS(UIElement, progressBars, trackNumbers, trackItems, simpleRewardsLayout, vipRewardsLayout);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void ShowLevels();
};
