#include "economy/types.h"

#include "core/register_type.h"
#include "economy/income.h"
#include "economy/money.h"

void RegisterEconomyTypes() {
    RegisterType<MoneyStatusComponent>();
    RegisterType<MoneyController>();
    RegisterType<GemsStatusComponent>();
    RegisterType<GemsController>();
    RegisterType<IncomeAndExpensesController>();
}
