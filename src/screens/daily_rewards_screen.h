#pragma once
#include "core/localization/localizable_text.h"
#include "economy/daily_rewards.h"
#include "engine/draw/sprite.h"
#include "ui/interface_effects.h"
#include "ui/ui_element.h"

class Button;
class GridBuilder;
class Image;
class Label;
class UiEffect;

// How the rewards look.
struct DailyRewardLook {
    Ref<Sprite> picture;
    Color plate{0};  // behind a card, for its rarity
    LocalizableText title, description;
    FIELDS(picture, plate, title, description);
};
class RewardsViewData : public Asset {
public:
    std::map<DailyRewardType, DailyRewardLook> rewards;
    Color regularBg = White, seventhDayBg = White, finalDayBg = White, todayBg = White, claimedBg = White;
    Color defaultDayTextColor = White, textEpicColor = White;  // the latter on the seventh days
    Color gemsPlate = White;                                   // behind the big picture
    FIELDS(rewards, regularBg, seventhDayBg, finalDayBg, todayBg, claimedBg, defaultDayTextColor, textEpicColor,
           gemsPlate);
};

ENUM(DailyRewardState, Claimed, ReadyToClaim, NotAvailable);
struct DailyRewardData {
    Ref<RewardsViewData> viewData;
    DailyRewardInfo info;
    int day = 1;
    bool isFinal = false;
    DailyRewardState state{};
};

// One day of the calendar.
class DailyRewardPanel : public ElementOf<DailyRewardData> {
public:
    Weak<Image> background, picture, plate;
    Weak<Label> dayText, amountText;
    Weak<SceneObject> claimedMark, frame;
    Weak<UiEffect> filter;
    MORE_FIELDS(UIElement, background, picture, plate, dayText, amountText, claimedMark, frame, filter);

private:
    void OnShow(const DailyRewardData& data) override;
};

// The calendar of gifts, with that of today above it. It cannot be closed before that is taken.
class DailyRewardsScreen : public UIElement, public IBackButtonHandler {
public:
    Ref<RewardsViewData> viewData;
    Weak<GridBuilder> days;
    Weak<Label> dayText, titleText, descriptionText, timeText;
    Weak<Image> picture, plate;
    Weak<Button> claimButton, hideButton;
    Weak<UIElement> gems;     // where they fly
    UiEffectInfo gemsEffect;  // of a gift of gems
    LocalizableText day, today, later;
    MORE_FIELDS(UIElement, viewData, days, dayText, titleText, descriptionText, timeText, picture, plate, claimButton,
                hideButton, gems, gemsEffect, day, today, later);

    ::UiElementType UiElementType() const override { return ::UiElementType::DailyRewards; }
    void OnBackButton() override;

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override { gems->Hide(); }
    void ShowDays();
    void ShowToday();
    void TryClaim();
};
