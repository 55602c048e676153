#pragma once
#include "collection/card_id.h"
#include "core/state_machines/states.h"
#include "engine/content/content.h"

// What lessons have to do with those who carry cash.

// Gives shards of his card, once in a lesson, and leaves the card on its entity. Input is locked when the player has
// seen it.
class GrantPlayerSpecialWorker : public InstantState {
public:
    CardId cardId{};
    int shards = 1;
    FIELDS(cardId, shards);
    void Enter(SequenceSSM& machine) override;
};

// Until the player has chosen him among those who could go.
class ClickOnSpecialWorker : public InstantState {
public:
    Address<Template> pointer;
    FIELDS(pointer);
    void Enter(SequenceSSM& machine) override;
};
