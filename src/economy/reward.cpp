/*
 * Works out what a quest's reward comes to once a value card has scaled it, and pays it into the
 * controller of one currency: cash, or else gems.
 */
#include "economy/reward.h"

#include "app/game.h"
#include "collection/value_cards.h"
#include "economy/money.h"
#include "services/dev_to_dev.h"

int Reward::EffectiveCash(const ValueCard& cashCard) const { return cashCard.Scale(cash); }
int Reward::EffectiveGems(const ValueCard& gemsCard) const { return gemsCard.Scale(gems); }

void Reward::Grant(const ValueCard& cashCard, const ValueCard& gemsCard) const {
    if (IsCash()) Game::MoneyController->AddMoney(float(EffectiveCash(cashCard)));
    else Game::GemsController->AddGems(EffectiveGems(gemsCard), CurrencyAccrualType::Earned);
}
