#pragma once
#include "progression/tutorial_objects.h"
#include "ui/interface_effects.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class Button;
class CountingNumber;
class Label;
class ProgressBar;
class ResourceModuleController;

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

// How many patients have been cured here, of those who open the next center or bring the next reward.
class CuredProgressNumericPanel : public UIElement {
public:
    Weak<CountingNumber> curedActualText;
    Weak<Label> curedTargetText;  // until it is reached
    Weak<ProgressBar> progressBar;
    MORE_FIELDS(UIElement, curedActualText, curedTargetText, progressBar);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};

// The clock of the center. Its bar is the hour that passes; when it is full, the income comes.
class CenterTimePanel : public UIElement {
public:
    Weak<Label> timeText;
    SpriteLoader phaseIcon;  // of what the patients do now
    Weak<ProgressBar> hour;
    UiEffectInfo income;  // played by every hour that pays
    MORE_FIELDS(UIElement, timeText, phaseIcon, hour, income);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void ShowTime();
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

// Celebrates over the whole window what is worth it.
class EffectReactors : public UIElement {
public:
    UiEffectInfo adViewed, relocation, centerUnlocked;
    MORE_FIELDS(UIElement, adViewed, relocation, centerUnlocked);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};
