#pragma once
#include <map>

#include "modules/module_controller.h"
#include "ui/world_space_effect.h"

class IAgent;
class IInteractable;
class PatientController;

// A room with equipment. The pieces stand in its scene; their levels and prices belong to the room.
class FacilitiesModuleController : public ModuleController, public IFacilitiesModule {
public:
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override;

    const std::vector<Weak<IFacility>>& Facilities() const;  // in the order of the settings; those of its scene
    int FacilitiesAmount() const { return int(Facilities().size()); }
    int TotalTiers() const { return totalTiers; }
    int CurrentTiers() const { return currentTiers; }
    float FacilitiesRate() const { return totalTiers > 0 ? float(currentTiers) / totalTiers : 1; }  // how complete
    int TotalEnergyConsumption() const override;
    int TotalWaterConsumption() const override;

    void ApplyAreaEffects(PatientController& patient) const;  // he has been here for an hour
    Weak<IInteractable> FindSomethingToUse(IAgent& agent);    // he is here from now on; none: it is all taken

    // What its equipment asks
    ModuleState CurrentState() const override { return ModuleController::CurrentState(); }
    CostInfo Cost(const FacilityTier& tier, bool useK2M2) const override;
    bool BoundExists(FacilityType target, const IFacility& source) const override;
    void OnFacilityUpgrade(IFacility& facility, int index, const FacilityTier& previous,
                           const FacilityTier& current) override;

protected:
    virtual float FacilityCostFactor() const { return 1; }
    virtual void PrepareModule() {}  // the room stands
    virtual void InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) {}
    void FinishInitialization() override;
    void InnerOnBuilt() override;

private:
    void ShowLack();  // or take the sign away
    void SetupFacilities();
    void SetupBoundEffect(FacilityType target);
    int Consumption(int FacilityTier::*field) const;

    Ref<FacilitiesStatus> status;
    Ref<FacilitiesSettings> settings;
    mutable std::vector<Weak<IFacility>> facilities;  // once somebody has asked
    std::map<FacilityType, std::vector<Weak<IFacility>>> targetsToSources;
    int totalTiers = 0, currentTiers = 0;
    Shown<WorldSpaceEffect> lack;  // a sign that says what it is
};

// On the game's broker.
struct FacilityUpgradeMessage {
    Ref<FacilitiesModuleController> module;
    Weak<IFacility> facility;
    int index;
    FacilityTier previousTier, currentTier;
};

class FacilityBehaviour;

// The scene of a room, with its equipment.
class FacilitiesModuleBehaviour : public EntityBehaviour {
public:
    std::vector<Weak<FacilityBehaviour>> facilities;
    FIELDS(facilities);
};
class GenericModuleBehaviour : public FacilitiesModuleBehaviour {
public:
    TYPE_ALIAS(GenericModuleBehaviour);
};

// A room without rules of its own.
class GenericModuleController : public FacilitiesModuleController {
public:
    TYPE_ALIAS(GenericModuleController);
    ::ModuleType ModuleType() const override { return Settings().moduleType; }
};
