#include "progression/lead_to.h"

#include <algorithm>

#include "app/game.h"
#include "modules/facilities_module.h"
#include "patients/patients_fellowship.h"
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

// More patients need more beds.
static bool LeadToNextWard() {
    for (ModuleType type : {ModuleType::Cell, ModuleType::Block, ModuleType::Sector})
        if (Ref<ModuleController> room = FirstIn(ModuleState::Available, Game::CurrentCenter->GetModules(type)))
            return LeadTo(*room), true;
    return false;
}

// To the first of them that cash can make better.
static bool LeadToBetter(ModuleType type) {
    auto canBeBetter = [](const Weak<IFacility>& piece) {
        return !piece->IsFinalTier() && piece->NextTierCost().currency == Currency::Cash;
    };
    for (const Ref<ModuleController>& room : Game::CurrentCenter->GetBuiltModules(type)) {
        auto equipped = As<FacilitiesModuleController>(room);
        if (!equipped || std::ranges::none_of(equipped->Facilities(), canBeBetter)) continue;
        room->FocusOnModule();
        ShowForMore(equipped);
        return true;
    }
    return false;
}

void LeadToBeds() {
    if (!LeadToNextWard()) LeadToBetter(ModuleType::Cell);
}

void LeadToCures() {
    if (LeadToNextWard()) return;
    constexpr float full = 0.8f;  // some are always being changed
    const PatientsFellowship& patients = *Game::CurrentCenter->PatientsFellowship();
    bool areBedsFull = float(patients.PatientsAmount().Value()) >= full * float(patients.PatientsCap());
    if (areBedsFull || !LeadToBetter(ModuleType::Admissions))
        UiManager::Instance()->ShowUiElement(UiElementType::Patients);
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
