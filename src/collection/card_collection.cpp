/*
 * Builds the player's cards from the blueprint's configs and answers questions about them.
 * `SetEntity` pairs each config with a saved record, so a card that gains shards changes the save
 * directly. Every card goes into the map by id, but only those of the four rarities also go into a
 * group. Random draws and totals use the groups, whereas lookups, special workers and the reset
 * use the map.
 */
#include "collection/card_collection.h"

#include "collection/special_worker_cards.h"
#include "core/util/collections.h"
#include "engine/base/log.h"

void CardCollectionController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    auto settings = to->GetComponent<CardCollectionSettings>();
    if (!settings) throw Error("{} needs CardCollectionSettings in its blueprint.", to->ToString());
    // Must come before the cards are made, because `RecordOf` searches this component and adds to
    // it.
    status = to->GetOrAddComponent<CardCollectionsStatus>();
    common = CreateCards(settings->common, Rarity::Common);
    rare = CreateCards(settings->rare, Rarity::Rare);
    epic = CreateCards(settings->epic, Rarity::Epic);
    legendary = CreateCards(settings->legendary, Rarity::Legendary);
    // The returned list is dropped, so hidden cards are found by id only. Without a rarity to
    // compare, theirs is not checked.
    CreateCards(settings->hidden);
}

CardCollectionController::Cards CardCollectionController::CreateCards(const std::vector<Ref<CardConfig>>& configs,
                                                                      std::optional<Rarity> rarity) {
    Cards made;
    for (const Ref<CardConfig>& config : configs) {
        if (rarity && config->rarity != *rarity)
            throw Error("{} is {}, but stands among the {} cards.", config->Name(), config->rarity, *rarity);
        made.push_back(cards[config->CardId()] = config->CreateCard(RecordOf(config->CardId())));
    }
    return made;
}

// Finds the saved record of a card, or makes one with no shards. The card and the save hold the
// same record, so nothing has to be copied back before saving.
Ref<CardData> CardCollectionController::RecordOf(CardId id) {
    for (const Ref<CardData>& record : status->data)
        if (record->cardId == id) return record;
    Ref<CardData> record = Make<CardData>(id);
    // Past the limit the card still gets a record and works as usual, but only until the game
    // ends.
    if (status->data.size() < 255) status->data.push_back(record);
    else Log::Error("The shards of {} will not be saved: a save holds 255 cards. Remove some.", id);
    return record;
}

Ref<Card> CardCollectionController::GetCard(CardId id) const {
    auto found = cards.find(id);
    if (found != cards.end()) return found->second;
    // The card returned may have another id than the one asked for. Callers that store or show the
    // id should take it from the card, as `ChestMechanicController::Give` does.
    return common.empty() ? nullptr : common.front();
}

const CardCollectionController::Cards& CardCollectionController::GetRarityGroup(Rarity rarity) const {
    switch (rarity) {
        case Rarity::Common: return common;
        case Rarity::Rare: return rare;
        case Rarity::Epic: return epic;
        case Rarity::Legendary: return legendary;
        default: throw Error("No card has the rarity {}.", rarity);
    }
}

// Filters first and draws afterwards, so every fitting card is in the draw once. An empty `fits`
// accepts every card whose center is open.
Ref<Card> CardCollectionController::RandomCard(Rarity rarity, const std::function<bool(const Card&)>& fits) const {
    Cards fitting;
    for (const Ref<Card>& card : GetRarityGroup(rarity))
        if (!card->IsRestricted() && (!fits || fits(*card))) fitting.push_back(card);
    return RandomElement(fitting);
}

int CardCollectionController::CardsOpened(Rarity rarity) const {
    return int(std::ranges::count_if(GetRarityGroup(rarity), &Card::IsUnlocked));
}

int CardCollectionController::TotalCardsLevel() const {
    int total = 0;
    for (const Cards* group : {&common, &rare, &epic, &legendary})
        for (const Ref<Card>& card : *group) total += card->Level();
    return total;
}

namespace {
// Relies on the cards of a group being numbered in the order of the security levels. A level
// numbered 2 turns `NightWalkers` (1) into `Reapers` (3), and `CalmingTea` (10) into
// `TightControl` (12). A level without a name is refused, as the sum could land on an unrelated
// card.
CardId OfSecurity(CardId low, SecurityLevel level) {
    if (NameOf(level).empty()) throw Error("There is no security level {}.", level);
    return CardId(int(low) + int(level));
}
}  // namespace

Ref<ValueCard> CardCollectionController::RegularSubsidiesCard(SecurityLevel securityLevel) const {
    return GetCard<ValueCard>(OfSecurity(CardId::NightWalkers, securityLevel));
}

Ref<ValueCard> CardCollectionController::OutbreakCard(SecurityLevel securityLevel) const {
    return GetCard<ValueCard>(OfSecurity(CardId::CalmingTea, securityLevel));
}

std::vector<Ref<ISpecialWorkerCard>> CardCollectionController::GetSpecialWorkers() const {
    std::vector<Ref<ISpecialWorkerCard>> workers;
    // The cast gives null for cards that are no special workers. The map is sorted, so the workers
    // come in the order of their ids.
    for (const auto& [id, card] : cards)
        if (auto worker = As<ISpecialWorkerCard>(card); worker && worker->IsUnlocked()) workers.push_back(worker);
    return workers;
}

std::vector<Ref<ISpecialWorkerCard>> CardCollectionController::GetSpecialWorkers(AgentType type) const {
    if (type < AgentType::Orderly) throw Error("{} is no staff.", type);
    std::vector<Ref<ISpecialWorkerCard>> workers;
    for (const auto& [id, card] : cards)
        if (auto worker = As<ISpecialWorkerCard>(card); worker && worker->AgentType() == type)
            workers.push_back(worker);
    return workers;
}

void CardCollectionController::ResetCards() {
    // Goes through the map, so hidden cards are reset too. Saved records without a card keep their
    // shards.
    for (const auto& [id, card] : cards) card->Reset();
}
