/*
 * Keeps the cash of a center and the gems of the game, each as a saved component and an observable
 * that are set together. Additions are computed in a wider type, clamped to what a purse can hold
 * and then reported; spending is refused unless the purse covers it. PlayerResources picks the
 * purse by the currency of a price.
 */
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

// A purse holds what a save can: never less than nothing, and more than the most is the most.
float InPurse(double cash) {
    // NaN is caught first, since std::clamp would let it through. Callers add in double: 10 with a
    // loss of 25 arrives as -15 and becomes 0.
    return std::isnan(cash) ? 0 : Cents(std::clamp(cash, 0.0, double(std::numeric_limits<float>::max())));
}
// The sum comes in 64 bits, so 2147483640 and 10 more do not wrap round but stop at 2147483647.
int InPurse(int64_t gems) { return int(std::clamp<int64_t>(gems, 0, std::numeric_limits<int>::max())); }
}  // namespace

void MoneyController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    status = to->GetOrAddComponent<MoneyStatusComponent>();
    // Repairs the saved value too: a stored -5 becomes 0 in the component and in the observable
    // alike.
    money = status->money = InPurse(status->money);
}

void MoneyController::SetMoney(float to) {
    status->money = to;  // first: whoever hears of it may save
    money = to;
}

void MoneyController::AddMoney(float amount) {
    if (std::isnan(amount)) throw Error("Cash was given or taken that is no number. See what it was counted from.");
    SetMoney(InPurse(double(MoneyLeft()) + amount));
    ReportAccrual("Cash", ToInt(amount), CurrencyAccrualType::Earned);
}

bool MoneyController::TrySpendMoney(float amount, bool addToVault) {
    // A NaN amount is refused as well, because no purse compares as greater or equal to it.
    if (amount < 0 || !CanSpend(amount)) return false;
    SetMoney(InPurse(double(MoneyLeft()) - amount));
    if (addToVault && Game::VaultController) Game::VaultController->AddMoney(amount);
    return true;
}

void GemsController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    status = to->GetOrAddComponent<GemsStatusComponent>();
    gems = status->gems = InPurse(int64_t(status->gems));
}

void GemsController::SetGems(int to) {
    // The component goes first here too, so a subscriber that saves finds the new number.
    status->gems = to;
    gems = to;
}

void GemsController::AddGems(int amount, CurrencyAccrualType accrualType) {
    SetGems(InPurse(int64_t(GemsLeft()) + amount));
    App::MessageBroker.Publish(GemsBalanceMessage{GemsLeft(), true, accrualType, amount});
    ReportAccrual("Gems", amount, accrualType);
}

bool GemsController::TrySpendGems(int amount) {
    if (amount < 0 || !CanSpend(amount)) return false;
    // Needs no clamping: the amount lies between 0 and what is left, so the rest does too.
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
        // Cash paid for a price also goes to the vault, if there is one; a direct TrySpendMoney
        // leaves it out unless asked.
        case Currency::Cash: return Game::MoneyController->TrySpendMoney(float(price.cost), true);
        case Currency::Gems: return Game::GemsController->TrySpendGems(price.cost);
    }
    throw Error("No purse holds the currency {} of a price.", int(price.currency));
}
