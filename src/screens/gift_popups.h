#pragma once
#include "collection/free_card.h"
#include "collection/zero_cured.h"
#include "core/localization/localizable_text.h"
#include "economy/ad_action.h"
#include "ui/ui_element.h"

class AdsButton;
class Button;
class CardPanel;
class CenterController;
class Label;

// More shards of the free card, for an ad.
class FreeCardAdsPopup : public ElementOf<Ref<FreeCardMechanic>>, public IBackButtonHandler, public IAdAction {
public:
    Weak<CardPanel> cardBefore, cardAfter;
    Weak<AdsButton> adsButton;
    Weak<Button> hideButton;
    MORE_FIELDS(UIElement, cardBefore, cardAfter, adsButton, hideButton);

    ::AdSource AdSource() const override { return ::AdSource::FreeCard; }
    void OnFinish() override;
    void OnFail() override;
    void OnBackButton() override;

private:
    void OnShow(const Ref<FreeCardMechanic>& mechanic) override;
    void OnHide(TransitionMode) override;
    Ref<FreeCardMechanic> freeCardMechanic;
};

// The town's thanks for so many cured. It can only be accepted.
class ZeroCuredRewardPopup : public ElementOf<Ref<ZeroCuredMechanic>>, public IBackButtonHandler {
public:
    Weak<CardPanel> cardAfter;
    Weak<Label> cardShards, description;
    LocalizableText descriptionText;
    Weak<Button> claimButton;
    MORE_FIELDS(UIElement, cardAfter, cardShards, description, descriptionText, claimButton);

    ::UiElementType UiElementType() const override { return ::UiElementType::ZeroCuredRewardPopup; }
    void OnBackButton() override;

private:
    void OnShow(const Ref<ZeroCuredMechanic>& mechanic) override;
    void OnHide(TransitionMode) override;
    Ref<ZeroCuredMechanic> zeroCuredMechanic;
};

// The same, where a player chooses a center: what waits there, until it was taken.
class ZeroCuredRewardPanel : public ElementOf<Ref<CenterController>> {
public:
    Weak<CardPanel> cardPanel;
    Weak<Button> cardButton;  // tells what the card does
    Weak<Label> rewardText, descriptionText;
    LocalizableText description;
    MORE_FIELDS(UIElement, cardPanel, cardButton, rewardText, descriptionText, description);

private:
    void OnShow(const Ref<CenterController>& center) override;
};
