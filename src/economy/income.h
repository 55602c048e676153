#pragma once
#include "core/ecs/entity_controller.h"
#include "engine/base/date.h"
#include "engine/flow/observable.h"

class CellController;
class ContractsController;
class VipCampaignController;

// What the patients of all cells bring by the hour, for the equipment there.
class CellsIncomeController : public EntityController {
public:
    TYPE_ALIAS(CellsIncomeController);
    void Disable() override { changes.Clear(); }
    void Activate();
    const Reactive<float>& CellsIncome() const { return cellsIncome; }     // before the center's factor
    static float IncomeOf(const std::vector<Ref<CellController>>& cells);  // likewise, of these

private:
    void Count();
    std::vector<Ref<CellController>> cells;
    Reactive<float> cellsIncome;
    Subscriptions changes;
};

// What a center earns and pays by the hour of its clock.
class IncomeAndExpensesController : public EntityController {
public:
    TYPE_ALIAS(IncomeAndExpensesController);
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override { changes.Clear(); }
    void Activate();                             // books it at every full hour until the clock stops
    const Reactive<float>& TotalFactor() const;  // of whatever the center earns
    const Reactive<float>& EffectiveBalance() const { return effectiveBalance; }  // cash an hour
    std::optional<TimeSpan> TimeToEarn(float cash) const;  // in real time, if nothing changes; none: never

    // What it is made of, besides the wages; the factor included
    float CellsIncome() const;
    float CenterSubsidy() const;
    float PatientsSubsidies() const;
    float ContractsIncome() const;
    float FixedIncome() const;  // what comes whoever lives here, without the factor

private:
    void Count();
    void AddHourlyIncome();
    Ref<CellsIncomeController> cells;
    Ref<ContractsController> contracts;  // none in events, and before the player comes
    Ref<VipCampaignController> vipCampaign;
    Reactive<float> effectiveBalance;
    Subscriptions changes;
};
