/*
 * Declares a one-time reward as three parts: settings shared through the blueprint, a saved status
 * of each entity, and the controller that joins them. The status outlives a session, so a claimed
 * reward stays claimed after a load.
 */
#pragma once
#include "collection/card.h"
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "ui/screen_request.h"
#include "world/center_life.h"

// Read-only, so a changed goal or reward in content also holds for games already saved.
class ZeroCuredSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(ZeroCuredSettings);
    FIELDS(cardData, cured);
    Ref<CardData> cardData;  // the reward
    int cured = 0;           // patients, for it
};

class ZeroCuredStatus : public Component {
public:
    TYPE_ALIAS(ZeroCuredStatus);
    // Both flags are kept, since a player may have seen the reward and left without taking it.
    SAVED(rewardReviewed, claimed);
    bool rewardReviewed = false;  // the player knows of it
    bool claimed = false;
};

// Some shards of one card, once in each center that has cured enough.
class ZeroCuredMechanic : public EntityController, public ICenterLife {
public:
    TYPE_ALIAS(ZeroCuredMechanic);
    void SetEntity(const Ref<::Entity>& to) override;
    // Dereferences both the settings and their card, so content must name a card.
    const ::CardData& CardData() const { return *settings->cardData; }
    int CuredRequired() const { return settings->cured; }
    bool IsRewardReviewed() const { return status->rewardReviewed; }
    bool IsRewardClaimed() const { return status->claimed; }

    void Activate() override;
    void Deactivate() override;
    // Sets the one flag and pays nothing. Claim sets both.
    void Reviewed() { status->rewardReviewed = true; }
    void Claim();

private:
    // Both are empty until SetEntity, and the getters above do not check them.
    Ref<ZeroCuredSettings> settings;
    Ref<ZeroCuredStatus> status;
    Subscription enoughCured;
    ScreenRequest popup;
};
