#pragma once
#include "collection/card_id.h"
#include "core/state_machines/states.h"
#include "engine/base/fields.h"
#include "engine/base/math.h"
#include "progression/scenario.h"

// What lessons do with cards.

class CardTrigger : public ScenarioTrigger {  // as soon as the player has the card
public:
    CardId cardId{};
    FIELDS(cardId);
    void Enable(Entity&) override;
};

class GrantFreeCard : public InstantState {  // the next free card is this special orderly
public:
    CardId cardId = CardId::Quorrendel;
    FIELDS(cardId);
    void Enter(SequenceSSM& machine) override;
};

// Until what follows a free card has been closed: the card itself, and the offer of more.
class WaitForFreeCardStuffFinished : public InterruptibleState {
public:
    FIELDS();

private:
    void PerformState() override;
    void InterruptAndComplete() override { Fail(); }
};

// The view follows the worker of a card, if he is here, until a later `StopFocusCamera`.
class FocusOnCard : public InstantState {
public:
    CardId cardId{};
    vec2 offset{0};  // along x and z
    FIELDS(cardId, offset);
    void Enter(SequenceSSM& machine) override;
};
