#pragma once
#include <map>

#include "engine/content/content.h"
#include "screens/event_screen.h"
#include "screens/tutorial_character.h"
#include "ui/interface_effects.h"
#include "ui/sprite_loader.h"

class CardPanel;
class ChestPicture;
class Label;
class ProgressBar;
class ScrollView;
class UiEffect;

enum class RewardStatus { Unavailable, Available, Claimed };

// One stop of the road: what it gives, and how many cures it takes. It has what its kind of reward needs.
class Event_1RewardPanel : public Behaviour {
public:
    Weak<Label> rewardValueText, curedValueText;
    Weak<SceneObject> unavailableState, availableState, claimedState, claimedEffect;
    Weak<UiEffect> filter;  // takes the colour from what is claimed
    Weak<ChestPicture> chest;
    Weak<CardPanel> card;
    SpriteLoader skinPicture;
    FIELDS(rewardValueText, curedValueText, unavailableState, availableState, claimedState, claimedEffect, filter,
           chest, card, skinPicture);
    void Show(const EventGoal& goal, const Ref<Card>& cardOfEvent);
    void SetRewardStatus(RewardStatus status);
    void FireClaimedEffect();
};

// The rewards of an event along a bar, and one button that takes the next of them.
class Event_1Roadmap : public ElementOf<EventScreenData> {
public:
    float rewardPanelWidth = 0, rewardPanelsSpacing = 0;  // as they lie in their row
    Weak<Label> currentCuredText;
    Weak<::Button> claimButton;
    Weak<ProgressBar> progressBar;  // ends below the middle of the last one
    Weak<SceneObject> rewardPanelsRoot;
    Weak<ScrollView> rewardPanelsScrollRect;
    std::map<EventRewardType, TemplateOf<Event_1RewardPanel>> rewards;
    std::optional<Color> curedColor, waitingColor;  // on light ground: of the numbers, and behind what waits
    MORE_FIELDS(UIElement, rewardPanelWidth, rewardPanelsSpacing, currentCuredText, claimButton, progressBar,
                rewardPanelsRoot, rewardPanelsScrollRect, rewards, curedColor, waitingColor);

    // How far along the bar so many points are, from 0 to 1. Each stop is as far from the next, whatever it takes.
    static float Progress(const std::vector<EventGoal>& goals, int cured);

private:
    void OnShow(const EventScreenData& shown) override;
    void MakePanels(const Ref<Card>& cardOfEvent);
    float LastClaimedPosition() const;  // of the scroll view
    void Celebrate();
    void UpdateInfo();
    Weak<BaseEventController> event;
    std::vector<Weak<Event_1RewardPanel>> rewardPanels;  // by goal
};

// An event is over. Whatever has been reached is claimed first: until then that button lies on the other.
class Event_1ClaimPopup : public EventElements {
public:
    Weak<::Button> claimButton, continueButton;
    Weak<TutorialCharacter> chief, rick;  // who speaks for the first event, and for others
    Character pose{}, rickPose{};
    Weak<Label> line;
    LocalizableText loot, rickLoot;  // instead of the line, when "[amount]" gems still come home,
    UiEffectInfo paid;               // as they do with the second button
    MORE_FIELDS(EventElements, claimButton, continueButton, chief, rick, pose, rickPose, line, loot, rickLoot, paid);

private:
    void ShowSelf(const EventScreenData& shown) override;
    void HideSelf(TransitionMode) override;
    Weak<BaseEventController> event;
};
