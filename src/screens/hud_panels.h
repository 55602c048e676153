#pragma once
#include "agents/schedule.h"
#include "progression/tutorial_objects.h"
#include "ui/interface_effects.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class Button;
class CountingNumber;
class Label;
class ProgressBar;
class ResourceModuleController;
class Tween;
class TweenConstructorBehaviour;

// The cash of the center the player is in, and what comes when the clock strikes the next hour.
class MoneyPanel : public UIElement {
public:
    Weak<CountingNumber> money;
    Weak<Label> balanceText;  // none: where one only spends
    Color gainColor = White, lossColor = White;
    MORE_FIELDS(UIElement, money, balanceText, gainColor, lossColor);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void ShowBalance();
};

class GemsPanel : public UIElement {
public:
    Weak<CountingNumber> gems;
    MORE_FIELDS(UIElement, gems);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};

// The key of the cards. From the first lesson on it is there, locked until the lesson about it.
class CollectorInvoker : public UIElement {
public:
    Weak<Button> button;
    Weak<SceneObject> normalState, lockedState;
    MORE_FIELDS(UIElement, button, normalState, lockedState);
    void ForceUnlock();

private:
    void OnShow(const UiContext& context, TransitionMode) override;
    void SetUnlocked(bool isUnlocked);
};

// How much of the way to the next center the patients cured here have made.
class CuredProgressPanel : public UIElement {
public:
    Weak<Label> progress;  // in percent
    Weak<ProgressBar> progressBar;
    MORE_FIELDS(UIElement, progress, progressBar);

protected:
    void OnShow(const UiContext&, TransitionMode) override;
    virtual void ShowCured(int cured, int target);
};

// The same, with their number.
class CuredProgressNumericPanel : public CuredProgressPanel {
public:
    Weak<CountingNumber> curedActualText;
    Weak<Label> curedTargetText;  // until it is reached
    Weak<SceneObject> soFar;      // instead of a way, where none leads on
    MORE_FIELDS(CuredProgressPanel, curedActualText, curedTargetText, soFar);

private:
    void OnShow(const UiContext& context, TransitionMode mode) override;
    void ShowCured(int cured, int target) override;
};

// The clock of the center, and what its patients do now. The bar is how much of that has passed.
class CenterTimePanel : public UIElement {
public:
    Weak<Label> timeText;
    SpriteLoader phaseIcon;
    Weak<ProgressBar> phaseProgress;
    UiEffectInfo income;  // played by every hour that pays
    MORE_FIELDS(UIElement, timeText, phaseIcon, phaseProgress, income);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void ShowTime();
    std::optional<SchedulePhaseInfo> activePhaseInfo;  // none in the rest between two
};

// Keeps a text true that says what is left of energy or water. With little left it has the other colour.
void FollowSupply(Subscriptions& until, const Ref<ResourceModuleController>& source, const Weak<Label>& text,
                  Color color, Color shortColor);

// What is left of energy and water; a tap leads to where more comes from.
class SuppliesPanel : public UIElement {
public:
    Weak<Label> energy, water;
    Weak<Button> energyPlusButton, waterPlusButton;
    Color color = White, shortColor = White;  // with little left
    MORE_FIELDS(UIElement, energy, water, energyPlusButton, waterPlusButton, color, shortColor);

    Observable<> ButtonClick() const;  // on either
    bool IsTutorialMode() const { return isTutorialMode; }
    void SetTutorialMode(bool on) { isTutorialMode = on; }  // the buttons open nothing

private:
    void OnShow(const UiContext&, TransitionMode) override;
    bool isTutorialMode = false;
};

// Its hand shows which of the two runs out.
class SuppliesTutorialObject : public PointerTutorialObject {
public:
    Weak<SceneObject> energy, water;
    MORE_FIELDS(PointerTutorialObject, energy, water);
    void EnableObject(int context) override;
};

// A badge that says there is news: plays the animation beside it for as long as it stands there.
class GameViewNotificationElement : public Behaviour {
public:
    Weak<TweenConstructorBehaviour> tweenConstructor;
    FIELDS(tweenConstructor);

private:
    void OnEnable() override;
    void OnDisable() override;
    Tween& Animation() const;
};

// Celebrates over the whole window what is worth it.
class EffectReactors : public UIElement {
public:
    UiEffectInfo adViewed, relocation, centerUnlocked;
    MORE_FIELDS(UIElement, adViewed, relocation, centerUnlocked);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};
