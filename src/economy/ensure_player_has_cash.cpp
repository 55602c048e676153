/*
 * Tops cash up to the wanted amount: with 100 wanted and 30 left it adds 70, and with 150 left
 * nothing.
 */
#include "economy/ensure_player_has_cash.h"

#include "app/game.h"
#include "economy/money.h"

void EnsurePlayerHasCash::Enter(SequenceSSM& machine) {
    int missing = cash - Game::MoneyController->MoneyLeftInt();
    if (missing > 0) Game::MoneyController->AddMoney(float(missing));
    machine.StateCompleted(*this);
}
