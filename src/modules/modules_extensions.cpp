#include "modules/modules_extensions.h"

#include <algorithm>

#include "app/game.h"
#include "core/util/world_object_extensions.h"
#include "engine/world/box_area.h"
#include "modules/module_controller.h"
#include "world/center_controller.h"

Ref<ModuleController> ModulesExtensions::AnotherModule(const ModuleController& module, bool next) {
    std::vector<Ref<ModuleController>> built = Game::CurrentCenter->GetBuiltModulesExceptCells(false);
    if (!next) std::reverse(built.begin(), built.end());
    auto found = std::find_if(built.begin(), built.end(), [&](auto& one) { return one.Get() == &module; });
    return found != built.end() && ++found != built.end() ? *found : nullptr;
}

Weak<BoxArea> ModulesExtensions::ClickedBox(const SceneObject& room) {
    Weak<SceneObject> clicked = WorldObjectExtensions::FindGrandChild(room, "ClickDispatcher");
    return clicked ? clicked->Get<BoxArea>() : nullptr;
}
