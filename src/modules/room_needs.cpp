/*
 * Finds the first thing that a built room is missing, by going through a fixed table of needs. A
 * need counts as met once one built piece is of a type it accepts; otherwise the first piece that
 * would meet it is returned with the text to show.
 */
#include "modules/room_needs.h"

#include <algorithm>

#include "modules/facilities_module.h"

namespace {

struct Need {
    ModuleType room;
    std::vector<FacilityType> oneOf;
    const char* text;
};

const std::vector<Need>& Needs() {
    using enum FacilityType;
    // Order matters where a room has several entries: a dining hall is asked for its desk before
    // its tables.
    static const std::vector<Need> needs{
        {ModuleType::Kitchen, {Kitchen_Plita}, "{room.lacks.kitchen_plita}"},
        {ModuleType::DiningHall, {Dining_Desk}, "{room.lacks.dining_desk}"},
        {ModuleType::DiningHall, {Dining_Table, Dining_SmallTable}, "{room.lacks.dining_table}"},
        {ModuleType::Laboratory, {Lab_ChemicalStove}, "{room.lacks.lab_chemicalstove}"},
        {ModuleType::MedicalOffice, {MedicalOffice_Bed}, "{room.lacks.medicaloffice_bed}"},
        {ModuleType::Infirmary, {Infirmary_Bed, Infirmary_Rastvory}, "{room.lacks.infirmary_bed}"},
        {ModuleType::Psychotherapy, {Psychotherapy_Office}, "{room.lacks.psychotherapy_office}"},
        {ModuleType::Garage, {Garage_Burner, Garage_RaidersTools}, "{room.lacks.tools}"},
        {ModuleType::Workshop,
         {TrollFactory_Computer, TrollFactory_Server, TrollFactory_Dish, Studio_Workstation, Studio_FrameMachine,
          Studio_VarnishingMachine, Ammunition_ReloadingBench, Ammunition_Furnace, Ammunition_PowderMill},
         "{room.lacks.tools}"},
        {ModuleType::Yard,
         {Yard_Bench, Yard_Bonfire, Yard_Guitar, Yard_Drinks, Yard_HotDrinks, Yard_Workouts, Yard_Football,
          Yard_DanceFloor, Yard_Pump, Yard_Sunbed},
         "{room.lacks.yard}"}};
    return needs;
}

}  // namespace

std::optional<RoomLack> LackOf(const ModuleController& room) {
    auto* equipped = dynamic_cast<const FacilitiesModuleController*>(&room);
    if (!equipped || !room.IsBuilt()) return std::nullopt;
    const std::vector<Weak<IFacility>>& pieces = equipped->Facilities();
    for (const Need& need : Needs()) {
        if (need.room != room.ModuleType()) continue;
        auto wouldDo = [&need](const Weak<IFacility>& piece) {
            return std::ranges::find(need.oneOf, piece->FacilityType()) != need.oneOf.end();
        };
        if (std::ranges::any_of(pieces, [&](const auto& one) { return one->IsBuilt() && wouldDo(one); })) continue;
        // No suitable piece is built at this point, so the first match is one still to be bought.
        // With table, small table and desk at 0, 1 and 2 and nothing built, the desk's need gives
        // 2; once it stands, the next gives 0.
        auto first = std::ranges::find_if(pieces, wouldDo);
        // A need that no piece of this room could meet is passed over, not reported.
        if (first != pieces.end()) return RoomLack{int(first - pieces.begin()), LocalizableText(need.text)};
    }
    return std::nullopt;
}
