#pragma once
#include "economy/currency_flow.h"

enum class FacilityType : int;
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

// What gems were spent on: a room or equipment that is sold for them, and a room that was finished at once.
AnalyticsItem PremiumModuleItem(const ModuleController& module);
AnalyticsItem PremiumFacilityItem(FacilityType type);
AnalyticsItem BuildingSkipItem(const ModuleController& module);
