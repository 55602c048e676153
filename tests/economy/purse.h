/*
 * Puts cash, gems and ads controllers over one entity and into the Game globals, where other code
 * looks them up. A second Purse replaces the first one there.
 */
#pragma once
#include "app/game.h"
#include "core/ecs/entity.h"
#include "economy/ads_controller.h"
#include "economy/money.h"

// What a player has to spend, without a game around it.
struct Purse {
    explicit Purse(float cash = 0, int gems = 0) {
        entity->AddInstanceComponent<MoneyStatusComponent>()->money = cash;
        entity->AddInstanceComponent<GemsStatusComponent>()->gems = gems;
        money->SetEntity(entity);
        // The parameter gems hides the field of that name, hence this->.
        this->gems->SetEntity(entity);
        Game::MoneyController = money;
        Game::GemsController = this->gems;
        ads->SetEntity(entity);
        Game::AdsController = ads;
    }
    Ref<Entity> entity = Make<Entity>();
    Ref<MoneyController> money = Make<MoneyController>();
    Ref<GemsController> gems = Make<GemsController>();
    Ref<AdsController> ads = Make<AdsController>();
};
