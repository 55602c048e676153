/*
 * Keeps track of who owns the beds of a cell, what the cell earns and how its patients sleep and
 * stroll. A patient is booked while still on his way, but counts for income only once he has
 * settled down, so owners and patientsAmount can differ. Changes to owners or equipment lead to a
 * fresh count instead of an adjustment. Cost, building time and capacity come from the block, so
 * Setup has to run before they are asked for.
 */
#include "modules/cell.h"

#include <algorithm>

#include "app/game.h"
#include "app/time/time_scale.h"
#include "core/state_machines/waiting_states.h"
#include "core/util/collections.h"
#include "modules/block.h"
#include "modules/sector.h"
#include "world/center_controller.h"

// ---- the bed

Ref<IStackState> CellBedBehaviour::Sleep(PatientController& patient) {
    // The flag serves as the index: false is spot 0, true is spot 1.
    return InteractionBuilder(*interactionInfos.at(patient.PatientStatus().upperBed)).WaitForever().Build(patient);
}
void CellBedBehaviour::OnStarted(IAgent& agent, InteractionInfo&) {
    static_cast<BaseAgentController&>(agent).SetIndicatorsMode(IndicatorMode::Sleep);
}
void CellBedBehaviour::OnCompleted(IAgent& agent, InteractionInfo&) {
    // Interruptions are passed on to this method too, so the sleep indicator goes away however the
    // sleep ends.
    static_cast<BaseAgentController&>(agent).SetIndicatorsMode(IndicatorMode::Default);
}

// ---- what it is called and costs

void CellController::Setup(BlockController& in, int index) {
    block = in;
    // Each part is stored in a byte, which is why the block limits its cells to 256, indices 0 to
    // 255.
    id = {uint8_t(in.Sector().Id()), uint8_t(in.Id()), uint8_t(index)};
}

// Block 2 and index 4 give 2 * 100 + 4 + 1 = 205.
int CellController::Number() const { return block->Number() * 100 + id.cell + 1; }
std::string CellController::ModuleInvariant() const {
    return fmt::format("Cell{}_s{}", Number(), block->Sector().Number());
}

CostInfo CellController::ConstructionCostInfo() const {
    return CostInfo::Cash(Game::CurrentCenter->priceOperator.Operate(block->ConstructionInfo(id.cell).cost,
                                                                     block->ModulesSettings().useK2M2forCells));
}
float CellController::ConstructionTime() const { return block->ConstructionInfo(id.cell).time; }
float CellController::FacilityCostFactor() const { return block->ConstructionInfo(id.cell).facilityCostFactor; }

// ---- its beds

std::vector<Ref<PatientController>> CellController::Owners() const {
    // Owners are held weakly; those who no longer exist are left out here, so their beds count as
    // free even before SetFree sweeps them away.
    std::vector<Ref<PatientController>> all;
    for (const Weak<PatientController>& owner : owners)
        if (owner) all.emplace_back(owner.Get());
    return all;
}

// Patients still on their way take up space as well: with 2 beds and one booking, 1 is left.
int CellController::FreeSpace() const { return block->ModulesSettings().patientsInCell - int(Owners().size()); }

::Gender CellController::Gender() const {
    std::vector<Ref<PatientController>> all = Owners();
    // The first owner speaks for all. Whoever books must compare genders beforehand, since
    // BookThatCell doesn't.
    return all.empty() ? ::Gender::Unknown : all.front()->Gender();
}

void CellController::BookThatCell(PatientController& patient) {
    auto isBelow = [](const Ref<PatientController>& owner) { return !owner->PatientStatus().upperBed; };
    // Decided before he joins the owners, or his own flag could count. The first gets the lower
    // bed, the second the upper; if the lower one moves out, the next newcomer gets the lower
    // again. No recount follows, as he hasn't settled down yet.
    patient.PatientStatus().upperBed = std::ranges::any_of(Owners(), isBelow);
    owners.emplace_back(patient);
}

void CellController::OnPatientLoaded(PatientController& patient) {
    owners.emplace_back(patient);
    // Unlike a new booking, a loaded patient may already have settled down, and his bed flag is
    // left as it was.
    CountPatients();
}

void CellController::SetFree(PatientController& patient) {
    // Clears out expired owners along with the one who leaves.
    std::erase_if(owners, [&](const Weak<PatientController>& owner) { return !owner || owner.Get() == &patient; });
    CountPatients();
}

void CellController::CountPatients() {
    // His status must already be SettledDown when OnSettledDown is called, or he is missed.
    patientsAmount = int(std::ranges::count(Owners(), PatientCellStatus::SettledDown,
                                            [](const auto& owner) { return owner->PatientStatus().cellStatus; }));
}

// ---- what they pay for

void CellController::PrepareModule() { CountIncome(); }

void CellController::CountIncome() {
    // Starts from zero because it runs again after every upgrade. The sum is for one patient: 12
    // with 2 settled gives an effective 24.
    baseIncome = 0;
    for (const Weak<IFacility>& facility : Facilities()) baseIncome += facility->CurrentTierInfo().income;
}

// ---- being at home

const CellBehaviour& CellController::Scene() const { return *WorldObject()->Get<CellBehaviour>(); }
vec3 CellController::SpawnPoint() const { return Scene().spawnPoint->World().position; }
vec3 CellController::EscortPoint() const { return Scene().escortPoint->World().position; }

Ref<IStackState> CellController::Sleep(PatientController& patient) {
    patient.currentModule = *this;
    return Scene().bed->Sleep(patient);
}

Ref<IStackState> CellController::Stroll(PatientController& patient) const {
    // The spawn point is always among them, so there is a place to pick even in a cell without
    // usable equipment.
    std::vector<vec3> places{SpawnPoint()};
    for (const Weak<IFacility>& facility : Facilities())  // bought or not: one can walk there
        if (auto* usable = dynamic_cast<InteractionFacilityBehaviour*>(facility.Get()))
            for (const Weak<InteractionInfo>& spot : usable->interactionInfos) places.push_back(spot->ApproachPoint());
    // The pause is divided by the time scale: at a scale of 2, the 3 to 8 seconds become 1.5 to 4.
    return Make<CompositeState>(SequenceSSM::States{Make<MoveState>(patient, RandomElement(places)),
                                                    Make<WaitState>(Chance().Float(3, 8) / TimeScale::Scale)});
}

Ref<IStackState> CellController::GetOutState(PatientController& patient) const {
    return Make<MoveState>(patient, SpawnPoint());
}
