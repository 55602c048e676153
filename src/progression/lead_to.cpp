/*
 * Brings the player to a room by focusing on it and then opening its screen; the other functions
 * pick that room from the current center by type and state, and fall back when no ward can be
 * begun.
 */
#include "progression/lead_to.h"

#include <algorithm>

#include "app/game.h"
#include "ui/ui_element.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

void LeadTo(ModuleController& room, int equipment) {
    room.FocusOnModule();
    room.OpenModuleScreen(SelectEquipment(equipment));
}

static bool LeadToNextWard() {
    const CenterController& center = *Game::CurrentCenter;
    // Only the first available room of each type is looked at, so a blocked cell moves the search
    // on to blocks, not to a second cell.
    for (ModuleType type : {ModuleType::Cell, ModuleType::Block, ModuleType::Sector})
        if (Ref<ModuleController> room = FirstIn(ModuleState::Available, center.GetModules(type));
            room && !room->IsBlocked().Value()) {  // else another comes first, and is being built
            LeadTo(*room);
            return true;
        }
    return false;
}

void LeadToBeds() {
    if (!LeadToNextWard()) LeadToFirst(ModuleType::Cell);
}

void LeadToCures() {
    if (!LeadToNextWard()) UiCommand::FromType(UiElementType::Patients)->Force()->EnqueueCommand();
}

void LeadToFirst(ModuleType type) {
    std::vector<Ref<ModuleController>> rooms = Game::CurrentCenter->GetModules(type);
    if (!rooms.empty()) LeadTo(*rooms.front());
}

Ref<ModuleController> FirstIn(ModuleState state, const std::vector<Ref<ModuleController>>& rooms) {
    auto found = std::ranges::find(rooms, state, &ModuleController::CurrentState);
    return found != rooms.end() ? *found : nullptr;
}
