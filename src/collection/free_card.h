#pragma once
#include "app/time/timer.h"
#include "collection/card.h"
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "core/library/date_timer.h"
#include "ui/screen_request.h"

ENUM(FreeCardState, None, Available, Cooldown);

class FreeCardSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(FreeCardSettings);
    FIELDS(rareCardPeriod, cooldown, shardsForAd, cardAdsPopup);
    int rareCardPeriod = 5;  // each so-manieth card is rare; 0: none is, -1: all are
    Utilities::TimeInterval cooldown;
    int shardsForAd = 3;         // more of the same card
    UiElementInfo cardAdsPopup;  // offers them
};

class FreeCardStatus : public Component {
public:
    TYPE_ALIAS(FreeCardStatus);
    SAVED(cardsTaken, IfExists(cooldownTimer));
    int32_t cardsTaken = 0;  // those that a lesson gave do not count
    Ref<SimpleTimer> cooldownTimer;
};

// One shard for nothing, again and again, and a few more for an ad.
class FreeCardMechanic : public EntityController {
public:
    TYPE_ALIAS(FreeCardMechanic);
    void SetEntity(const Ref<::Entity>& to) override;
    Task<> Initialize() override;
    void Disable() override;

    const Reactive<FreeCardState>& CardState() const { return cardState; }
    const Ref<SimpleTimer>& CooldownTimer() const { return status->cooldownTimer; }  // none while a card waits
    TimeSpan Cooldown() const;  // of the next card; `HelicopterDelivery` shortens it
    bool IsNextCardRare() const;
    int LeftToRare() const;  // 1: the next one; 0: there is none to wait for

    void ClaimCard();
    void GrantFreeCard(CardId id) { freeCardId = id; }  // the next one, by a lesson
    const Ref<Card>& CurrentCard() const { return currentCard; }
    int ShardsForAd() const { return settings->shardsForAd; }
    void AddShardsForAds();

private:
    Ref<Card> ChooseCard() const;
    void SetAvailableState();
    void SetCooldownState();
    void AdjustTimer();
    void OfferMore();

    Ref<FreeCardSettings> settings;
    Ref<FreeCardStatus> status;
    Reactive<FreeCardState> cardState;
    CardId freeCardId{};
    Ref<Card> currentCard;  // of the last claim
    Subscription faster, afterOpening;
    ScreenRequest offer;
};
