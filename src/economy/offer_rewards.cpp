#include "economy/offer_rewards.h"

#include "app/game.h"
#include "economy/money.h"
#include "services/dev_to_dev.h"

void CashReward::Grant() const { Game::MoneyController->AddMoney(float(amount)); }
void GemsReward::Grant() const { Game::GemsController->AddGems(amount, CurrencyAccrualType::Earned); }
