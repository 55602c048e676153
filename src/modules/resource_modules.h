#pragma once
#include "agents/labor.h"
#include "modules/facilities_module.h"

// What patients have fetched, for good.
class ResourceModuleStatusComponent : public Component {
public:
    TYPE_ALIAS(ResourceModuleStatusComponent);
    SAVED(resourcesMined);
    int32_t resourcesMined = 0;
};

// Where the energy or the water of a center comes from: from its equipment, and from the patients who work here.
// Nothing is built or raised beyond what is left of them.
class ResourceModuleController : public FacilitiesModuleController, public LaborSource {
public:
    void SetEntity(const Ref<::Entity>& to) override;
    const Reactive<int>& Cap() const { return cap; }          // what there is,
    const Reactive<int>& Current() const { return current; }  // and what all rooms take of it
    void Disable() override;
    int ResourceLeft() const { return cap.Value() - current.Value(); }
    bool IsShort() const { return ResourceLeft() * 10 < cap.Value(); }  // little is left

    bool CanConstruct(const ModuleController& room) const;
    bool CanUpgrade(const FacilityTier& from, const FacilityTier& to) const;
    void AddResource(int amount);  // was fetched
    virtual Stat ProfitStat() const = 0;
    ::ModuleType LaborModuleType() const final { return ModuleType(); }

    void CalculateCap();  // both also once all rooms are there
    void CalculateConsumption();

protected:
    virtual bool IsPassiveFacility(FacilityType type) const = 0;
    virtual Stat ConsumptionStat() const = 0;
    virtual int SelfConsumption(const ModuleController& room) const = 0;
    virtual int TotalConsumption(const ModuleController& room) const = 0;
    void FinishInitialization() override;

private:
    std::vector<const FacilitiesModuleController*> LaborRooms() const override {
        if (!IsBuilt()) return {};
        return {this};
    }
    Ref<ResourceModuleStatusComponent> resourceStatus;
    Reactive<int> cap, current;
    Subscriptions untilDisabled;
};

class EnergyModuleController : public ResourceModuleController {
public:
    TYPE_ALIAS(EnergyModuleController);
    ::ModuleType ModuleType() const override { return ::ModuleType::Energy; }
    int EnergyLeft() const { return ResourceLeft(); }
    Stat ProfitStat() const override { return Stat::EnergyProfit; }

private:
    bool IsPassiveFacility(FacilityType type) const override { return FacilitiesExtensions::IsEnergyPassive(type); }
    Stat ConsumptionStat() const override { return Stat::EnergyConsumption; }
    int SelfConsumption(const ModuleController& room) const override { return room.SelfEnergyConsumption(); }
    int TotalConsumption(const ModuleController& room) const override { return room.TotalEnergyConsumption(); }
};

class WaterModuleController : public ResourceModuleController {
public:
    TYPE_ALIAS(WaterModuleController);
    ::ModuleType ModuleType() const override { return ::ModuleType::Water; }
    int WaterLeft() const { return ResourceLeft(); }
    Stat ProfitStat() const override { return Stat::WaterProfit; }

private:
    bool IsPassiveFacility(FacilityType type) const override { return FacilitiesExtensions::IsWaterPassive(type); }
    Stat ConsumptionStat() const override { return Stat::WaterConsumption; }
    int SelfConsumption(const ModuleController& room) const override { return room.SelfWaterConsumption(); }
    int TotalConsumption(const ModuleController& room) const override { return room.TotalWaterConsumption(); }
};

// On the game's broker: somebody has fetched some.
struct ResourceProductionMessage {
    bool isWater;
    int amount;
};
