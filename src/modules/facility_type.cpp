/*
 * Sorts equipment types in two ways: by the currency that pays for them, from a fixed list, and by
 * whether they lie within the range of some kind of room.
 */
#include "modules/facility_type.h"

#include <algorithm>

bool FacilitiesExtensions::IsForGems(FacilityType type) {
    switch (type) {
        case Cell_BedMeds_For_Gems:
        case Lab_ZavavoTransformer:
        case Yard_Fountain:
        case Dining_ZavavoNebulizer:
        case Admissions_Statue:
        case Kitchen_Stocks:
        case General_ZavavoEmitter:
        case Psychotherapy_TeddyBear:
        case ShuttleStop_Shuttle:
        case ShuttleStop_Schedule:
        case ShuttleStop_Decor:
        case Orderlies_Vaccine: return true;
        default: return false;
    }
}

bool FacilitiesExtensions::IsApplicable(FacilityType type) {
    // A new kind of room needs its check in this array, or its equipment counts as not applicable.
    // `Generic`, being 1, lies in no range and fails them all.
    constexpr bool (*kinds[])(FacilityType) = {
        IsEnergySource, IsWaterSource,       IsCell,         IsLab,          IsMedOffice,     IsYard,
        IsDining,       IsAdmissions,        IsKitchen,      IsInfirmary,    IsPsychotherapy, IsTrollFactory,
        IsStudio,       IsAmmunitionFactory, IsBiomaterials, IsGeneticsLab,  IsInjection,     IsGarage,
        IsShuttleStop,  IsOrderlies,         IsMaintenance,  IsCashTransport};
    return std::ranges::any_of(kinds, [type](auto isOfKind) { return isOfKind(type); });
}
