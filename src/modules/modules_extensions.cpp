/*
 * Questions about rooms of the current center are answered here: which built room is next to a
 * given one, what has to be built before it, and which skin its screen wears. Nothing is stored,
 * so the answers follow the state of the center at the time of the call.
 */
#include "modules/modules_extensions.h"

#include <algorithm>

#include "app/game.h"
#include "core/util/world_object_extensions.h"
#include "modules/cell.h"
#include "world/center_controller.h"

Ref<ModuleController> ModulesExtensions::AnotherModule(const ModuleController& module, bool next) {
    if (auto* cell = dynamic_cast<const CellController*>(&module))
        return next ? cell->Block().NextBuilt(*cell) : cell->Block().PreviousBuilt(*cell);
    std::vector<Ref<ModuleController>> built = Game::CurrentCenter->GetBuiltModulesExceptCells(false);
    // Reversed, the same search for a successor finds the predecessor: for B among A, B, C the
    // list becomes C, B, A and gives A.
    if (!next) std::reverse(built.begin(), built.end());
    auto found = std::find_if(built.begin(), built.end(), [&](auto& one) { return one.Get() == &module; });
    return found != built.end() && ++found != built.end() ? *found : nullptr;
}

Ref<ModuleController> ModulesExtensions::FirstToBuild(const Ref<ModuleController>& module) {
    if (module->CurrentState() != ModuleState::NotAvailable) return module;
    for (const Ref<SectorController>& sector : Game::CurrentCenter->Sectors()) {
        for (const Ref<BlockController>& block : sector->Blocks()) {
            if (!std::ranges::count(block->InnerModules(), module)) continue;
            // The block may itself be waiting for its sector. The call then goes on with the block
            // and ends at whatever comes first.
            if (!block->IsBuilt()) return FirstToBuild(block);
            // The first cell that is free to build or under construction. If the block has none,
            // the result is null, so callers must be ready for that.
            auto next = std::ranges::find_if(block->Cells(), [](const Ref<CellController>& cell) {
                return !cell->IsBuilt() && cell->CurrentState() != ModuleState::NotAvailable;
            });
            return next == block->Cells().end() ? nullptr : *next;
        }
        if (std::ranges::count(sector->InnerModules(), module)) return sector;
    }
    return module;
}

int ModulesExtensions::SkinIndex(ModuleType type) {
    using enum ModuleType;
    switch (type) {
        case Energy:
        case Water:
        case Workshop: return Game::CurrentCenter->CenterType() == CenterType::Event1 ? 1 : 0;
        case Garage: return 1;
        case Biomaterials:
        case GeneticsLab:
        case Injection:
        case ShuttleStop: return 2;
        default: return 0;
    }
}
