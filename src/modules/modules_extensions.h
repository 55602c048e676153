#pragma once
#include "engine/base/object.h"
#include "modules/module_type.h"

class ModuleController;

namespace ModulesExtensions {
constexpr bool GeneratesIncome(ModuleType type) { return type == ModuleType::Cell; }  // by itself, every hour

// The built room after or before this one in the center's order; none at either end. From a cell one gets to the next
// one of its block, round and round.
Ref<ModuleController> AnotherModule(const ModuleController& module, bool next);

// What to build before this room can be: the one around it, or an earlier cell. Itself when nothing is in the way.
Ref<ModuleController> FirstToBuild(const Ref<ModuleController>& module);

// How the screen of such a room looks here. 0: as everywhere; 1: as the first event, whose rooms are full of tools; 2:
// as the second, whose rooms nobody else has.
int SkinIndex(ModuleType type);
}  // namespace ModulesExtensions
