#include "progression/lead_to.h"

#include <algorithm>

void LeadTo(ModuleController& room) {
    room.FocusOnModule();
    room.OpenModuleScreen();
}

Ref<ModuleController> FirstIn(ModuleState state, const std::vector<Ref<ModuleController>>& rooms) {
    auto found = std::ranges::find(rooms, state, &ModuleController::CurrentState);
    return found != rooms.end() ? *found : nullptr;
}
