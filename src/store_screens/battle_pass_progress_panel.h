#pragma once
#include "progression/skinable_battle_pass.h"
#include "ui/ui_element.h"

class CanvasGroup;
class Label;
class ProgressBar;
class Sequence;
class Tween;

// Appears on the game view whenever points for the pass of the month were won, counts them up, and goes again. Those
// that were won under another screen come when that has gone.
class BattlePassProgressPanel : public UIElement {
public:
    Weak<CanvasGroup> canvasGroup;
    Weak<ProgressBar> progressBar;
    Weak<Label> points, progressionLevel;
    float animationTime = 1;  // seconds for all points together
    Weak<SceneObject> shine;  // while a level is reached
    MORE_FIELDS(UIElement, canvasGroup, progressBar, points, progressionLevel, animationTime, shine);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void Add(const Utilities::SkinableBattlePassProgressMessage& gain);
    void Count(const Utilities::SkinableBattlePassProgressMessage& gain);
    void Celebrate(Sequence& counting, int level, float step);
    void ShowLevel(int level);
    void ShowPoints(int gained, int wanted);  // within the level
    Ref<Tween> sequence;
    std::optional<Utilities::SkinableBattlePassProgressMessage> unseen;
    Subscription untilSeen;
};
