#include "economy/income.h"

#include "agents/staff_controller.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/ecs/entity_bindings.h"
#include "core/util/game_messages.h"
#include "economy/money.h"
#include "world/center_controller.h"
#include "world/center_time.h"

void IncomeAndExpensesController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    effectiveBalance = to->GetComponent<CenterSettings>()->subsidy;
}

void IncomeAndExpensesController::Activate() {
    auto support = Game::Cards->GetCard<ValueCard>(CardId::GovernmentSupport);
    Ref<StaffController> staff = GetExistingController<StaffController>(Entity());
    auto count = [this, support, staff] {
        float subsidy = Entity().GetComponent<CenterSettings>()->subsidy * support->Factor();
        effectiveBalance = subsidy - staff->Wages().Value();
    };
    changes.Clear();
    changes += support->OnChanged().Subscribe(count);
    changes += staff->Wages().Subscribe([count](float) { count(); });
    GetExistingController<CenterTimeController>(Entity())->ScheduleEveryHour(
        0, [this](IntradayTimestamp&) { AddHourlyIncome(); });
}

std::optional<TimeSpan> IncomeAndExpensesController::TimeToEarn(float cash) const {
    if (effectiveBalance.Value() <= 0) return {};
    const CenterTimeController& clock = *GetExistingController<CenterTimeController>(Entity());
    TimeSpan hour = std::chrono::hours(1), passed = clock.CenterTimeOfDay() % hour;
    return clock.ToRealTime(hour * ToInt(std::ceil(cash / effectiveBalance.Value())) - passed);
}

void IncomeAndExpensesController::AddHourlyIncome() {
    float balance = effectiveBalance.Value();
    Game::MessageBroker.Publish(IncomeMessage{IncomeContext::Balance, ToInt(balance)});
    GetExistingController<MoneyController>(Entity())->AddMoney(balance);
}
