#pragma once
#include "economy/balancy_controller.h"
#include "store_screens/carousel_items.h"
#include "ui/layout_elements.h"

class OfferPurchaseButtons;
class RewardDescriptionLayout;
class SkinOfferInvoker;
class StoreElementBehavior;

// A live offer in full: a page of the carousel, a card of the store, or a popup that comes by itself.
class BalancyOfferPanel : public CarouselOfferPanel {
public:
    Weak<Label> title;
    SpriteLoader background;
    Weak<FakeValuePanel> fakeValuePanel;
    Weak<OfferPurchaseButtons> purchaseButtons;
    Weak<RewardDescriptionLayout> descriptions;
    Weak<Button> infoButton;
    Weak<StoreElementBehavior> storeElement;  // in the store: a tap on the offer's key leads here
    MORE_FIELDS(CarouselOfferPanel, title, background, fakeValuePanel, purchaseButtons, descriptions, infoButton,
                storeElement);

private:
    void OnAwake() override;
    void OnShow(const Ref<ICarouselOfferInstance>& shown) override;
    void OnHide(TransitionMode mode) override;
    void ShowReward(const OfferInstance& offer);  // anew after each manager who was hired
    float fullHeight = 0;
};

// Opens by itself with its offer, and goes with it.
class GenericOfferPopup : public ElementOf<Ref<OfferInstance>> {
public:
    Ref<OfferSkinConfig> skinConfig;
    Weak<SceneObject> panelRoot;
    MORE_FIELDS(UIElement, skinConfig, panelRoot);
    ::UiElementType UiElementType() const override { return ::UiElementType::GenericOfferPopup; }

private:
    void OnShow(const Ref<OfferInstance>& offer) override;
    void OnHide(TransitionMode) override { DropPanel(); }
    void DropPanel();
    Weak<UIElement> panel;
};

// ---- in the store

class GenericOfferPanelsLayout : public PanelsLayoutElement<BalancyOfferPanel, Ref<OfferInstance>> {};

// All live offers, as long as they last.
class StoreOffers : public UIElement {
public:
    Weak<GenericOfferPanelsLayout> offerPanelsLayout;
    MORE_FIELDS(UIElement, offerPanelsLayout);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
};

// The first of these offers that there is, beside what it is like.
class GenericStoreOfferPanel : public UIElement {
public:
    std::vector<std::string> targetOffers;  // keys of their names
    Weak<BalancyOfferPanel> panel;
    MORE_FIELDS(UIElement, targetOffers, panel);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void Refresh();
};

// ---- on the game view

// The tile of a live offer: a tap leads to it in the store.
class OfferInvoker : public ElementOf<Ref<OfferInstance>> {
public:
    Weak<TimerText> timer;
    Weak<SceneObject> free;  // in the time's place, for a gift
    SpriteLoader picture;
    MORE_FIELDS(UIElement, timer, free, picture);

private:
    void OnShow(const Ref<OfferInstance>& offer) override;
    void OnHide(TransitionMode) override;
};
class OfferInvokersLayout : public PanelsLayoutElement<OfferInvoker, Ref<OfferInstance>> {};

// The key for all that will be gone: its tiles pass one by one. It listens also while there is none.
class OffersCarousel : public UIElement {
public:
    Weak<OfferInvokersLayout> layout;
    Weak<SkinOfferInvoker> skinOfferInvoker;
    Weak<Rect> carousel;   // the strip, which hangs on its right end
    int offerWidth = 192;  // from one tile to the next
    MORE_FIELDS(UIElement, layout, skinOfferInvoker, carousel, offerWidth);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void OnOffersChanged();
    void TryNext();
    int activeOffers = 0;
};
