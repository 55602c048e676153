#pragma once
#include "economy/products.h"
#include "economy/time_skips.h"
#include "store_screens/carousel_items.h"
#include "ui/interface_effects.h"
#include "ui/ui_manager.h"

class Button;
class ChestPicture;
class GemsButton;
class Label;
class PurchaseButton;
class SceneObject;
class SkinSwitcher;
class TimerText;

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

// In the store it names its manager, elsewhere it is shown with him.
class ManagerPurchasePanel : public UIElement {
public:
    Weak<Label> title, effectText;
    Ref<ManagerInApp> config;
    Weak<PurchaseButton> purchaseButton;
    Weak<SceneObject> finalState;  // in place of the button, once he works here
    Weak<Button> infoButton;       // may be none
    MORE_FIELDS(UIElement, title, effectText, config, purchaseButton, finalState, infoButton);

protected:
    void OnShow(const UiContext& context, TransitionMode) override;
    void OnHide(TransitionMode) override;
};
class ManagerScreen : public ManagerPurchasePanel {
public:
    Weak<Label> descriptionText, managerTypeText, noteText;
    SpriteLoader picture;
    MORE_FIELDS(ManagerPurchasePanel, descriptionText, managerTypeText, noteText, picture);
    ::UiElementType UiElementType() const override { return ::UiElementType::ManagerScreen; }

private:
    void OnShow(const UiContext& context, TransitionMode mode) override;
    void OnHide(TransitionMode mode) override;
};

// Several managers for one price. In the store it names its product, as a page of the carousel it is shown with it.
class ManagersComboPanel : public UIElement {
public:
    Ref<ManagersComboPurchaseConfig> config;
    Weak<Label> title;
    SpriteLoader picture;
    Weak<PurchaseButton> purchaseButton;
    Weak<FakeValuePanel> fakeProfit;
    std::vector<Weak<UIElement>> shortDescriptions;  // shown with the product
    Weak<SceneObject> noAds;                         // the line about them
    Weak<Button> infoButton;
    MORE_FIELDS(UIElement, config, title, picture, purchaseButton, fakeProfit, shortDescriptions, noAds, infoButton);

private:
    void OnShow(const UiContext& context, TransitionMode) override;
    void OnHide(TransitionMode) override;
};

// What several managers bring together: more hours of the night, or more income.
class ManagerComboDescription : public ElementOf<Ref<ManagersComboPurchaseConfig>> {
public:
    Weak<Label> effect;
    SpriteLoader icon;  // the last of them
    bool isIdle = true;
    MORE_FIELDS(UIElement, effect, icon, isIdle);

private:
    void OnShow(const Ref<ManagersComboPurchaseConfig>& product) override;
    std::string Effect(const ManagersComboPurchaseConfig& product) const;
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

// In the store and as a popup: gone once it can't be bought any more.
class NoAdsPurchasePanel : public UIElement {
public:
    Ref<NoAdsPurchaseConfig> config;
    Weak<PurchaseButton> purchaseButton;
    Weak<Button> infoButton;  // may be none
    MORE_FIELDS(UIElement, config, purchaseButton, infoButton);
    ::UiElementType UiElementType() const override { return ::UiElementType::NoAdsPromoScreen; }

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
    UiEffectInfo gain;  // the store shows neither cash nor cured points
    MORE_FIELDS(UIElement, config, title, rewardValue, gemsButton, gain);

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
    Weak<ChestPicture> picture;
    Weak<Label> titleText, cardsText;  // the second may be none
    Weak<GemsButton> gemsButton;
    MORE_FIELDS(UIElement, chestConfig, picture, titleText, cardsText, gemsButton);

protected:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
};
// The chest of an event, while that runs.
class Event_1ChestPurchasePanel : public ChestPurchasePanel {
public:
    Weak<TimerText> timerText;
    MORE_FIELDS(ChestPurchasePanel, timerText);

private:
    void OnShow(const UiContext& context, TransitionMode mode) override;
    void OnHide(TransitionMode mode) override;
};

// The chests, once the player has a collection.
class StoreChestsPanel : public UIElement {
public:
    std::vector<Weak<UIElement>> panels;
    std::vector<Weak<UIElement>> eventChests;  // in a row that is there only for them
    Weak<SceneObject> eventRow;
    MORE_FIELDS(UIElement, panels, eventChests, eventRow);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void ShowEventChests();
};

// A tab of the store whose block isn't always there.
class StoreLockedTab : public UIElement {
public:
    Weak<Button> button;
    Weak<SceneObject> unlockedState, lockedState;
    MORE_FIELDS(UIElement, button, unlockedState, lockedState);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    virtual bool IsUnlocked() const = 0;
};
class StoreChestsTab : public StoreLockedTab {
    bool IsUnlocked() const override;
};
class StoreTimeSkipTab : public StoreLockedTab {
    bool IsUnlocked() const override;
};

// ---- pages of the carousel, while an event runs

class ExtraordinaryChestPurchasePanel : public CarouselOfferPanel {
public:
    Weak<Label> titleText, cardsAmountText;
    Weak<PurchaseButton> purchaseButton;
    Weak<Button> infoButton;
    Weak<SkinSwitcher> skinSwitcher;  // by event
    UiElementInfo chestPopupInfo;
    MORE_FIELDS(CarouselOfferPanel, titleText, cardsAmountText, purchaseButton, infoButton, skinSwitcher,
                chestPopupInfo);

private:
    void OnShow(const Ref<ICarouselOfferInstance>& offer) override;
    void OnHide(TransitionMode mode) override;
};

class GemsSpecialOfferPanel : public CarouselOfferPanel {
public:
    std::vector<Weak<GemsPurchasePanel>> gemPanels;
    MORE_FIELDS(CarouselOfferPanel, gemPanels);

private:
    void OnShow(const Ref<ICarouselOfferInstance>& offer) override;
    void OnHide(TransitionMode mode) override;
};
