#include "modules/room_events.h"

#include "modules/facilities_module.h"

void ConstructionEvent::FillParameters(IEventParameters& parameters) const {
    QelAnalytics::AppendGlobalParameters(parameters);
    parameters.Add("name", module.ModuleInvariant());
    parameters.Add("status", type == ConstructionEventType::Started ? "start" : "finish");
}

void FacilityUpgradeEvent::FillParameters(IEventParameters& parameters) const {
    QelAnalytics::AppendGlobalParameters(parameters);
    parameters.Add("name", module.ModuleInvariant());
    parameters.Add("context", tier == 1 ? "facility_buy" : "facility_upgrade");
    parameters.Add("facilities_current", module.CurrentTiers());
    parameters.Add("facilities_max", module.TotalTiers());
}
