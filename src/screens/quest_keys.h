#pragma once
#include "core/state_machines/states.h"
#include "engine/base/fields.h"
#include "ui/ui_element.h"

class Button;
class Label;
class TimerText;
class Tween;

// The keys of the game view that lead to the quests and to the pass. Their badges count what can be claimed.

class PeriodicQuestsInvoker : public UIElement {
public:
    Weak<Button> button;
    Weak<SceneObject> icon, notification;
    Weak<Label> amount;     // on the notification
    vec2 startPosition{0};  // of the flight, seen from the key
    float time = 1.6f;      // seconds that it takes
    MORE_FIELDS(UIElement, button, icon, notification, amount, startPosition, time);
    void Unlock();  // from now on the player has it; it flies to its place

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    Ref<Tween> sequence;
};

class BattlePassInvoker : public UIElement {
public:
    Weak<Button> button;
    Weak<TimerText> timerText;
    Weak<SceneObject> notification;
    Weak<Label> amount;
    MORE_FIELDS(UIElement, button, timerText, notification, amount);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void ShowPass();
    Subscriptions untilPassEnds;
};

// Gives the player the quests of the day and the week, and their key.
class PeriodicQuestsUnlockStep : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};
