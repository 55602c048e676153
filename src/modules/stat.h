#pragma once
#include "engine/base/enum.h"

// What equipment does, and what screens show beside an icon.
ENUM(Stat, None = 0, Income = 10, Time = 11, EnergyConsumption = 30, WaterConsumption = 31, EnergyProfit = 60,
     WaterProfit = 61, Food = 90, Health = 91, Hygiene = 92, Safety = 93, Joy = 94, Comfort = 95, Hp = 120,
     Damage = 121, Speed = 122, Perception = 123, Repair = 150, Gems = 151, Biomaterials = 152, Seats = 153,
     Doses = 154, CraftedFood = 155, CraftedMeds = 156, Outbreak = 300, Cured = 301, Attention = 450,
     SpecialPatient = 451);
