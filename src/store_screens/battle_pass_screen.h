#pragma once
#include "core/localization/localizable_text.h"
#include "store_screens/battle_pass_track.h"

class ScrollView;
class TimerText;

// The level of a pass, and how far the next one is.
class BattlePassPointsElement : public ElementOf<Ref<Utilities::BattlePassController>> {
public:
    enum Skin { Plain = 0, Premium = 1, TenthLevel = 2 };  // together
    Weak<Label> points, progressionLevel, title;
    LocalizableText level;  // of the title
    Weak<ProgressBar> progressBar;
    Weak<SkinSwitcher> skinSwitcher;
    MORE_FIELDS(UIElement, points, progressionLevel, title, level, progressBar, skinSwitcher);

private:
    void OnShow(const Ref<Utilities::BattlePassController>& ladder) override;
};

// The pass of the month. It closes when the pass ends.
class BattlePassScreen : public GenericUIScreen {
public:
    Weak<BattlePassPointsElement> battlePassPointsElement;
    Weak<BattlePassTrackPanel> battlePassTrackPanel;
    Weak<ScrollView> list;  // of the track: it opens at what waits, else at the present level
    Weak<TimerText> timer;
    Weak<Button> offerButton;
    Weak<SkinSwitcher> skinSwitcher;  // without premium, with it
    MORE_FIELDS(GenericUIScreen, battlePassPointsElement, battlePassTrackPanel, list, timer, offerButton, skinSwitcher);

    ::UiElementType UiElementType() const override { return ::UiElementType::BattlePassScreen; }

private:
    void ShowSelf(const UiContext&, TransitionMode) override;
    void HideSelf(TransitionMode) override;
};
