#pragma once
#include <array>

#include "core/ecs/component.h"
#include "modules/facility_tier.h"

class PatientStatusComponent;

// What patients need to feel well, in the order of all lists and saves.
constexpr std::array needStats{Stat::Food, Stat::Health, Stat::Hygiene, Stat::Safety, Stat::Joy, Stat::Comfort};

// 1: wants for nothing.
using NeedRates = std::array<float, needStats.size()>;
float AggressionOf(NeedRates rates);  // 0 to 1, by the needs that are met worst

// What a designer decides about a need,
struct StatSettings {
    float max = 100, start = 80, decreaseRatePerHour = 10;  // an hour of the center's clock
    FIELDS(max, start, decreaseRatePerHour);
};
class PatientSettingsComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(PatientSettingsComponent);
    FIELDS(food, health, hygiene, safety, joy, comfort);
    StatSettings food, health, hygiene, safety, joy, comfort;
    const StatSettings& Of(Stat stat) const;
};

// and about it in one sector.
struct StatModifier {
    float maxFactor = 1, startFactor = 1, decreaseRateFactor = 1;
    FIELDS(maxFactor, startFactor, decreaseRateFactor);
};
class SectorStatModifiersComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(SectorStatModifiersComponent);
    FIELDS(food, health, hygiene, safety, joy, comfort);
    StatModifier food, health, hygiene, safety, joy, comfort;
    const StatModifier& Of(Stat stat) const;
};

// One need of one patient. Its value lives in his status, and is saved there.
class NeedController {
public:
    NeedController(Stat stat, const StatSettings& settings, const StatModifier& modifier,
                   Ref<PatientStatusComponent> status);
    Stat StatType() const { return stat; }
    float Current() const;
    float Max() const { return max; }
    float Rate() const { return max > 0 ? Current() / max : 0; }

    void ResetCurrent() { SetCurrent(start); }
    void Tick(float hours) { SetCurrent(Current() - decreaseRatePerHour * hours); }
    void Apply(float delta);  // something did him good, or harm

private:
    void SetCurrent(float to);
    Stat stat;
    float max, start, decreaseRatePerHour;
    Ref<PatientStatusComponent> status;
};

// On the game's broker.
struct NeedIncreaseMessage {
    Stat stat;
    int amount;  // below 0: it fell
};
