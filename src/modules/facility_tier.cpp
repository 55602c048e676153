/*
 * Reads, compares and adds up the numbers of one level of equipment through a single table that
 * pairs a stat with the field holding it. Lookup, the lists for screens and addition all walk this
 * table, so a field missing from it can't be read by stat and isn't summed. The type and the
 * unlock cost stand outside the table and are handled separately. Because the fields are ints and
 * floats, each access goes through a visit of the member pointer.
 */
#include "modules/facility_tier.h"

#include <algorithm>
#include <array>
#include <span>
#include <variant>

#include "engine/base/error.h"
#include "patients/needs.h"

namespace {

// What equipment gives and takes, in the order of all screens.
struct Line {
    Stat stat;
    std::variant<int FacilityTier::*, float FacilityTier::*> value;
};
// The order matters: `shown` cuts off the last two of these 20 entries by count, so both
// consumptions must stay at the end and a new visible stat goes before them.
constexpr std::array lines = {Line{Stat::Income, &FacilityTier::income},
                              Line{Stat::Time, &FacilityTier::time},
                              Line{Stat::EnergyProfit, &FacilityTier::energyProfit},
                              Line{Stat::WaterProfit, &FacilityTier::waterProfit},
                              Line{Stat::Food, &FacilityTier::food},
                              Line{Stat::Health, &FacilityTier::health},
                              Line{Stat::Hygiene, &FacilityTier::hygiene},
                              Line{Stat::Safety, &FacilityTier::safety},
                              Line{Stat::Joy, &FacilityTier::joy},
                              Line{Stat::Comfort, &FacilityTier::comfort},
                              Line{Stat::Hp, &FacilityTier::hp},
                              Line{Stat::Damage, &FacilityTier::damage},
                              Line{Stat::Speed, &FacilityTier::speed},
                              Line{Stat::Perception, &FacilityTier::perception},
                              Line{Stat::Repair, &FacilityTier::repair},
                              Line{Stat::Gems, &FacilityTier::gems},
                              Line{Stat::Biomaterials, &FacilityTier::biomaterials},
                              Line{Stat::Seats, &FacilityTier::seats},
                              Line{Stat::EnergyConsumption, &FacilityTier::energyConsumption},
                              Line{Stat::WaterConsumption, &FacilityTier::waterConsumption}};
constexpr std::span shown(lines.data(), lines.size() - 2);  // nobody lists what it consumes

}  // namespace

CostInfo FacilityTier::CostInfo() const {
    return {FacilitiesExtensions::IsForGems(facilityType) ? Currency::Gems : Currency::Cash, unlockCost};
}

float FacilityTier::GetCurrent(Stat stat) const {
    auto line = std::ranges::find(lines, stat, &Line::stat);
    if (line == lines.end()) throw Error("Equipment has no stat '{}'.", stat);
    return std::visit([this](auto value) { return float(this->*value); }, line->value);
}

std::vector<StatInfo> FacilityTier::MeaningfulStatInfos(const FacilityTier& next) const {
    std::vector<StatInfo> infos;
    for (const Line& line : shown) {
        float current = GetCurrent(line.stat);
        // A changed stat is listed even when it is 0 now: food going from 0 to 3 gives current 0
        // and delta 3, while an unchanged 0 is left out.
        if (IsChanged(next, line.stat))
            infos.push_back(StatInfo::WithDelta(line.stat, current, Delta(next, line.stat)));
        else if (current != 0) infos.push_back(StatInfo::NoDelta(line.stat, current));
    }
    return infos;
}

std::vector<StatInfo> FacilityTier::MeaningfulStatInfos(bool finalTier) const {
    std::vector<StatInfo> infos;
    for (const Line& line : shown) {
        float current = GetCurrent(line.stat);
        // Before the final tier, an income of 50 is listed as current 0 with delta 50; on the
        // final tier it is a plain 50.
        bool isGained = line.stat == Stat::Income && !finalTier;
        if (isGained && current > 0) infos.push_back(StatInfo::WithDelta(line.stat, 0, current));
        else if (!isGained && current != 0) infos.push_back(StatInfo::NoDelta(line.stat, current));
    }
    return infos;
}

std::vector<NeedInfo> FacilityTier::Needs() const {
    std::vector<NeedInfo> needs;
    // Each stat in `needStats` must be in the table, or GetCurrent throws. Only stat and delta are
    // filled; current and max stay 0.
    for (Stat stat : needStats)
        if (float delta = GetCurrent(stat); delta != 0) needs.push_back({stat, delta});
    return needs;
}

// Adds everything first, then puts back this side's own price and consumption.
FacilityTier FacilityTier::WithBound(const FacilityTier& right) const {
    FacilityTier sum = *this + right;
    sum.unlockCost = unlockCost;
    sum.energyConsumption = energyConsumption;
    sum.waterConsumption = waterConsumption;
    return sum;
}

FacilityTier FacilityTier::operator+(const FacilityTier& right) const {
    FacilityTier sum = *this;
    sum.unlockCost += right.unlockCost;
    for (const Line& line : lines) std::visit([&](auto value) { sum.*value += right.*value; }, line.value);
    return sum;
}
