#pragma once
#include <vector>

#include "economy/price.h"
#include "modules/facility_type.h"
#include "modules/stat.h"

// A stat as screens show it, with how it is about to change.
struct StatInfo {
    Stat stat{};
    float current = 0;
    bool hasDelta = false;
    float delta = 0;
    static StatInfo NoDelta(Stat stat, float current) { return {stat, current}; }
    static StatInfo WithDelta(Stat stat, float current, float delta) { return {stat, current, true, delta}; }
    bool operator==(const StatInfo&) const = default;
};

// What something does to a need of a patient, and how he stands.
struct NeedInfo {
    Stat stat{};
    float delta = 0, current = 0, max = 0;
};

// What a piece of equipment gives and takes at one of its levels.
struct FacilityTier {
    FacilityType facilityType{};
    int unlockCost = 0;
    float income = 0, time = 0;  // time: seconds
    int energyConsumption = 0, waterConsumption = 0, energyProfit = 0, waterProfit = 0;
    int food = 0, health = 0, hygiene = 0, safety = 0, joy = 0, comfort = 0;
    int hp = 0, damage = 0;
    float speed = 0;
    int perception = 0;
    float repair = 0;
    int gems = 0, biomaterials = 0, seats = 0;
    FIELDS(facilityType, unlockCost, income, time, energyConsumption, waterConsumption, energyProfit, waterProfit, food,
           health, hygiene, safety, joy, comfort, hp, damage, speed, perception, repair, gems, biomaterials, seats);

    ::CostInfo CostInfo() const;  // before the room and the center add theirs

    float GetCurrent(Stat stat) const;  // throws for a stat that equipment has not
    float Delta(const FacilityTier& next, Stat stat) const { return next.GetCurrent(stat) - GetCurrent(stat); }
    bool IsChanged(const FacilityTier& next, Stat stat) const { return Delta(next, stat) != 0; }

    // What there is to say about it, in the order of all screens. Consumption is never in these lists.
    std::vector<StatInfo> MeaningfulStatInfos(const FacilityTier& next) const;
    std::vector<StatInfo> MeaningfulStatInfos(bool finalTier) const;  // not final: income counts as gained

    bool operator==(const FacilityTier&) const = default;
    std::vector<NeedInfo> Needs() const;  // that it serves, in the order of all lists

    FacilityTier operator+(const FacilityTier& right) const;
    // Strengthened by other equipment, which changes neither its price nor what it consumes.
    FacilityTier WithBound(const FacilityTier& right) const;
};
