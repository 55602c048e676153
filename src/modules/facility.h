#pragma once
#include "engine/base/object.h"
#include "engine/flow/fwd.h"
#include "modules/facility_tier.h"
#include "modules/module_type.h"

class FacilitiesStatus;
class IFacility;

// What a designer decides about one piece of equipment of a room.
struct FacilityInfo {
    ::FacilityType facilityType{};
    bool isAreaEffect = false;        // serves the needs of everybody in the room
    bool isBoundSource = false;       // strengthens all equipment of another kind in the same room:
    ::FacilityType boundTarget{};     // this one
    bool useK2M2 = false;             // which of the center's two surcharges its price gets
    std::vector<FacilityTier> tiers;  // from level 1 up; each is of this type
    FIELDS(facilityType, isAreaEffect, isBoundSource, boundTarget, useK2M2, tiers);
    int MaxTier() const { return int(tiers.size()); }
    int number = 0;  // among several of its kind in the room, from 1; 0: the only one
};

// What equipment needs of the room it stands in.
class IFacilitiesModule {
public:
    virtual ModuleState CurrentState() const = 0;
    virtual CostInfo Cost(const FacilityTier& tier, bool useK2M2) const = 0;
    virtual bool BoundExists(FacilityType target, const IFacility& source) const = 0;
    virtual void OnFacilityUpgrade(IFacility& facility, int index, const FacilityTier& previous,
                                   const FacilityTier& current) = 0;

protected:
    ~IFacilitiesModule() = default;
};

// A piece of equipment. At level 0 it is not bought yet.
class IFacility {
public:
    virtual ::FacilityType FacilityType() const = 0;
    virtual const ::FacilityInfo& FacilityInfo() const = 0;
    virtual CostInfo NextTierCost() const = 0;
    virtual FacilityTier CurrentTierInfo() const = 0;  // with what strengthens it; all zero at level 0
    virtual FacilityTier NextTierInfo() const = 0;     // all zero at the highest level
    virtual FacilityTier TierInfo(int level) const = 0;
    virtual int CurrentTier() const = 0;
    virtual int MaxTier() const = 0;
    bool IsFinalTier() const { return CurrentTier() >= MaxTier(); }
    bool IsBuilt() const { return CurrentTier() > 0; }
    bool IsForGems() const { return FacilitiesExtensions::IsForGems(FacilityType()); }  // else for cash
    bool IsAreaEffect() const { return FacilityInfo().isAreaEffect; }
    bool IsBoundSource() const { return FacilityInfo().isBoundSource; }
    ::FacilityType BoundTarget() const { return FacilityInfo().boundTarget; }

    virtual void Setup(IFacilitiesModule& module, const Ref<FacilitiesStatus>& status, const ::FacilityInfo& info,
                       int index) = 0;
    virtual void SetupBound(bool isBoundTarget, const FacilityTier& boundEffect) = 0;
    virtual bool IsBoundTargetFor(const IFacility& source) const = 0;
    virtual void Prepare() = 0;  // its room stands: it appears
    virtual void Disable() = 0;

    virtual std::string ModelName() const = 0;  // of what stands there; before the purchase that of level 1
    virtual bool IsUpgradeForbidden() const { return false; }
    bool IsUpgradePossible() const { return CanUpgrade(false); }
    virtual bool CanUpgrade(bool force) const = 0;  // by force: whatever it takes of energy, water and money
    virtual Task<bool> Upgrade(bool force) = 0;     // false: nothing was bought, and nothing paid

protected:
    ~IFacility() = default;
};
