#pragma once
#include "economy/chain_of_offers.h"
#include "store_screens/chain_skins.h"
#include "ui/layout_elements.h"
#include "ui/tween_constructor.h"

class AdsButton;
class GemsButton;
class PriceButton;
class PurchaseButton;
class SkinSwitcher;
class TapGuard;

// One reward: its picture, and what it gives now.
class RewardPanel : public ElementOf<Ref<GenericReward>> {
public:
    SpriteLoader picture;
    Weak<Image> plate;
    std::map<ERewardType, Color> plates;  // of what has no colour of its own
    Weak<Label> label;
    Weak<Image> additionalImage;  // of a time skip: cash or cures, and of how many hours
    Weak<Label> additionalText;
    Ref<Sprite> cash, cured;
    Weak<SkinSwitcher> skinSwitcher;  // 0: plain, 1: a time skip
    Weak<SkinTextComponent> textSkin, additionalTextSkin;
    MORE_FIELDS(UIElement, picture, plate, plates, label, additionalImage, additionalText, cash, cured, skinSwitcher,
                textSkin, additionalTextSkin);

private:
    void OnShow(const Ref<GenericReward>& reward) override;
    void OnHide(TransitionMode) override { picture.Purge(); }
    Color ColorOf(const GenericReward& reward) const;
};
class RewardLayout : public PanelsLayoutElement<RewardPanel, Ref<GenericReward>> {};

struct ChainOfOffersBlockViewParams {
    Ref<ChainOfferInstance> OfferInstance;
    int box = 0;
    bool IsLock = false;  // others come first
    const ChainOfOffersRewardConfig& Config() const { return OfferInstance->Config().rewards.at(box); }
};

// A box of a chain with its one button. What it sells stays the same however often and late one taps.
class ChainOfOffersBlockView : public ElementOf<ChainOfOffersBlockViewParams> {
public:
    Weak<RewardLayout> rewardLayout;
    Weak<SceneObject> additionalRewardIcon, lockIcon;
    Weak<PriceButton> priceButton;
    Weak<GemsButton> gemsButton;
    Weak<PurchaseButton> purchaseButton;
    Weak<Button> freeButton;
    Weak<AdsButton> adsButton;
    Weak<Button> whole;         // a locked one hears taps, too
    Weak<CanvasGroup> buttons;  // all of them; a locked one keeps its colour, which says what it costs
    Weak<TapGuard> guard;
    TweenConstructor initialShow, unlockAnimation, buyAnimation, spawnAnimation, startBounce;
    TweenConstructor contentInertiaLeftAnimation, contentInertiaRightAnimation;
    Weak<SkinSpriteComponent> mark, background;
    Weak<SkinSizeComponent> buttonSize, rewardPanelSkin;
    MORE_FIELDS(UIElement, rewardLayout, additionalRewardIcon, lockIcon, priceButton, gemsButton, purchaseButton,
                freeButton, adsButton, whole, buttons, guard, initialShow, unlockAnimation, buyAnimation,
                spawnAnimation, startBounce, contentInertiaLeftAnimation, contentInertiaRightAnimation, mark,
                background, buttonSize, rewardPanelSkin);

    float Play(TweenConstructor ChainOfOffersBlockView::*animation);  // how many seconds it takes
    Task<> Unlock();                                                  // it can be opened once its lock has gone
    void RestartAdsButton();

private:
    void OnShow(const ChainOfOffersBlockViewParams& context) override;
    void OnHide(TransitionMode) override;
    void ShowSkin();
    void ShowButtons();
    ChainOfOffersBlockViewParams params;
    CancelSource unlocking;
};
class ChainOfOffersBlocksSpawner : public PanelsLayoutElement<ChainOfOffersBlockView, ChainOfOffersBlockViewParams> {};
