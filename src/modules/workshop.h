#pragma once
#include "modules/facilities_module.h"
#include "modules/labor_tool.h"
#include "modules/workshop_type.h"

// Where patients make things that sell, as long as a mentor is there to teach them.
class WorkshopController : public FacilitiesModuleController {
public:
    TYPE_ALIAS(WorkshopController);
    ::ModuleType ModuleType() const override { return ::ModuleType::Workshop; }
    ::WorkshopType WorkshopType() const { return Entity().GetComponent<WorkshopSettingsComponent>()->workshopType; }

    int MentorsAmount() const;
    float MentorsFactor() const;  // of the time that each piece takes

    float Production() const;       // cash a second while somebody works at each tool,
    float EffectiveIncome() const;  // and with the center's factor
    float CalculateToolCash(float income) const;
};

// A tool of a workshop. Many of its levels look alike: it gets another model after every so many steps.
class ToolFacility : public LaborToolFacility {
public:
    int Step() const;  // of those that lead to the next model
    float Progress() const { return float(Step()) / float(StepsInTool()); }
    FacilityTier NextThresholdTier() const;  // the first level of the next model
    float Production() const;                // cash a second, before cards and the center's factor

private:
    static int StepsInTool();
    int LoadingIndex(int tier) const override { return (tier + StepsInTool() - 1) / StepsInTool(); }
    float PieceTime() const override;
    void OnPieceDone(IAgent& worker) override;
};

// On the game's broker: a piece was sold.
struct ToolFacilityIncomeMessage {
    int cashAmount;
};
