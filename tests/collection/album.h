/*
 * Puts a card collection on an entity and makes it the game's own while the Album lives, so there
 * can be only one at a time.
 */
#pragma once
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/ecs/entity_builder.h"

// The player's cards, without a game around them.
struct Album {
    explicit Album(Ref<CardCollectionsStatus> status = nullptr) {
        // Added before the controller gets the entity, so that it works on this status.
        if (status) entity->AddInstanceComponent(status);
        cards->SetEntity(entity);
        Game::Cards = cards;
    }
    ~Album() { Game::Cards = nullptr; }
    float Factor(CardId id) const { return cards->GetCard<ValueCard>(id)->Factor(); }

    Ref<Entity> entity = Content::Get<EntityBuilder>("GameInstance")->CreateEntity();
    Ref<CardCollectionController> cards = Make<CardCollectionController>();
};
