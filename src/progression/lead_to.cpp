#include "progression/lead_to.h"

#include <algorithm>

#include "app/game.h"
#include "modules/facilities_module.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

void LeadTo(ModuleController& room) {
    room.FocusOnModule();
    room.OpenModuleScreen();
}

void LeadTo(ModuleController& room, int equipment) {
    room.FocusOnModule();
    room.OpenModuleScreen([equipment](UIElement* opened) {
        if (auto* screen = dynamic_cast<IEquipmentScreen*>(opened)) screen->Select(equipment);
    });
}

void LeadToBeds() {
    const CenterController& center = *Game::CurrentCenter;
    for (ModuleType type : {ModuleType::Cell, ModuleType::Block, ModuleType::Sector})
        if (Ref<ModuleController> room = FirstIn(ModuleState::Available, center.GetModules(type))) return LeadTo(*room);
    if (Ref<ModuleController> room = FirstIn(ModuleState::Built, center.GetModules(ModuleType::Cell))) LeadTo(*room);
}

Ref<ModuleController> FirstIn(ModuleState state, const std::vector<Ref<ModuleController>>& rooms) {
    auto found = std::ranges::find(rooms, state, &ModuleController::CurrentState);
    return found != rooms.end() ? *found : nullptr;
}

void ShowForMore(const Ref<FacilitiesModuleController>& room) {
    auto choose = [](UIElement* opened) {
        if (auto* screen = dynamic_cast<IEquipmentScreen*>(opened)) screen->SelectCheapest();
    };
    UiCommand::FromType(UiElementType::ModuleBuiltGeneric, room)->Callback(choose)->EnqueueCommand();
}
