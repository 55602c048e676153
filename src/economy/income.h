#pragma once
#include "core/ecs/entity_controller.h"
#include "engine/flow/observable.h"
#include "world/center_life.h"

class CellController;
class ContractsController;

// What the patients of all cells bring by the hour, for the equipment there.
class CellsIncomeController : public EntityController {
public:
    TYPE_ALIAS(CellsIncomeController);
    void Disable() override { Deactivate(); }
    void Activate();
    void Deactivate();
    const Reactive<float>& CellsIncome() const { return cellsIncome; }  // before the center's factor

private:
    void Count();
    std::vector<Ref<CellController>> cells;
    Reactive<float> cellsIncome;
    Subscriptions changes;
};

// What a center earns and pays by the hour of its clock.
class IncomeAndExpensesController : public EntityController, public ICenterLife {
public:
    TYPE_ALIAS(IncomeAndExpensesController);
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override { Deactivate(); }
    void Activate() override;  // books it at every full hour until the clock stops
    void Deactivate() override;
    const Reactive<float>& TotalFactor() const;  // of whatever the center earns: see BaseOfflineController
    const Reactive<float>& EffectiveBalance() const { return effectiveBalance; }  // cash an hour

    // What the center earns where patients pay so much for the equipment of their cells; now, and without a guest.
    float IncomeFromCells(float paid) const;
    float LastingIncomeFromCells(float paid) const;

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
    Reactive<float> effectiveBalance;
    Subscriptions changes;
};
