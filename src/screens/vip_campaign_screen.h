#pragma once
#include "core/localization/localizable_text.h"
#include "economy/ad_action.h"
#include "ui/ui_element.h"

class AdsButton;
class Button;
class Label;
class ProgressBar;

// The guest's key on the game view: how long he stays, or what the managers add who are engaged in his place.
class VipCampaignInvokerPanel : public UIElement {
public:
    Weak<Button> button;
    Weak<Label> text;
    LocalizableText idleText;  // nobody is here
    MORE_FIELDS(UIElement, button, text, idleText);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void ShowState();
};

// Whether the guest of honour is here and how long he stays, and the ad that brings or keeps him.
class VipCampaignScreen : public UIElement, public IBackButtonHandler, public IAdAction {
public:
    Weak<Label> stayText, timeLeftText, maxDurationText, adsButtonText;
    LocalizableText stillHere, maxDuration, more;
    LocalizableText now, elsewhere, invite;  // while he is not here
    Weak<ProgressBar> progressBar;
    Weak<AdsButton> adsButton;
    Weak<Button> closeButton;
    MORE_FIELDS(UIElement, stayText, timeLeftText, maxDurationText, adsButtonText, stillHere, maxDuration, more, now,
                elsewhere, invite, progressBar, adsButton, closeButton);

    ::UiElementType UiElementType() const override { return ::UiElementType::VipCampaign; }
    void OnBackButton() override;
    ::AdSource AdSource() const override { return ::AdSource::VipCampaign; }
    void OnFinish() override;
    void OnFail() override;
    void Offer();  // the next ad, or what stands for it

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void Refresh();
};
