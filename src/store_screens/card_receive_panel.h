#pragma once
#include "collection/chest_opening.h"
#include "store_screens/card_panel.h"
#include "ui/tween_constructor.h"

// A card that has just been won: it comes in as it was, and what was won fills its bar, level by level.
class CardReceivePanel : public ElementOf<ShardResult> {
public:
    Weak<CardPanel> card;
    Weak<SceneObject> newLabel;       // on a card that the player did not have
    Weak<SceneObject> levelLabel;     // on any other one that rises
    Weak<Label> effectText;           // what the card is good for now
    float levelProgressDuration = 1;  // of each bar that fills, in seconds
    TweenConstructor levelUpTween;    // between two of them
    MORE_FIELDS(UIElement, card, newLabel, levelLabel, effectText, levelProgressDuration, levelUpTween);

    void PlayLevelProgress(std::function<void()> completed);
    void ForceCompleteLevelProgress();  // at once, without a word
    void PlayLevelUpSound();
    CALLS(PlayLevelUpSound);

private:
    void OnShow(const ShardResult& shown) override;
    void OnHide(TransitionMode) override;
    void EndTween();
    ShardResult result;
    Ref<Sequence> tween;
};
