#pragma once
#include "store_screens/reward_descriptions.h"
#include "ui/ui_element.h"

class RadioButtonsGroup;

// All that an offer gives, a line each: what one has for good without ads stands apart.
class InfoOfferDescriptionLayout : public RewardDescriptionLayout {
public:
    Weak<SceneObject> staticGroup, dinamicGroup;
    MORE_FIELDS(RewardDescriptionLayout, staticGroup, dinamicGroup);
    void Show(const Balancy::Reward& reward) override;
};

// Behind the "i" of an offer or a product: what is in it, and what managers and days without ads are good for.
class OfferInfoScreen : public UIElement {
public:
    Weak<Label> offerTitle;
    Weak<InfoOfferDescriptionLayout> offerDescription;
    Weak<RadioButtonsGroup> infoOfferTabs;    // for who gets both
    Weak<SceneObject> managersTab, noAdsTab;  // the explanations
    Weak<SceneObject> nightReason, moneyReason;
    MORE_FIELDS(UIElement, offerTitle, offerDescription, infoOfferTabs, managersTab, noAdsTab, nightReason,
                moneyReason);
    ::UiElementType UiElementType() const override { return ::UiElementType::OfferInfoScreen; }
    static void Open(const UiContext& offer);  // a live offer or a product

private:
    void OnShow(const UiContext& context, TransitionMode) override;
    void Explain(const Balancy::Reward& reward);
};
