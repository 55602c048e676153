#pragma once
#include "agents/labor.h"
#include "app/saves/versions.h"
#include "events/transport.h"
#include "modules/labor_tool.h"
#include "ui/world_effects.h"

class GarageStatusComponent : public TransportStatusComponent {
public:
    TYPE_ALIAS(GarageStatusComponent);
    SAVED(status, tripFinish, repairCurrent, Since(ProjectVersion::Whole, loot));
    float repairCurrent = 0;  // points
    int32_t loot = 0;         // gems that it brings from its last trip
};

// Where patients mend a wreck until it is a car. It drives out, comes back with gems, and is a wreck again.
class GarageController : public TransportModule {
public:
    TYPE_ALIAS(GarageController);
    ::ModuleType ModuleType() const override { return ::ModuleType::Garage; }
    int Filled() const override { return ToInt(repair->repairCurrent); }  // points of repair
    int Capacity() const override { return ToInt(Vehicle().CurrentTierInfo().repair); }
    int Reward() const override { return Vehicle().CurrentTierInfo().gems; }

    bool IsRepairing() const { return Status() == TransportStatus::Preparing; }
    void Repair(float points);
    void ForceRepair();
    void ClaimReward() override;

private:
    Ref<TransportStatusComponent> StatusOf(::Entity& entity) override;
    void InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) override;
    void PrepareModule() override;
    void OnSent(int minutes) override;
    TransportStatus OnBack() override { return TransportStatus::ReadyForClaim; }
    Ref<GarageStatusComponent> repair;
};

// The car itself shows how far they are.
class RaidersCarFacility : public TransportFacility {
    void ShowStatus() override;
};

class GarageToolFacility : public LaborToolFacility {
public:
    WorldEffectInfo effect;
    MORE_FIELDS(LaborToolFacility, effect);
    float Productivity() const override;  // points
    bool IsAvailableForWork() const override;

private:
    void OnPieceDone(IAgent& worker) override;
};

// All garages of a center together.
class GaragesMechanicController : public MainController, public LaborSource {
public:
    TYPE_ALIAS(GaragesMechanicController);
    void SetEntity(const Ref<::Entity>& to) override;
    ::ModuleType LaborModuleType() const override { return ::ModuleType::Garage; }

    // What they would have done meanwhile, at this share of their pace by day. Once a car is ready, its people help
    // with the others.
    void RepairWhileAway(float hours, float pace);

private:
    std::vector<const FacilitiesModuleController*> LaborRooms() const override;
    bool IsOpenForWork(const FacilitiesModuleController& garage) const override;
};

// On the game's broker.
struct RepairMessage {
    Ref<GarageController> garage;
};
struct GarageClaimRewardMessage {};
