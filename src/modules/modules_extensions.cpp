#include "modules/modules_extensions.h"

#include <algorithm>

#include "app/game.h"
#include "modules/module_controller.h"
#include "world/center_controller.h"

Ref<ModuleController> ModulesExtensions::AnotherModule(const ModuleController& module, bool next) {
    std::vector<Ref<ModuleController>> built = Game::CurrentCenter->GetBuiltModulesExceptCells(false);
    if (!next) std::reverse(built.begin(), built.end());
    auto found = std::find_if(built.begin(), built.end(), [&](auto& one) { return one.Get() == &module; });
    return found != built.end() && ++found != built.end() ? *found : nullptr;
}
