#pragma once
#include "services/analytics.h"

class FacilitiesModuleController;
class ModuleController;

ENUM(ConstructionEventType, Started, Finished);

// What analytics hear of rooms.
struct ConstructionEvent final : IAnalyticsEvent {
    ConstructionEvent(const ModuleController& module, ConstructionEventType type) : module(module), type(type) {}
    std::string ID() const override { return "module_create"; }
    void FillParameters(IEventParameters& parameters) const override;

private:
    const ModuleController& module;
    ConstructionEventType type;
};

struct FacilityUpgradeEvent final : IAnalyticsEvent {
    FacilityUpgradeEvent(const FacilitiesModuleController& module, int tier) : module(module), tier(tier) {}
    std::string ID() const override { return "module_upgrade"; }
    void FillParameters(IEventParameters& parameters) const override;

private:
    const FacilitiesModuleController& module;
    int tier;  // that the equipment has now
};
