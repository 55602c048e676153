#pragma once
#include "core/localization/localizable_text.h"
#include "economy/ad_action.h"
#include "economy/patron.h"
#include "engine/tween/ease.h"
#include "ui/ui_element.h"

class AdsButton;
class Button;
class Label;
class Tween;

// The sponsor's key: it slides into its place at the side of the game view while he has an offer.
class PatronPromotionInvoker : public UIElement {
public:
    Weak<Button> button;
    Weak<SceneObject> target;  // what slides
    vec2 hidePosition{0}, showPosition{0};
    float duration = 0.4f;
    Ease showEase = Ease::OutBack, hideEase = Ease::InBack;
    MORE_FIELDS(UIElement, button, target, hidePosition, showPosition, duration, showEase, hideEase);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void Slide(bool in);
    Weak<PatronMechanicController> patron;
    Ref<Tween> slide;
};

// What the sponsor offers, and the ad that he asks for, until the player has bought ads off.
class PatronScreen : public UIElement, public IBackButtonHandler, public IAdAction {
public:
    Weak<Label> cashText, noAdsText;
    LocalizableText hasNoAds, noNoAds;
    Weak<AdsButton> adsButton;
    Weak<Button> noButton;
    Weak<SceneObject> storeButton;  // to where ads are bought off
    MORE_FIELDS(UIElement, cashText, noAdsText, hasNoAds, noNoAds, adsButton, noButton, storeButton);

    ::UiElementType UiElementType() const override { return ::UiElementType::PatronScreen; }
    void OnBackButton() override;
    ::AdSource AdSource() const override { return ::AdSource::Patron; }
    void OnFinish() override;
    void OnFail() override;

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void ShowWhatHeAsks(bool isWithoutAds);
    Weak<PatronMechanicController> patron;
};
