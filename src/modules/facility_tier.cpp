#include "modules/facility_tier.h"

#include <array>

#include "engine/base/error.h"

namespace {
constexpr std::array shownStats = {
    Stat::Time,       Stat::EnergyProfit, Stat::WaterProfit, Stat::Food,         Stat::Health, Stat::Hygiene,
    Stat::Safety,     Stat::Joy,          Stat::Comfort,     Stat::Hp,           Stat::Damage, Stat::Speed,
    Stat::Perception, Stat::Repair,       Stat::Gems,        Stat::Biomaterials, Stat::Seats};
}

CostInfo FacilityTier::CostInfo() const {
    return {FacilitiesExtensions::IsForGems(facilityType) ? Currency::Gems : Currency::Cash, unlockCost};
}

float FacilityTier::GetCurrent(Stat stat) const {
    switch (stat) {
        case Stat::Income: return income;
        case Stat::Time: return time;
        case Stat::EnergyConsumption: return energyConsumption;
        case Stat::WaterConsumption: return waterConsumption;
        case Stat::EnergyProfit: return energyProfit;
        case Stat::WaterProfit: return waterProfit;
        case Stat::Food: return food;
        case Stat::Health: return health;
        case Stat::Hygiene: return hygiene;
        case Stat::Safety: return safety;
        case Stat::Joy: return joy;
        case Stat::Comfort: return comfort;
        case Stat::Hp: return hp;
        case Stat::Damage: return damage;
        case Stat::Speed: return speed;
        case Stat::Perception: return perception;
        case Stat::Repair: return repair;
        case Stat::Gems: return gems;
        case Stat::Biomaterials: return biomaterials;
        case Stat::Seats: return seats;
        default: throw Error("Equipment has no stat '{}'.", stat);
    }
}

std::vector<StatInfo> FacilityTier::MeaningfulStatInfos(const FacilityTier& next) const {
    std::vector<StatInfo> infos;
    auto add = [&](Stat stat) {
        if (IsChanged(next, stat)) infos.push_back(StatInfo::WithDelta(stat, GetCurrent(stat), Delta(next, stat)));
        else if (GetCurrent(stat) != 0) infos.push_back(StatInfo::NoDelta(stat, GetCurrent(stat)));
    };
    add(Stat::Income);
    for (Stat stat : shownStats) add(stat);
    return infos;
}

std::vector<StatInfo> FacilityTier::MeaningfulStatInfos(bool finalTier) const {
    std::vector<StatInfo> infos;
    if (finalTier && income != 0) infos.push_back(StatInfo::NoDelta(Stat::Income, income));
    if (!finalTier && income > 0) infos.push_back(StatInfo::WithDelta(Stat::Income, 0, income));
    for (Stat stat : shownStats)
        if (GetCurrent(stat) != 0) infos.push_back(StatInfo::NoDelta(stat, GetCurrent(stat)));
    return infos;
}

std::vector<NeedInfo> FacilityTier::Needs() const {
    std::vector<NeedInfo> needs;
    for (Stat stat : {Stat::Food, Stat::Health, Stat::Hygiene, Stat::Safety, Stat::Joy, Stat::Comfort})
        if (float delta = GetCurrent(stat); delta != 0) needs.push_back({stat, delta});
    return needs;
}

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
    sum.income += right.income;
    sum.time += right.time;
    sum.energyConsumption += right.energyConsumption;
    sum.waterConsumption += right.waterConsumption;
    sum.energyProfit += right.energyProfit;
    sum.waterProfit += right.waterProfit;
    sum.food += right.food;
    sum.health += right.health;
    sum.hygiene += right.hygiene;
    sum.safety += right.safety;
    sum.joy += right.joy;
    sum.comfort += right.comfort;
    sum.hp += right.hp;
    sum.damage += right.damage;
    sum.speed += right.speed;
    sum.perception += right.perception;
    sum.repair += right.repair;
    sum.gems += right.gems;
    sum.biomaterials += right.biomaterials;
    sum.seats += right.seats;
    return sum;
}
