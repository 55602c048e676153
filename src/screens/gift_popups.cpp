/*
 * Shows what gifts of shards do to a card, as it would be after them, and hands them out through
 * their mechanics. The popups keep the mechanic from show to hide; the ad popup waits for the ad's
 * result, the other claims on its button or on back. The panel claims nothing and only tells of a
 * reward still waiting.
 */
#include "screens/gift_popups.h"

#include "app/game.h"
#include "collection/card_collection.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "screens/ads_button.h"
#include "services/game_event.h"
#include "store_screens/card_panel.h"
#include "world/center_controller.h"

// As the card will be with so many more shards.
static void ShowAfter(CardPanel& panel, const Ref<Card>& card, int shards) {
    // The card is shown first and its level data replaced after, for the panel alone: with 12
    // shards owned and 5 to come it shows the level of 17, and the card keeps its 12.
    panel.Show(CardShowContext{card, true});
    panel.SetLevelData(LevelData::FromShards(card->Shards() + shards));
}

// ---- for an ad

void FreeCardAdsPopup::OnShow(const Ref<FreeCardMechanic>& mechanic) {
    freeCardMechanic = mechanic;
    cardBefore->Show(CardShowContext{mechanic->CurrentCard(), true});
    ShowAfter(*cardAfter, mechanic->CurrentCard(), mechanic->ShardsForAd());
    adsButton->SetBlocked(false);
    adsButton->Show(Ref<IAdAction>(this));
    untilPurge += After(1, [this] {  // not by a tap that was meant for the screen before
        untilPurge += hideButton->OnClick().Subscribe([this] { OnBackButton(); });
    });
    SendAdEvent(AdEventContext::PopupOpened, ::AdSource::FreeCard);
}

void FreeCardAdsPopup::OnBackButton() {
    SendAdEvent(AdEventContext::Reject, ::AdSource::FreeCard);
    Hide();
}

void FreeCardAdsPopup::OnFinish() {
    // The result of an ad may come when the popup is already hidden. `OnHide` has emptied the
    // mechanic by then, and no shards are added.
    if (!freeCardMechanic) return;
    freeCardMechanic->AddShardsForAds();
    Hide();
}

void FreeCardAdsPopup::OnFail() {
    if (freeCardMechanic) adsButton->Show(Ref<IAdAction>(this));
}

void FreeCardAdsPopup::OnHide(TransitionMode) {
    freeCardMechanic = nullptr;
    adsButton->Hide();
}

// ---- for the first patients of a center

void ZeroCuredRewardPopup::OnShow(const Ref<ZeroCuredMechanic>& mechanic) {
    zeroCuredMechanic = mechanic;
    const CardData& reward = mechanic->CardData();
    ShowAfter(*cardAfter, Game::Cards->GetCard(reward.cardId), reward.shards);
    cardShards->text = fmt::format("+{}", reward.shards);
    description->text = descriptionText.Localize({{"[morlows]", Grouped(mechanic->CuredRequired())}});
    untilPurge += claimButton->OnClick().Subscribe([this] { OnBackButton(); });
    QelAnalytics::Log(GameEvent("zero_cured_reward_popup"));
}

void ZeroCuredRewardPopup::OnBackButton() {
    // Both the claim button and back end here, so there is no way to refuse.
    if (zeroCuredMechanic) zeroCuredMechanic->Claim();
    Hide();
}

void ZeroCuredRewardPopup::OnHide(TransitionMode) { zeroCuredMechanic = nullptr; }

void ZeroCuredRewardPanel::OnShow(const Ref<CenterController>& center) {
    const Ref<ZeroCuredMechanic>& mechanic = center->ZeroCuredMechanic();
    // A center may have no such mechanic; the panel then goes dark just as after the claim.
    bool isWaiting = mechanic && !mechanic->IsRewardClaimed();
    Owner().SetActive(isWaiting);
    if (!isWaiting) return;
    const CardData& reward = mechanic->CardData();
    Ref<Card> card = Game::Cards->GetCard(reward.cardId);
    ShowAfter(*cardPanel, card, reward.shards);
    rewardText->text = fmt::format("{} × {}", card->Config().title.Localize(), reward.shards);
    descriptionText->text = description.Localize({{"[morlows]", Grouped(mechanic->CuredRequired())}});
    // The card is captured by value, since the tap comes long after this method has returned.
    untilPurge += cardButton->OnClick().Subscribe([card] {
        UiManager::Instance()->ShowUiElement(UiElementType::CardInfoPopup, CardShowContext{card, true});
    });
}
