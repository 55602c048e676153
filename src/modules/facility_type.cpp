#include "modules/facility_type.h"

bool FacilitiesExtensions::IsForGems(FacilityType type) {
    using enum FacilityType;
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

bool FacilitiesExtensions::IsEnergyPassive(FacilityType type) {
    return type > FacilityType::Energy_First && type < FacilityType::Energy_Active_First;
}
bool FacilitiesExtensions::IsWaterPassive(FacilityType type) {
    return type > FacilityType::Water_First && type < FacilityType::Water_Active_First;
}
