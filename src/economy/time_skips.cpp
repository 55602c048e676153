/*
 * Works out what a number of skipped hours is worth in the current center, shows it as text and
 * sells it for gems. The base class handles the texts and the sale, while the two kinds supply the
 * value, the payout and the signal that the value may have changed.
 */
#include "economy/time_skips.h"

#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "economy/gem_sale.h"
#include "economy/income.h"
#include "economy/money.h"
#include "engine/base/number_text.h"
#include "modules/module_controller.h"
#include "modules/sector.h"
#include "patients/patients_community.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

std::string BaseTimeSkipConfig::Title() const {
    return fmt::format("{}{}", hoursToSkip, CommonLocalizationKeys::HoursShort());
}

std::string BaseTimeSkipConfig::DisplayValue() const { return "+ " + Grouped(std::trunc(Value())); }

std::string BaseTimeSkipConfig::Thing() const {
    return ThingText().Localize({{"[amount]", Grouped(std::trunc(Value()))}});
}

bool BaseTimeSkipConfig::TryGrant() {
    double value = Value();
    // Refused before any gems are asked for, by the same limit as CanGrant.
    if (value < 1) return false;
    // The payout runs as the sale's callback and counts the value anew; the number read above only
    // goes to analytics.
    return SellForGems(cost, {"time_skip", analyticsId, {Kind()}, {ToInt(value)}}, [this] { OnGrant(); });
}

// ---- cash

double CashTimeSkipConfig::Value() const {
    double cash = Game::CurrentCenter->OfflineController()->CalculateTimeSkipCashInHours(hoursToSkip);
    // With the default minIncome, 640 still gives 1000, while 1500.7 loses its fraction and gives
    // 1500.
    return std::max(std::trunc(cash), double(minIncome));
}

void CashTimeSkipConfig::OnGrant() { Game::MoneyController->AddMoney(float(Value())); }

Observable<> CashTimeSkipConfig::OnViewUpdate() const {
    return Game::CurrentCenter->IncomeAndExpensesController()->EffectiveBalance().Map([](float) { return Unit(); });
}

// ---- cures

double CuredTimeSkipConfig::Value() const {
    return Game::CurrentCenter->OfflineController()->CalculateTimeSkipCuredInHours(hoursToSkip);
}

void CuredTimeSkipConfig::OnGrant() {
    Value();  // the communities keep what was counted last, which may have been for another skip
    for (const Ref<SectorController>& sector : Game::CurrentCenter->Sectors())
        sector->PatientsCommunity()->AddTimeSkipCured();
}

Observable<> CuredTimeSkipConfig::OnViewUpdate() const {
    return Game::MessageBroker.Receive<ModuleBuiltMessage>().Map([](const ModuleBuiltMessage&) { return Unit(); });
}
