/*
 * Works out what a center earns and pays by the hour, and books it on the center's clock.
 * CellsIncomeController sums the income of the cells and adds tips; IncomeAndExpensesController
 * puts the total factor on it, adds subsidies and contracts and takes off wages. Both subscribe to
 * their sources in Activate and recount when one changes, so the hourly booking only reads a
 * balance that is ready. Deactivate ends these subscriptions.
 */
#include "economy/income.h"

#include "agents/staff_controller.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/ecs/entity_bindings.h"
#include "economy/money.h"
#include "modules/cell.h"
#include "modules/modules_extensions.h"
#include "patients/patients_fellowship.h"
#include "progression/contracts.h"
#include "world/center_controller.h"
#include "world/center_offline.h"
#include "world/center_time.h"

// ---- cells

void CellsIncomeController::Activate() {
    cells.clear();
    for (const Ref<ModuleController>& cell : Game::CurrentCenter->GetModules(ModuleType::Cell))
        cells.push_back(As<CellController>(cell));

    // Old subscriptions go first, so activating twice does not make each change count twice.
    changes.Clear();
    changes += Game::Cards->GetCard<ValueCard>(CardId::Tips)->OnChanged().Subscribe([this] { Count(); });
    changes += Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe([this](const auto& message) {
        if (ModulesExtensions::GeneratesIncome(message.module->ModuleType())) Count();
    });
    changes += Game::MessageBroker.Receive<FacilityUpgradeMessage>().Subscribe([this](const auto& message) {
        // Upgrades that leave the income as it was cause no recount.
        if (message.previousTier.IsChanged(message.currentTier, Stat::Income)) Count();
    });
    changes += Game::CurrentCenter->PatientsFellowship()->PatientsAmount().Subscribe([this] { Count(); });
}

void CellsIncomeController::Deactivate() {
    changes.Clear();
    cells.clear();
}

// The factor multiplies the whole sum: with a factor of 1.1, 200 paid becomes 220.
static float WithTips(float paid) { return paid * Game::Cards->GetCard<ValueCard>(CardId::Tips)->Factor(); }

void CellsIncomeController::Count() {
    float paid = 0;
    for (const Ref<CellController>& cell : cells) paid += cell->EffectiveIncome();
    cellsIncome = WithTips(paid);
}

// ---- all together

void IncomeAndExpensesController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    cells = GetOrCreateController<CellsIncomeController>(*to);
    // A starting value until the first count: the bare subsidy, without card, factor or wages.
    effectiveBalance = to->GetComponent<CenterSettings>()->subsidy;
}

const Reactive<float>& IncomeAndExpensesController::TotalFactor() const {
    return GetExistingController<BaseOfflineController>(Entity())->TotalFactor();
}

void IncomeAndExpensesController::Activate() {
    cells->Activate();
    changes.Clear();
    changes += Game::Cards->GetCard<ValueCard>(CardId::GovernmentSupport)->OnChanged().Subscribe([this] { Count(); });
    // Whatever Count reads through a Reactive must be subscribed to here or below, or the balance
    // goes stale when it changes.
    const Reactive<float>* sources[] = {&TotalFactor(), &cells->CellsIncome(),
                                        &GetExistingController<PatientsFellowship>(Entity())->Subsidies(),
                                        &GetExistingController<StaffController>(Entity())->Wages()};
    for (const Reactive<float>* source : sources) changes += source->Subscribe([this] { Count(); });
    contracts = Game::CurrentCenter->GetMechanic<ContractsController>();
    // Contracts are optional; without them ContractsIncome and FixedIncome count 0 for them.
    if (contracts) changes += contracts->BaseIncome().Subscribe([this] { Count(); });
    GetExistingController<CenterTimeController>(Entity())->ScheduleEveryHour(
        0, [this](IntradayTimestamp&) { AddHourlyIncome(); });
}

void IncomeAndExpensesController::Deactivate() {
    changes.Clear();
    cells->Deactivate();
    contracts = nullptr;
}

float IncomeAndExpensesController::IncomeFromCells(float paid) const { return WithTips(paid) * TotalFactor().Value(); }
float IncomeAndExpensesController::LastingIncomeFromCells(float paid) const {
    return WithTips(paid) * GetExistingController<BaseOfflineController>(Entity())->LastingFactor();
}

float IncomeAndExpensesController::CellsIncome() const {
    // Tips are already in the cells' sum, so only the total factor is applied here.
    return Cents(cells->CellsIncome().Value() * TotalFactor().Value());
}
// Has the card's factor but neither the total factor nor rounding: CenterSubsidy adds both, while
// FixedIncome needs the amount without them.
static float BaseSubsidy(const Entity& center) {
    return center.GetComponent<CenterSettings>()->subsidy *
           Game::Cards->GetCard<ValueCard>(CardId::GovernmentSupport)->Factor();
}
float IncomeAndExpensesController::CenterSubsidy() const {
    return Cents(BaseSubsidy(Entity()) * TotalFactor().Value());
}
float IncomeAndExpensesController::PatientsSubsidies() const {
    return Cents(GetExistingController<PatientsFellowship>(Entity())->Subsidies().Value() * TotalFactor().Value());
}

float IncomeAndExpensesController::ContractsIncome() const {
    return contracts ? Cents(contracts->BaseIncome().Value() * TotalFactor().Value()) : 0;
}
float IncomeAndExpensesController::FixedIncome() const {
    return BaseSubsidy(Entity()) + (contracts ? contracts->BaseIncome().Value() : 0);
}

void IncomeAndExpensesController::Count() {
    // The four incomes already carry the total factor; wages are taken off without it. Cells 120,
    // subsidy 50, patients 20, no contracts and wages of 90 leave 100. Wages above the income make
    // the balance negative.
    effectiveBalance = Cents(CellsIncome() + CenterSubsidy() + PatientsSubsidies() + ContractsIncome() -
                             GetExistingController<StaffController>(Entity())->Wages().Value());
}

void IncomeAndExpensesController::AddHourlyIncome() {
    // Read once, so that a recount set off by the message cannot make the booked sum differ from
    // the announced one. The message carries a whole number, while the money is booked with its
    // fraction.
    float balance = effectiveBalance.Value();
    Game::MessageBroker.Publish(IncomeMessage{IncomeContext::Balance, ToInt(balance)});
    GetExistingController<MoneyController>(Entity())->AddMoney(balance);
}
