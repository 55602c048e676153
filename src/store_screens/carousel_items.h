#pragma once
#include "economy/in_apps.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class Label;
class TimerText;

// What a carousel is made of: each offer as a small tile, and as a page.

// A tap on it opens the pages of all that is offered at the same places.
class CarouselOfferItem : public ElementOf<Ref<ICarouselOfferInstance>> {
public:
    SpriteLoader icon;
    ::UiElementType targetScreen = ::UiElementType::OfferCarouselPopup;
    Weak<TimerText> timerText;  // not there for what has no end
    MORE_FIELDS(UIElement, icon, targetScreen, timerText);

protected:
    void OnShow(const Ref<ICarouselOfferInstance>& offer) override;
    void OnHide(TransitionMode) override;
};

class BalancyOfferItem : public CarouselOfferItem {  // a live offer
    void OnShow(const Ref<ICarouselOfferInstance>& offer) override;
};
class ComboOfferItem : public CarouselOfferItem {  // several managers
    void OnShow(const Ref<ICarouselOfferInstance>& offer) override;
};
class SkinOfferItem : public CarouselOfferItem {  // the look on offer
    void OnShow(const Ref<ICarouselOfferInstance>& offer) override;
};

// ---- pages

class CarouselOfferPanel : public ElementOf<Ref<ICarouselOfferInstance>> {
public:
    Weak<TimerText> timerText;
    MORE_FIELDS(UIElement, timerText);

protected:
    void OnShow(const Ref<ICarouselOfferInstance>& offer) override;
    void OnHide(TransitionMode) override;
};

// How much more one gets for the same money; not there when it is nothing.
class FakeValuePanel : public Behaviour {
public:
    Weak<Label> fakeValueText;
    FIELDS(fakeValueText);
    void Show(int value);
};
