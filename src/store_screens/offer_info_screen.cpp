/*
 * Explains what a live offer or a product gives. Open queues the screen with one of them as its
 * context, and OnShow takes the title and the reward from there. The reward is used twice: as
 * lines in two groups, and in Explain, which picks the texts by the kinds of items in it.
 */
#include "store_screens/offer_info_screen.h"

#include "economy/balancy_controller.h"
#include "engine/canvas/label.h"
#include "ui/radio_buttons.h"
#include "ui/ui_manager.h"

using namespace Balancy;

void InfoOfferDescriptionLayout::Show(const Reward& reward) {
    Clear();
    for (const Line& line : LinesOf(reward, false))
        Place(line, As<NonConsumableItem>(line.entry.Item) ? *staticGroup : *dinamicGroup);
    for (const Weak<SceneObject>& group : {staticGroup, dinamicGroup}) group->SetActive(!group->Children().empty());
}

void OfferInfoScreen::Open(const UiContext& offer) {
    UiCommand::FromType(::UiElementType::OfferInfoScreen, offer)->Force()->EnqueueCommand();
}

void OfferInfoScreen::OnShow(const UiContext& context, TransitionMode) {
    Ref<OfferInstance> offer;
    Ref<InAppPurchaseConfig> product;
    // The product is looked for only when there is no offer, so below a missing offer means that
    // the product is set.
    if (!context.Get(offer) && !context.Get(product)) return Hide();
    Reward reward = offer ? offer->Reward() : product->Reward();
    offerTitle->text = offer ? offer->Title() : product->Title();
    offerDescription->Show(reward);
    Explain(reward);
}

void OfferInfoScreen::Explain(const Reward& reward) {
    auto gives = [&]<class Kind>() {
        return std::ranges::any_of(reward.Items, [](const auto& one) { return bool(As<Kind>(one.Item)); });
    };
    bool hasNoAds = gives.operator()<NonConsumableItem>();
    bool hasNight = gives.operator()<IdleManagerItem>(), hasMoney = gives.operator()<FinancialManagerItem>();
    bool hasManagers = hasNight || hasMoney;
    nightReason->SetActive(hasNight);
    moneyReason->SetActive(hasMoney);
    auto choose = [this](bool managers, bool noAds) {
        managersTab->SetActive(managers);
        noAdsTab->SetActive(noAds);
    };
    // With both kinds the managers come first and the tabs lead to the other text. With one kind
    // its text stands without tabs, and with neither there is no text.
    choose(hasManagers, hasNoAds && !hasManagers);
    infoOfferTabs->Owner().SetActive(hasManagers && hasNoAds);
    infoOfferTabs->SetActiveButton(0);
    untilPurge += infoOfferTabs->OnRadioButtonSelected().Subscribe([choose](int tab) { choose(tab == 0, tab == 1); });
}
