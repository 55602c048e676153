#pragma once
#include "core/ecs/entity_controller.h"
#include "engine/base/date.h"
#include "engine/flow/observable.h"

// What a center earns by the hour of its clock: the subsidy, until somebody lives and works there.
class IncomeAndExpensesController : public EntityController {
public:
    TYPE_ALIAS(IncomeAndExpensesController);
    void SetEntity(const Ref<::Entity>& to) override;
    void Activate();  // books it at every full hour until the clock stops
    const Reactive<float>& TotalFactor() const { return totalFactor; }  // of whatever the center earns
    const Reactive<float>& EffectiveBalance() const { return effectiveBalance; }  // cash an hour
    std::optional<TimeSpan> TimeToEarn(float cash) const;  // in real time, if nothing changes; none: never

private:
    void AddHourlyIncome();
    Reactive<float> totalFactor{1}, effectiveBalance;
    Subscriptions changes;
};
