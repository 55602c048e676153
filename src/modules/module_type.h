#pragma once
#include "engine/base/enum.h"

// The kinds of rooms. Analytics and quests use the names; saves use the numbers.
ENUM(ModuleType, None = 0,  //
     Energy = 100, Water, Admissions, OrderliesRoom, Kitchen, MaintenanceRoom, Laboratory, Infirmary, Psychotherapy,
     Sector, BuildersRoom, Workshop, Garage, Headquarters, Biomaterials, GeneticsLab, Injection, ShuttleStop,
     IntensiveTherapy = 200, DiningHall, Yard, Block,  // of a sector
     Cell = 300, MedicalOffice,                        // of a block
     Generic = 700);

// `None`: nobody has decided yet. `NotAvailable`: what it belongs to is not built.
ENUM(ModuleState, None = 0, NotAvailable = 3, Available = 6, Constructing = 9, Built = 12);

// The last state that a room with this number has reached, whoever wrote it.
constexpr ModuleState Known(ModuleState state) {
    using enum ModuleState;
    return state >= Built          ? Built
           : state >= Constructing ? Constructing
           : state >= Available    ? Available
           : state >= NotAvailable ? NotAvailable
                                   : None;
}
