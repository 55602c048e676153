#include "economy/money.h"

#include "app/app.h"
#include "app/game.h"
#include "economy/price.h"
#include "economy/vault.h"
#include "engine/base/error.h"
#include "services/dev_to_dev.h"
#include "ui/audio.h"

namespace {
void ReportAccrual(std::string_view currency, int amount, CurrencyAccrualType type) {
    if (amount > 0) DevToDevManager::CurrencyAccrual(currency, amount, "", type);
}
}  // namespace

void MoneyController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    status = to->GetOrAddComponent<MoneyStatusComponent>();
    money = status->money;
}

void MoneyController::SetMoney(float to) {
    to = Cents(to);
    status->money = to;  // first: whoever hears of it may save
    money = to;
}

void MoneyController::AddMoney(float amount) {
    SetMoney(std::max(MoneyLeft() + amount, 0.f));
    ReportAccrual("Cash", ToInt(amount), CurrencyAccrualType::Earned);
}

bool MoneyController::TrySpendMoney(float amount, bool addToVault) {
    if (!CanSpend(amount)) return false;
    SetMoney(MoneyLeft() - amount);
    if (addToVault && Game::VaultController) Game::VaultController->AddMoney(amount);
    return true;
}

void GemsController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    status = to->GetOrAddComponent<GemsStatusComponent>();
    gems = status->gems;
}

void GemsController::SetGems(int to) {
    status->gems = to;
    gems = to;
}

void GemsController::AddGems(int amount, CurrencyAccrualType accrualType) {
    SetGems(GemsLeft() + amount);
    App::MessageBroker.Publish(GemsBalanceMessage{GemsLeft(), true, accrualType, amount});
    ReportAccrual("Gems", amount, accrualType);
}

bool GemsController::TrySpendGems(int amount) {
    if (!CanSpend(amount)) return false;
    SetGems(GemsLeft() - amount);
    App::MessageBroker.Publish(GemsBalanceMessage{GemsLeft(), false, CurrencyAccrualType::Earned, amount});
    if (Weak<Audio> audio = Audio::Instance()) audio->PlaySound(SoundType::GemsOrRealMoneySpent);
    return true;
}

bool PlayerResources::CanSpendCost(const CostInfo& price) {
    switch (price.currency) {
        case Currency::Cash: return Game::MoneyController->CanSpend(float(price.cost));
        case Currency::Gems: return Game::GemsController->CanSpend(price.cost);
    }
    throw Error("No purse holds the currency {} of a price.", int(price.currency));
}

bool PlayerResources::TrySpendCost(const CostInfo& price) {
    switch (price.currency) {
        case Currency::Cash: return Game::MoneyController->TrySpendMoney(float(price.cost), true);
        case Currency::Gems: return Game::GemsController->TrySpendGems(price.cost);
    }
    throw Error("No purse holds the currency {} of a price.", int(price.currency));
}
