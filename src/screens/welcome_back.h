#pragma once
#include "core/localization/localizable_text.h"
#include "economy/ad_action.h"
#include "ui/interface_effects.h"
#include "ui/ui_element.h"

class AdsButton;
class BaseOfflineController;
class Button;
class GemsButton;
class Label;

// The cash that a center earned while the player was away, and what makes more of it.
class AboutTimePanel : public ElementOf<Ref<BaseOfflineController>>, public IAdAction {
public:
    Weak<Label> whileYouAwayText, offlineIncomeText, callToActionText;
    LocalizableText positiveBalance, negativeBalance, callToActionPositive, callToActionNegative;
    LocalizableText tooShort;  // instead of a balance, for whoever has hardly been away
    Color positiveColor = White, negativeColor = White;
    Weak<AdsButton> adsButton;
    Weak<GemsButton> gemsButton;
    Weak<Label> adsButtonText, gemsButtonText;
    LocalizableText duplicate, triplicate, avoid;  // the last for a loss
    LocalizableText instead;                       // of the gems: what they replace
    MORE_FIELDS(UIElement, whileYouAwayText, offlineIncomeText, callToActionText, positiveBalance, negativeBalance,
                callToActionPositive, callToActionNegative, tooShort, positiveColor, negativeColor, adsButton,
                gemsButton, adsButtonText, gemsButtonText, duplicate, triplicate, avoid, instead);

    ::AdSource AdSource() const override { return ::AdSource::IncreaseOfflineIncome; }
    void OnFinish() override;
    void OnFail() override;

private:
    void OnShow(const Ref<BaseOfflineController>& controller) override;
    void OnHide(TransitionMode) override;
    void SetValues();
    Ref<BaseOfflineController> offlineController;
};

// Who could keep the center open longer.
class WelcomeOfferPanel : public UIElement {
public:
    Weak<SceneObject> storeButton;  // to where they are engaged
    Weak<Label> titleText, offerText;
    LocalizableText offerTitle, offerState, finalTitle, finalState;  // `final`: when all of them are here
    MORE_FIELDS(UIElement, storeButton, titleText, offerText, offerTitle, offerState, finalTitle, finalState);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};

// Greets whoever comes back to a center, says what it did meanwhile, and hands it over.
class WelcomeBackScreen : public UIElement, public IBackButtonHandler {
public:
    Weak<UIElement> aboutTimePanel, welcomeOfferPanel, moneyPanel, gemsPanel;
    Weak<UIElement> eventPanel;  // instead of the night and the managers, in the hospital of an event
    Weak<Label> curedText, energyText, waterText, awayTimeText;
    Weak<SceneObject> awayAlarm;  // a part of the time was not paid
    Color awayColor = White;      // of the times beside it
    Weak<Button> continueButton;
    UiEffectInfo uiEffectInfo;  // of a gain
    LocalizableText cured, awayInTimeDescription, awayDescription;
    MORE_FIELDS(UIElement, aboutTimePanel, welcomeOfferPanel, moneyPanel, gemsPanel, eventPanel, curedText, energyText,
                waterText, awayTimeText, awayAlarm, awayColor, continueButton, uiEffectInfo, cured,
                awayInTimeDescription, awayDescription);

    ::UiElementType UiElementType() const override { return ::UiElementType::WelcomeBack; }
    void Continue();  // once a greeting
    void OnBackButton() override { Continue(); }

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void Refresh();
    void ShowSupplies();
    bool isOver = true;
};
