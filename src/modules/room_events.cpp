/*
 * Describes rooms and their equipment to analytics. The two events fill in their parameters when
 * asked, from a room they hold only by reference, so the room must outlive them; the three
 * functions build items for what was bought with gems.
 */
#include "modules/room_events.h"

#include "app/game.h"
#include "modules/facilities_module.h"
#include "world/center_controller.h"

void ConstructionEvent::FillParameters(IEventParameters& parameters) const {
    QelAnalytics::AppendGlobalParameters(parameters);
    parameters.Add("name", module.ModuleInvariant());
    parameters.Add("status", type == ConstructionEventType::Started ? "start" : "finish");
}

void FacilityUpgradeEvent::FillParameters(IEventParameters& parameters) const {
    QelAnalytics::AppendGlobalParameters(parameters);
    parameters.Add("name", module.ModuleInvariant());
    // Tier 1 means the piece was just bought; going from 1 to 2 is reported as an upgrade.
    parameters.Add("context", tier == 1 ? "facility_buy" : "facility_upgrade");
    parameters.Add("facilities_current", module.CurrentTiers());
    parameters.Add("facilities_max", module.TotalTiers());
}

static std::string CurrentPlace() {
    return std::string(CenterExtensions::ToAnalytics(Game::CurrentCenter->CenterType()));
}

AnalyticsItem PremiumModuleItem(const ModuleController& module) {
    // The room's kind stands here where the two items below put the type of the center.
    return {"premium_building", std::string(NameOf(module.ModuleType())), {}, {module.Number()}};
}

AnalyticsItem PremiumFacilityItem(FacilityType type) {
    return {"premium_facility", CurrentPlace(), {std::string(NameOf(type))}, {}};
}

AnalyticsItem BuildingSkipItem(const ModuleController& module) {
    return {"building_skip", CurrentPlace(), {std::string(NameOf(module.ModuleType()))}, {module.Number()}};
}
