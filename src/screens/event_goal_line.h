#pragma once
#include "core/localization/localizable_text.h"
#include "events/event_settings.h"
#include "ui/interface_effects.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class Button;
class Label;
class ProgressBar;

// In the hospital of an event, where others have the line of their contract: the next reward of the road, how near it
// is, and what to do about it. A tap beside its button opens the road.
class EventGoalLine : public UIElement {
public:
    SpriteLoader picture;
    std::map<EventRewardType, SpriteSource> pictures;
    Weak<Label> amountText, goalText, adviceText;  // the first: of gems or cards
    Weak<ProgressBar> progressBar;
    Weak<Button> roadButton, adviceButton, claimButton;
    UiEffectInfo gemsEffect;
    LocalizableText missing, reached, claim, roadIsDone, nothingToDo;  // "[amount]" of points
    LocalizableText tip;                                               // "[Thing]" to do
    MORE_FIELDS(UIElement, picture, pictures, amountText, goalText, adviceText, progressBar, roadButton, adviceButton,
                claimButton, gemsEffect, missing, reached, claim, roadIsDone, nothingToDo, tip);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void WatchAdvice();
    void Claim();
    void Fill();
    void ShowReward(const EventGoal& goal);
    Ref<Quest> BestAdvice() const;

    Weak<BaseEventController> event;
    std::vector<Ref<Quest>> advice;
    Ref<Quest> shown;  // none: nothing is left to do
};
