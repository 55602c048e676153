/*
 * Runs a corridor of cells that are built strictly one after another, with an optional medical
 * office. Settings are checked when the entity is attached, rooms are then created or found again
 * from the ids kept with the block, and a subscription to finished modules opens each following
 * cell. The block also sums up its cells' patients and beds as reactive values for others to
 * watch. Much of the code leans on built cells forming an unbroken run from index 0.
 */
#include "modules/block.h"

#include <algorithm>
#include <ranges>

#include "app/game.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_references.h"
#include "core/shell.h"
#include "modules/cell.h"

void BlockController::SetEntity(const Ref<::Entity>& to) {
    ModuleController::SetEntity(to);
    settings = to->GetComponent<BlockModulesSettings>();
    if (!settings) throw Error("{} is no block: its blueprint needs BlockModulesSettings.", to->ToString());
    // More entries than cells are fine, fewer are not: ConstructionInfo looks them up by cell
    // index, so 8 cells need at least 8.
    if (int(settings->cellConstructionInfos.size()) < settings->cellsAmount)
        throw Error("{} has {} cells, but cellConstructionInfos for {}.", to->ToString(), settings->cellsAmount,
                    settings->cellConstructionInfos.size());
    constexpr int most = 256;  // a save numbers them by a byte
    if (settings->cellsAmount > most)
        throw Error("{} has {} cells; {} is the most.", to->ToString(), settings->cellsAmount, most);
}

void BlockController::Setup(SectorController& in, int index) {
    sector = in;
    id = index;
}

// This sector's own number of blocks stands for that of each sector before it: with 3 blocks,
// sector 1 and id 0 give 3 * 1 + 0 + 1 = 4.
int BlockController::Number() const { return int(sector->Blocks().size()) * sector->Id() + id + 1; }

// ---- its rooms

void BlockController::LoadInnerModules() {
    const BlockBehaviour& scene = *WorldObject()->Get<BlockBehaviour>();
    if (settings->medicalOffice.config.ID())
        medicalOffice = LoadModule(*this, RefContext::MedOffice, settings->medicalOffice, *scene.medicalOffice);

    // A reference, so ids written below stay with the block's entity and the same cells are found
    // next time.
    std::vector<EntityId>& known = GetContextReferences(Entity(), RefContext::Cell);
    cells.clear();
    for (int index = 0; index < settings->cellsAmount; index++) {
        // An id that is absent or leads to no entity gets a new one in the same place. With 3
        // known cells out of 8, indices 3 to 7 are created.
        Ref<::Entity> entity = index < int(known.size()) ? known[index].Entity() : nullptr;
        if (!entity) {
            entity = Shell::GetDimension(Entity().DimensionName())->CreateEntity(settings->cellConfig.ID());
            known.resize(std::max(int(known.size()), index + 1));
            known[index] = entity->EntityId();
        }
        Ref<CellController> cell = MainControllerOf<CellController>(*entity);
        // Setup goes first because the cell's number, cost and id all depend on its block and
        // index.
        cell->Setup(*this, index);
        Place(*cell, *this, {settings->cellConfig, StateOfNewCell(index)}, *scene.cellBehaviours.at(index));
        // Added only after it is placed: StateOfNewCell for the next index looks at this cell.
        cells.push_back(cell);
    }
}

// The next one can be built.
ModuleState BlockController::StateOfNewCell(int index) const {
    // With 2 cells included, 0 and 1 are Built, 2 is Available once cell 1 is built, and 3 has to
    // wait. With none included, cell 0 is Available at once.
    if (index < settings->builtCellsAmount) return ModuleState::Built;
    return index == 0 || cells[index - 1]->IsBuilt() ? ModuleState::Available : ModuleState::NotAvailable;
}

std::vector<Ref<ModuleController>> BlockController::InnerModules() const {
    std::vector<Ref<ModuleController>> all(cells.begin(), cells.end());
    if (medicalOffice) all.insert(all.begin(), medicalOffice);
    return all;
}

Ref<CellController> BlockController::NextBuilt(const CellController& cell) const {
    size_t next = cell.Index() + 1;
    // An unbuilt neighbour means the end of the run, so it wraps: with 3 built, index 2 leads to
    // 0.
    return next < cells.size() && cells[next]->IsBuilt() ? cells[next] : cells.front();
}

Ref<CellController> BlockController::PreviousBuilt(const CellController& cell) const {
    // Everything before a built cell is built too, so no check is needed. From index 0 it goes to
    // the last built one, or to the first cell if there is none.
    if (cell.Index() > 0) return cells[cell.Index() - 1];
    for (const Ref<CellController>& last : cells | std::views::reverse)
        if (last->IsBuilt()) return last;
    return cells.front();
}

// ---- building them

void BlockController::InnerOnBuilt() {
    if (medicalOffice) medicalOffice->SetInitialStateAfterParentModuleBuilt(settings->medicalOffice.state);
    // Index order matters: each state may depend on the cell before, which has just received its
    // own.
    for (const Ref<CellController>& cell : cells)
        cell->SetInitialStateAfterParentModuleBuilt(StateOfNewCell(cell->Index()));
}

std::vector<Ref<ModuleController>> BlockController::ModulesBuiltWithIt() const {
    auto first = cells | std::views::take(settings->builtCellsAmount);
    return {first.begin(), first.end()};
}

void BlockController::FinishInitialization() {
    // The message comes for modules of every kind, so other rooms and other blocks' cells are
    // sorted out first.
    observing += Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe([this](const auto& message) {
        Ref<CellController> cell = As<CellController>(message.module);
        if (!cell || &cell->Block() != this) return;
        // A cell already built or under construction must not be set back to Available.
        if (size_t next = cell->Index() + 1; next < cells.size() && !cells[next]->IsBuiltOrConstructing())
            cells[next]->SetInitialStateAfterParentModuleBuilt(ModuleState::Available);
        CountBeds();
    });
    for (const Ref<CellController>& cell : cells)
        observing += cell->PatientsAmount().Subscribe([this](int) { CountPatients(); });
    CountBeds();
}

void BlockController::Disable() {
    // The handlers capture this block, so they are cut off before it is disabled.
    observing.Clear();
    ModuleController::Disable();
}

void BlockController::CountBeds() {
    auto isBuilt = [](const Ref<CellController>& cell) { return cell->IsBuilt(); };
    // Unbuilt cells add nothing: 2 patients to a cell and 3 built cells make 6.
    patientsCap = settings->patientsInCell * int(std::ranges::count_if(cells, isBuilt));
}

void BlockController::CountPatients() {
    // Summed up aside and assigned once, so watchers never see a partial count.
    int sum = 0;
    for (const Ref<CellController>& cell : cells) sum += cell->PatientsAmount().Value();
    patientsAmount = sum;
}
