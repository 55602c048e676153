#include "progression/lead_to.h"

#include <algorithm>

#include "app/game.h"
#include "modules/facilities_module.h"
#include "modules/room_needs.h"
#include "patients/patients_fellowship.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

void LeadTo(ModuleController& room) {
    std::optional<RoomLack> lack = LackOf(room);
    LeadTo(room, lack ? lack->piece : 0);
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

bool LeadToBetter(ModuleType type) {
    auto canBeBetter = [](const Weak<IFacility>& piece) { return !piece->IsFinalTier() && !piece->IsForGems(); };
    for (const Ref<ModuleController>& room : Game::CurrentCenter->GetBuiltModules(type)) {
        auto equipped = As<FacilitiesModuleController>(room);
        if (!equipped || std::ranges::none_of(equipped->Facilities(), canBeBetter)) continue;
        room->FocusOnModule();
        return ShowForMore(equipped), true;
    }
    return false;
}

// The cheapest step of those that let patients in.
static bool LeadToGateway() {
    for (const Ref<ModuleController>& room : Game::CurrentCenter->GetBuiltModules(ModuleType::Admissions)) {
        auto equipped = As<FacilitiesModuleController>(room);
        if (!equipped) continue;
        const std::vector<Weak<IFacility>>& pieces = equipped->Facilities();
        int cheapest = -1;
        for (int i = 0; i < int(pieces.size()); i++)
            if (pieces[i]->FacilityType() == FacilityType::Admissions_Gateway && !pieces[i]->IsFinalTier() &&
                (cheapest < 0 || pieces[i]->NextTierCost() < pieces[cheapest]->NextTierCost()))
                cheapest = i;
        if (cheapest >= 0) return LeadTo(*room, cheapest), true;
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
    if (areBedsFull || !LeadToGateway()) UiManager::Instance()->ShowUiElement(UiElementType::Patients);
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
