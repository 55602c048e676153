/*
 * Computes the needs of patients from designer settings, the modifiers of a sector and the values
 * saved in the patient's status. A NeedController holds only limits and rates; it reads and writes
 * its value in the status list, at the place the need has in needStats.
 */
#include "patients/needs.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "agents/outbreak.h"
#include "app/game.h"
#include "engine/base/error.h"
#include "patients/patient.h"
#include "world/center_controller.h"

namespace {

template <class Owner, class T>
const T& MemberOf(const Owner& owner, Stat stat) {
    switch (stat) {
        case Stat::Food: return owner.food;
        case Stat::Health: return owner.health;
        case Stat::Hygiene: return owner.hygiene;
        case Stat::Safety: return owner.safety;
        case Stat::Joy: return owner.joy;
        case Stat::Comfort: return owner.comfort;
        default: throw Error("'{}' is no need of patients.", stat);
    }
}

}  // namespace

// Takes a copy, so sorting leaves the caller's order alone. With an amount of 2 and lowest rates
// of 0.2 and 0.4 the result is 1 - 0.6 / 2 = 0.7. The amount must lie between 1 and the number of
// needs.
float AggressionOf(NeedRates rates) {
    int worst = Game::CurrentCenter->MechanicSettings<OutbreakGlobalSettings>()->aggressionStatsAmount;
    std::ranges::sort(rates);
    return 1 - std::accumulate(rates.begin(), rates.begin() + worst, 0.f) / float(worst);
}

const StatSettings& PatientSettingsComponent::Of(Stat stat) const {
    return MemberOf<PatientSettingsComponent, StatSettings>(*this, stat);
}
const StatModifier& SectorStatModifiersComponent::Of(Stat stat) const {
    return MemberOf<SectorStatModifiersComponent, StatModifier>(*this, stat);
}

NeedController::NeedController(Stat stat, const StatSettings& settings, const StatModifier& modifier,
                               Ref<PatientStatusComponent> status)
    : stat(stat),
      max(settings.max * modifier.maxFactor),
      start(settings.start * modifier.startFactor),
      decreaseRatePerHour(settings.decreaseRatePerHour * modifier.decreaseRateFactor),
      status(std::move(status)) {}

static size_t PlaceOf(Stat stat) { return std::ranges::find(needStats, stat) - needStats.begin(); }

float NeedController::Current() const { return status->stats[PlaceOf(stat)]; }
// The inner max keeps the upper bound from falling below 0, which std::clamp doesn't allow.
void NeedController::SetCurrent(float to) { status->stats[PlaceOf(stat)] = std::clamp(to, 0.f, std::max(max, 0.f)); }

void NeedController::Apply(float delta) {
    SetCurrent(Current() + delta);
    // The message carries the delta asked for, rounded down, not what the limits let through: 2.5
    // is sent as 2, -2.5 as -3.
    Game::MessageBroker.Publish(NeedIncreaseMessage{stat, ToInt(std::floor(delta))});
}
