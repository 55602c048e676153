/*
 * Hands out a free card, then makes the player wait for the next. A claim chooses the card, starts
 * the cooldown, adds one shard and, once the chest opening screen is closed, offers more shards of
 * the same card for an ad. The saved timer is what tells waiting from available: it exists only
 * during a cooldown, and `cardState` is derived from it on start.
 */
#include "collection/free_card.h"

#include "app/app.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "app/time/time_system.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "collection/special_worker_cards.h"
#include "core/util/texts.h"
#include "engine/base/random.h"
#include "engine/flow/task.h"
#include "services/game_event.h"

void FreeCardMechanic::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<FreeCardSettings>();
    if (!settings) throw Error("{} needs FreeCardSettings in its blueprint.", to->ToString());
    status = to->GetOrAddComponent<FreeCardStatus>();
}

Task<> FreeCardMechanic::Initialize() {
    cardState = status->cooldownTimer ? FreeCardState::Cooldown : FreeCardState::Available;
    // The loaded timer needs its callback attached anew.
    if (Ref<SimpleTimer> timer = status->cooldownTimer) timer->Restart([this](ITimer&) { SetAvailableState(); });
    faster = Game::Cards->GetCard(CardId::HelicopterDelivery)->OnChanged().Subscribe([this] { AdjustTimer(); });
    co_return;
}

void FreeCardMechanic::Disable() {
    faster.End();
    afterOpening.End();
    offer.Cancel();
    // The timer is stopped but stays in the status, so the next Initialize resumes the cooldown.
    if (status->cooldownTimer) status->cooldownTimer->Cancel();
}

// ---- when

TimeSpan FreeCardMechanic::Cooldown() const {
    float factor = Game::Cards->GetCard<ValueCard>(CardId::HelicopterDelivery)->Factor();
    return Seconds(settings->cooldown.TotalSeconds() * factor);
}

void FreeCardMechanic::SetAvailableState() {
    // Cleared before the state changes, so that whoever reacts to Available finds no timer.
    status->cooldownTimer = nullptr;
    cardState = FreeCardState::Available;
}

void FreeCardMechanic::SetCooldownState() {
    status->cooldownTimer = Game::TimeSystem->AddTimer(Cooldown(), [this](ITimer&) { SetAvailableState(); });
    cardState = FreeCardState::Cooldown;
}

// The cooldown still counts from the claim, and more shards never make it longer.
void FreeCardMechanic::AdjustTimer() {
    Ref<SimpleTimer> timer = status->cooldownTimer;
    if (!timer) return;
    // Started at 10:00 and due at 14:00, a cooldown that is now 3 hours gives -1 hour. One of 5
    // hours would give +1, which is cut to 0.
    timer->Adjust(std::min(timer->StartTime() + Cooldown() - timer->FinishTime(), TimeSpan()));
    Game::TimeSystem->UpdateTimer(*timer);
}

// ---- what

bool FreeCardMechanic::IsNextCardRare() const { return LeftToRare() == 1; }

int FreeCardMechanic::LeftToRare() const {
    int period = settings->rareCardPeriod;
    if (freeCardId != CardId::None || period < 0) return 1;
    // With a period of 5 and no cards taken this is 5, after four cards it is 1, after five it is
    // 5 again. A period of 0 must not reach the division.
    return period ? period - status->cardsTaken % period : 0;
}

Ref<Card> FreeCardMechanic::ChooseCard() const {
    const CardCollectionController& cards = *Game::Cards;
    if (freeCardId != CardId::None) return cards.GetCard(freeCardId);
    Ref<Card> card;
    // If no rare card is found, the choice goes on among the common ones.
    if (IsNextCardRare()) card = cards.RandomCard(Rarity::Rare);
    if (card) return card;

    // First the collection grows, then its levels; workers come by luck once half of the cards are there.
    int all = int(cards.GetRarityGroup(Rarity::Common).size()), unlocked = cards.CardsOpened(Rarity::Common);
    // Of 40 common cards, locked special workers are left out until 20 are unlocked.
    if (unlocked < all / 2) {
        card = cards.RandomCard(Rarity::Common, [](const Card& one) {
            return one.IsUnlocked() || !CardIdExtensions::IsSpecialWorker(one.CardId());
        });
    } else if (unlocked < all) {
        // A locked card comes with a chance of one in `all`, so 2.5% for 40 cards; otherwise an
        // unlocked one gets the shard.
        bool isNew = Chance().Float(0, 1) <= 1 / float(all);
        card = cards.RandomCard(Rarity::Common, [isNew](const Card& one) { return one.IsUnlocked() != isNew; });
    }
    if (!card) card = cards.RandomCard(Rarity::Common);
    return card ? card : cards.GetCard(CardId::None);
}

void FreeCardMechanic::ClaimCard() {
    if (cardState.Value() != FreeCardState::Available) return;
    OneAct claim;
    // Must come before the lines below, which change the `cardsTaken` and `freeCardId` that it
    // reads.
    currentCard = ChooseCard();
    if (freeCardId == CardId::None) status->cardsTaken++;
    freeCardId = CardId::None;
    // The timer must exist before the shard is added: if that shard changes `HelicopterDelivery`,
    // AdjustTimer can shorten this very cooldown.
    SetCooldownState();
    Game::Chests->AddShards({{currentCard->CardId(), 1}});
    QelAnalytics::Log(GameEvent("free_card_taken", {{"context", LowerCase(NameOf(currentCard->Rarity()))}}));
    OfferMore();
}

void FreeCardMechanic::OfferMore() {
    auto isOpening = [](const Ref<UIElement>& element) {
        return element->UiElementType() == UiElementType::ChestOpening;
    };
    // Take(1) lets one claim lead to one offer, not to one after every later chest.
    afterOpening = UiManager::Instance()->OnAfterHide().Filter(isOpening).Take(1).Subscribe([this] {
        offer.Ask([this] { return UiCommand::FromInfo(settings->cardAdsPopup, Ref(this))->IgnorePreparing(); });
    });
}

void FreeCardMechanic::AddShardsForAds() {
    if (currentCard) Game::Chests->AddShards({{currentCard->CardId(), settings->shardsForAd}});
}
