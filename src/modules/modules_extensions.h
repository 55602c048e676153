#pragma once
#include "engine/base/object.h"

class ModuleController;

namespace ModulesExtensions {
// The built room after or before this one in the center's order; none at either end.
Ref<ModuleController> AnotherModule(const ModuleController& module, bool next);
}  // namespace ModulesExtensions
