#pragma once
#include <map>

#include "agents/agent_type.h"
#include "agents/security_level.h"
#include "collection/card.h"
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"

class ISpecialWorkerCard;
class ValueCard;

// All cards of the game. Chests draw from the four rarities, never from the hidden ones.
class CardCollectionSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(CardCollectionSettings);
    FIELDS(common, rare, epic, legendary, hidden);
    std::vector<Ref<CardConfig>> common, rare, epic, legendary, hidden;
};

class CardCollectionsStatus : public Component {
public:
    TYPE_ALIAS(CardCollectionsStatus);
    SAVED(ByteLength(data));
    std::vector<Ref<CardData>> data;  // also of cards that no longer exist
};

// The player's cards.
class CardCollectionController : public EntityController {
public:
    TYPE_ALIAS(CardCollectionController);
    void SetEntity(const Ref<::Entity>& to) override;

    using Cards = std::vector<Ref<Card>>;
    // A number without a card gives the first common one, so that old saves and offers always have something to give.
    Ref<Card> GetCard(CardId id) const;
    template <class T>
    Ref<T> GetCard(CardId id) const {  // none when that card is no T
        return As<T>(GetCard(id));
    }
    const std::map<CardId, Ref<Card>>& AllCards() const { return cards; }
    const Cards& GetRarityGroup(Rarity rarity) const;
    // Of those whose center is open, and that fit; none when there is none.
    Ref<Card> RandomCard(Rarity rarity, const std::function<bool(const Card&)>& fits = {}) const;
    int CardsOpened(Rarity rarity) const;
    int TotalCardsLevel() const;  // without the hidden ones

    Ref<ValueCard> RegularSubsidiesCard(SecurityLevel securityLevel) const;
    Ref<ValueCard> OutbreakCard(SecurityLevel securityLevel) const;
    std::vector<Ref<ISpecialWorkerCard>> GetSpecialWorkers() const;                // those that the player has
    std::vector<Ref<ISpecialWorkerCard>> GetSpecialWorkers(AgentType type) const;  // also those that are locked

    void ResetCards();  // for developers

private:
    Cards CreateCards(const std::vector<Ref<CardConfig>>& configs, std::optional<Rarity> rarity = {});
    Ref<CardData> RecordOf(CardId id);

    Ref<CardCollectionsStatus> status;
    std::map<CardId, Ref<Card>> cards;
    Cards common, rare, epic, legendary;
};
