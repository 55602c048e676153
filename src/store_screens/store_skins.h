#pragma once
#include "collection/skin_models.h"
#include "store_screens/skin_panel.h"

class GemsButton;
class Rect;
class SkinSwitcher;
class TimerText;

// The block of the store that sells looks for gems: two in a window, and a suitcase with a surprise.

// A look in the window. It shows who sells it, not who owns it: a tap tells more.
class SkinStorePanel : public ElementOf<SkinShowContext> {
public:
    Weak<Label> titleText;
    SpriteLoader picture;
    Weak<SkinSwitcher> skinSwitcher;  // 0: rare, 1: epic, 2: legendary
    Weak<::Button> infoClick;
    MORE_FIELDS(UIElement, titleText, picture, skinSwitcher, infoClick);

private:
    void OnShow(const SkinShowContext& context) override;
    void OnHide(TransitionMode) override { picture.Purge(); }
};

// One of the two, with its price. The one on sale also shows what it costs otherwise.
class SkinShowcasePanel : public ElementOf<SkinShowcaseModel::Slot> {
public:
    Weak<SkinStorePanel> skinPanel;
    Weak<GemsButton> purchaseButton;
    bool saleMode = false;
    Weak<Label> oldPriceText, discountText;
    Weak<Image> purchasedStateBg;
    Weak<SceneObject> purchasedState;
    MORE_FIELDS(UIElement, skinPanel, purchaseButton, saleMode, oldPriceText, discountText, purchasedStateBg,
                purchasedState);

private:
    void OnShow(const SkinShowcaseModel::Slot& slot) override;
    void OnHide(TransitionMode) override;
};

class SkinsShowcasePanel : public UIElement {
public:
    Weak<SkinShowcasePanel> left, right;
    Weak<GemsButton> rerollButton;  // others, at once
    Weak<TimerText> rerollTimer;
    Weak<Label> rerollsPerformedText;
    MORE_FIELDS(UIElement, left, right, rerollButton, rerollTimer, rerollsPerformedText);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void Refresh();
};

class SkinsChestPanel : public UIElement {
public:
    Weak<GemsButton> gemsButton;
    Weak<SceneObject> sale;  // seen while it costs less than it will
    Weak<Label> oldPriceText, discountsLeftText, discountText;
    LocalizableText discountsLeft;
    MORE_FIELDS(UIElement, gemsButton, sale, oldPriceText, discountsLeftText, discountText, discountsLeft);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void Refresh();
};

class StoreSkinsPanel : public UIElement {
public:
    Weak<SkinsShowcasePanel> showcasePanel;
    Weak<SkinsChestPanel> chestPanel;
    Weak<SceneObject> noSkinsLeftState;
    Weak<Rect> frame;
    int regularHeight = 1742, noSkinsLeftHeight = 1032;
    MORE_FIELDS(UIElement, showcasePanel, chestPanel, noSkinsLeftState, frame, regularHeight, noSkinsLeftHeight);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void CheckSkinsLeft();
};
