#pragma once
#include "economy/products.h"
#include "economy/time_skips.h"
#include "ui/ui_element.h"

class Button;
class GemsButton;
class Label;
class PurchaseButton;
class SceneObject;

// What the blocks of the store are filled with. Each panel follows the game while it shows, and is gone once its
// product can't be bought any more. Buying is the button's business.

class GemsPurchasePanel : public UIElement {
public:
    Ref<GemsPurchaseConfig> config;
    Weak<Label> gemsText;
    Weak<PurchaseButton> purchaseButton;
    MORE_FIELDS(UIElement, config, gemsText, purchaseButton);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
};

// ---- managers

class ManagerPurchasePanel : public UIElement {
public:
    Weak<Label> title, effectText;
    Ref<ManagerInApp> config;
    Weak<PurchaseButton> purchaseButton;
    Weak<SceneObject> finalState;  // in place of the button, once he works here
    Weak<Button> infoButton;
    MORE_FIELDS(UIElement, title, effectText, config, purchaseButton, finalState, infoButton);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
};

class ManagersComboPanel : public UIElement {
public:
    Ref<ManagersComboPurchaseConfig> config;
    Weak<PurchaseButton> purchaseButton;
    Weak<Label> fakeProfitText;
    std::vector<Weak<UIElement>> shortDescriptions;  // shown with the product
    MORE_FIELDS(UIElement, config, purchaseButton, fakeProfitText, shortDescriptions);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
};

// What several managers bring together: more hours of the night, or more income.
class ManagerComboDescription : public ElementOf<Ref<ManagersComboPurchaseConfig>> {
public:
    Weak<Label> effect;
    bool isIdle = true;
    MORE_FIELDS(UIElement, effect, isIdle);

private:
    void OnShow(const Ref<ManagersComboPurchaseConfig>& product) override;
};
class GemsShortDescription : public ElementOf<Ref<ManagersComboPurchaseConfig>> {
public:
    Weak<Label> gemsText;
    MORE_FIELDS(UIElement, gemsText);

private:
    void OnShow(const Ref<ManagersComboPurchaseConfig>& product) override;
};

// What those who work here bring.
class FinancialManagersTitle : public UIElement {
public:
    Weak<Label> effect;
    MORE_FIELDS(UIElement, effect);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};
class IdleManagersTitle : public UIElement {
public:
    Weak<Label> effect;
    MORE_FIELDS(UIElement, effect);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};

class NoAdsPurchasePanel : public UIElement {
public:
    Ref<NoAdsPurchaseConfig> config;
    Weak<PurchaseButton> purchaseButton;
    MORE_FIELDS(UIElement, config, purchaseButton);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
};

// ---- for gems

class TimeSkipPanel : public UIElement {
public:
    Ref<BaseTimeSkipConfig> config;
    Weak<Label> title, rewardValue;
    Weak<GemsButton> gemsButton;
    MORE_FIELDS(UIElement, config, title, rewardValue, gemsButton);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void Refresh();
};

// All of them; none in an event.
class TimeSkipPanels : public UIElement {
public:
    std::vector<Weak<TimeSkipPanel>> panels;
    MORE_FIELDS(UIElement, panels);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
};

class ChestPurchasePanel : public UIElement {
public:
    Ref<ChestConfig> chestConfig;
    Weak<Label> titleText;
    Weak<GemsButton> gemsButton;
    MORE_FIELDS(UIElement, chestConfig, titleText, gemsButton);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
};

// The chests, once the player has a collection.
class StoreChestsPanel : public UIElement {
public:
    std::vector<Weak<ChestPurchasePanel>> regularChests;
    MORE_FIELDS(UIElement, regularChests);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
};
class StoreChestsTab : public UIElement {
public:
    Weak<Button> button;
    Weak<SceneObject> unlockedState, lockedState;
    MORE_FIELDS(UIElement, button, unlockedState, lockedState);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};
