#include "economy/types.h"

#include "core/register_type.h"
#include "economy/ads_controller.h"
#include "economy/ensure_player_has_cash.h"
#include "economy/income.h"
#include "economy/money.h"
#include "economy/vault.h"

void RegisterEconomyTypes() {
    RegisterType<MoneyStatusComponent>();
    RegisterType<MoneyController>();
    RegisterType<GemsStatusComponent>();
    RegisterType<GemsController>();
    RegisterType<IncomeAndExpensesController>();

    RegisterType<AdsStatusComponent>();
    RegisterType<SessionAdsStatusComponent>();
    RegisterType<AdsController>();
    RegisterType<VaultSettings>();
    RegisterType<VaultComponent>();
    RegisterType<VaultController>();

    Register<EnsurePlayerHasCash>();
}
