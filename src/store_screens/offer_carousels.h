#pragma once
#include "economy/offer_carousel.h"
#include "ui/ui_element.h"

class NavigationPanelScrollingModule;
class ScrollingAxisTab;

// Offers side by side, each as the template of its skin shows it.
class CarouselLayout : public ElementOf<CarouselOffersController::Offers> {
public:
    Weak<ScrollingAxisTab> scroll;
    Ref<OfferSkinConfig> skinsConfig;
    Weak<SceneObject> panelsRoot;
    Weak<NavigationPanelScrollingModule> navigationModule;  // may be none
    MORE_FIELDS(UIElement, scroll, skinsConfig, panelsRoot, navigationModule);

    struct OfferItemPair {
        Ref<ICarouselOfferInstance> Offer;
        Weak<UIElement> Item;
    };
    const std::vector<OfferItemPair>& Panels() const { return currentPanels; }  // in the order of the pages
    int IndexOf(const ICarouselOfferInstance& offer) const;                     // -1: it isn't there
    void TakeOutAllBut(const CarouselOffersController::Offers& offers);         // the page that is read stays

private:
    void OnShow(const CarouselOffersController::Offers& offers) override;
    void OnHide(TransitionMode) override { Clear(); }
    virtual Ref<Template> SkinOf(const ICarouselOfferInstance& offer) const = 0;
    void CreatePanel(const Ref<ICarouselOfferInstance>& offer);
    void TakeOut(const OfferItemPair& panel);
    void Clear();
    std::vector<OfferItemPair> currentPanels;
};
class CarouselOfferLayout : public CarouselLayout {  // tiles
    Ref<Template> SkinOf(const ICarouselOfferInstance& offer) const override;
};
class CarouselOfferPanelLayout : public CarouselLayout {  // pages
    Ref<Template> SkinOf(const ICarouselOfferInstance& offer) const override;
};

// The tiles or pages of one placement. It goes on by itself, and follows what is on offer.
class CarouselOfferInvoker : public UIElement {
public:
    EPlacement placement{};
    Weak<ScrollingAxisTab> scroll;
    Weak<CarouselLayout> offerLayout;
    MORE_FIELDS(UIElement, placement, scroll, offerLayout);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void UpdateOffers();
    void SetOffer(int index, bool animated);
    Ref<ICarouselOfferInstance> currentOffer;
    int currentOfferIndex = 0;
    Subscription autoSwitch;
};

// The pages of all that is offered where its context is, opened at that one.
class OfferCarouselPopup : public ElementOf<Ref<ICarouselOfferInstance>> {
public:
    Weak<CarouselOfferPanelLayout> offersLayout;
    Weak<ScrollingAxisTab> scroll;
    MORE_FIELDS(UIElement, offersLayout, scroll);
    ::UiElementType UiElementType() const override { return ::UiElementType::OfferCarouselPopup; }

private:
    void OnShow(const Ref<ICarouselOfferInstance>& chosen) override;
    void OnHide(TransitionMode) override;
};
class OfferCarouselBigPopup : public OfferCarouselPopup {  // for pages with a picture
public:
    ::UiElementType UiElementType() const override { return ::UiElementType::OfferCarouselBigPopup; }
};
