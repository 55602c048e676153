/*
 * Numbers the types of equipment in blocks, one for each kind of room, and tells the kind of a
 * type by comparing its number with the two marks around its block. Nothing is stored per type: a
 * new one belongs to a room simply because its number lies between the marks. Enumerators without
 * a number count on from the one before, so inserting one in the middle of a run shifts those
 * after it, up to the next explicit number. New equipment therefore belongs after the last of its
 * run or in place of a reserve.
 */
#pragma once
#include "engine/base/enum.h"

// Every kind of equipment. Saves, content and the tests below rely on the numbers; `_First` and `_Final` only mark
// where the equipment of one kind of room begins and ends.
ENUM(FacilityType, None = 0, Generic = 1,  //
     Energy_First = 19, Energy_Generator, Energy_Battery, Energy_OilPump, Energy_Active_First = 30, Energy_OilDrill,
     Energy_BigOilDrill, Energy_Active_Reserve_1, Energy_Final = 38,  //
     Water_First = 39, Water_Tower, Water_Tank, Water_Active_First = 49, Water_WaterDrill, Water_BigWaterDrill,
     Water_Active_Reserve_1, Water_Final = 59,  //
     Cell_First = 100, Cell_Bed, Cell_Toilet, Cell_Table, Cell_Ventilation, Cell_Chair, Cell_TV, Cell_Lamp, Cell_Shower,
     Cell_Grill, Cell_ARMirror, Cell_QuartzLamp, Cell_Sanitizer, Cell_ScratchingPost, Cell_Aquarium, Cell_SatteliteDish,
     Cell_CCTV, Cell_BedMeds, Cell_BedMeds_For_Gems, Cell_DoubleBed, Cell_Reserve_1, Cell_Reserve_2, Cell_Final = 399,
     Laboratory_First = 400, Lab_ChemicalStove, Lab_Hood, Lab_Heater, Lab_Centrifuge, Lab_Fridge, Lab_Distiller,
     Lab_Boiler, Lab_ZavavoTransformer, Lab_Reserve_1, Lab_Reserve_2, Laboratory_Final = 499,  //
     MedicalOffice_First = 600, MedicalOffice_Bed, MedicalOffice_Chair, MedicalOffice_Desinfection,
     MedicalOffice_Tranquilizer, MedicalOffice_Reserve_1, MedicalOffice_Reserve_2, MedicalOffice_Reserve_3,
     MedicalOffice_Final = 699,  //
     Yard_First = 800, Yard_Trees, Yard_Bonfire, Yard_Bench, Yard_Guitar, Yard_Drinks, Yard_Workouts, Yard_Klumba,
     Yard_Football, Yard_DanceFloor, Yard_WatchTower, Yard_HotDrinks, Yard_Pump, Yard_Fountain, Yard_CandyCane,
     Yard_PalmTrees, Yard_Sunbed, Yard_Reserve_1, Yard_Final = 899,  //
     Dining_First = 1000, Dining_Desk, Dining_Table, Dining_Cooler, Dining_TV, Dining_QuartzLamp, Dining_CCTV,
     Dining_ZavavoNebulizer, Dining_SmallTable, Dining_Reserve_1, Dining_Final = 1099,  //
     Admissions_First = 1200, Admissions_Gateway, Admissions_Decor, Admissions_Desinfection, Admissions_CCTV,
     Admissions_Statue, Admissions_DubaiCastle, Admissions_Reserve_1, Admissions_Final = 1299,  //
     Kitchen_First = 1400, Kitchen_Plita, Kitchen_Ogorod, Kitchen_Stocks, Kitchen_Reserve_1, Kitchen_Reserve_2,
     Kitchen_Final = 1499,  //
     Infirmary_First = 1600, Infirmary_Bed, Infirmary_Rastvory, Infirmary_Monitor, Infirmary_KomnataMRT, Infirmary_XRay,
     Infirmary_LaserGenerator, General_ZavavoEmitter, Infirmary_Final = 1699,  //
     Psychotherapy_First = 1800, Psychotherapy_Office, Psychotherapy_QuartzLamp, Psychotherapy_TeddyBear,
     Psychotherapy_Final = 1899,  //
     TrollFactory_First = 2000, Workshop_First = 2000, TrollFactory_Computer = 2001, TrollFactory_WiFi,
     TrollFactory_Dish, TrollFactory_Server, TrollFactory_CCTV, TrollFactory_Final = 2099,  //
     Studio_First = 2100, Studio_Workstation, Studio_FrameMachine, Studio_VarnishingMachine, Studio_Paints, Studio_CCTV,
     Studio_Final = 2199,  //
     Ammunition_First = 2200, Ammunition_ReloadingBench, Ammunition_Furnace, Ammunition_PowderMill, Ammunition_Tools,
     Ammunition_CCTV, Ammunition_Final = 2299, Workshop_Final = 2299,  //
     Biomaterials_First = 2300, Biomaterials_Chair, Biomaterials_Station, Biomaterials_Final = 2319,
     Genetics_First = 2320, Genetics_VaccineStation, Genetics_Lamp, Genetics_Final = 2339,  //
     Injection_First = 2340, Injection_Bed, Injection_Reserve, Injection_Final = 2359,      //
     Garage_First = 2800, Garage_RaidersCar, Garage_Burner, Garage_RaidersTools, Garage_Final = 2815,
     ShuttleStop_First = 2830, ShuttleStop_Shuttle, ShuttleStop_Schedule, ShuttleStop_Decor, ShuttleStop_Final = 2845,
     Abilities_Final = 2999,  //
     Orderlies_First = 3000, Orderlies_PersonalProtection, Orderlies_DurableSuits, Orderlies_LightweightSuits,
     Orderlies_Surveillance, Orderlies_WalkieTalkie, Orderlies_ControlRoom, Orderlies_Arsenal, Orderlies_Vaccine,
     Orderlies_Reserve_1, Orderlies_Reserve_2, Orderlies_Final = 3099,  //
     Maintenance_First = 3200, Maintenance_Equipment, Maintenance_Stuff, Maintenance_Reserve_1, Maintenance_Reserve_2,
     Maintenance_Final = 3299,  //
     Headquarters_First = 3400, Headquarters_Transport, Headquarters_Reserve_1, Headquarters_Reserve_2,
     Headquarters_Final = 3499);

namespace FacilitiesExtensions {
using enum FacilityType;

// Decided by a list in the source file and not by a range, so a new type costs cash until it is
// added there.
bool IsForGems(FacilityType type);     // is paid with gems, not with cash
bool IsApplicable(FacilityType type);  // can stand in a room: no mark, and not `Generic`

// The kinds of rooms that a piece of equipment may belong to.
constexpr bool IsBetween(FacilityType first, FacilityType type, FacilityType final) {
    // Both ends are excluded, which keeps the marks themselves from counting as equipment: for
    // cells 101 to 398 pass, while 100 and 399 do not. A number within the block that has no name
    // passes as well.
    return type > first && type < final;
}
constexpr bool IsEnergySource(FacilityType t) {
    // The mark at 30 lies inside the block of 19 to 38, so the range alone would let it through.
    // The generator at 20 and the oil drill at 31 pass, 30 doesn't.
    return IsBetween(Energy_First, t, Energy_Final) && t != Energy_Active_First;
}
// Has an inner mark too, at 49, between the tank at 41 and the water drill at 50; it must be
// excluded by name.
constexpr bool IsWaterSource(FacilityType t) {
    return IsBetween(Water_First, t, Water_Final) && t != Water_Active_First;
}
constexpr bool IsCell(FacilityType t) { return IsBetween(Cell_First, t, Cell_Final); }
// The block is 400 to 499, and its reserves count as lab equipment like the rest, since only the
// number is compared.
constexpr bool IsLab(FacilityType t) { return IsBetween(Laboratory_First, t, Laboratory_Final); }
constexpr bool IsMedOffice(FacilityType t) { return IsBetween(MedicalOffice_First, t, MedicalOffice_Final); }
constexpr bool IsYard(FacilityType t) { return IsBetween(Yard_First, t, Yard_Final); }
constexpr bool IsDining(FacilityType t) { return IsBetween(Dining_First, t, Dining_Final); }
constexpr bool IsAdmissions(FacilityType t) { return IsBetween(Admissions_First, t, Admissions_Final); }
constexpr bool IsKitchen(FacilityType t) { return IsBetween(Kitchen_First, t, Kitchen_Final); }
// Includes `General_ZavavoEmitter` in spite of its prefix: it follows the laser generator as 1607,
// below the final mark at 1699.
constexpr bool IsInfirmary(FacilityType t) { return IsBetween(Infirmary_First, t, Infirmary_Final); }
constexpr bool IsPsychotherapy(FacilityType t) { return IsBetween(Psychotherapy_First, t, Psychotherapy_Final); }
// `Workshop_First` shares the number 2000 with the first mark of this block, so the two are equal
// in comparisons and can't both be cases of one switch.
constexpr bool IsTrollFactory(FacilityType t) { return IsBetween(TrollFactory_First, t, TrollFactory_Final); }
constexpr bool IsStudio(FacilityType t) { return IsBetween(Studio_First, t, Studio_Final); }
// Ends at 2299, a number shared with `Workshop_Final`; the workshop marks thus enclose the troll
// factory, the studio and this block.
constexpr bool IsAmmunitionFactory(FacilityType t) { return IsBetween(Ammunition_First, t, Ammunition_Final); }
// This block and the next two are only 20 numbers wide: 2301 to 2318 are usable here, and 2320
// already begins genetics.
constexpr bool IsBiomaterials(FacilityType t) { return IsBetween(Biomaterials_First, t, Biomaterials_Final); }
constexpr bool IsGeneticsLab(FacilityType t) { return IsBetween(Genetics_First, t, Genetics_Final); }
constexpr bool IsInjection(FacilityType t) { return IsBetween(Injection_First, t, Injection_Final); }
constexpr bool IsGarage(FacilityType t) { return IsBetween(Garage_First, t, Garage_Final); }
// Accepts 2831 to 2844. `Abilities_Final` at 2999 lies beyond this block and belongs to no kind of
// room.
constexpr bool IsShuttleStop(FacilityType t) { return IsBetween(ShuttleStop_First, t, ShuttleStop_Final); }
constexpr bool IsOrderlies(FacilityType t) { return IsBetween(Orderlies_First, t, Orderlies_Final); }
constexpr bool IsMaintenance(FacilityType t) { return IsBetween(Maintenance_First, t, Maintenance_Final); }
// Goes by the headquarters marks, so 3401 to 3498 count, the reserves included.
constexpr bool IsCashTransport(FacilityType t) { return IsBetween(Headquarters_First, t, Headquarters_Final); }

// These add to what there is of energy and water by standing there; others of their kind need workers.
constexpr bool IsEnergyPassive(FacilityType t) { return IsBetween(Energy_First, t, Energy_Active_First); }
// Stops before the inner mark at 49: the tower at 40 and the tank at 41 pass, the drills from 50
// on don't. A new passive source must therefore get a number below 49.
constexpr bool IsWaterPassive(FacilityType t) { return IsBetween(Water_First, t, Water_Active_First); }
}  // namespace FacilitiesExtensions
