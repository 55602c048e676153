#pragma once
#include "app/assets/world_object_source.h"
#include "modules/facility.h"
#include "modules/model_slot.h"

class Material;

// A piece of equipment in the scene of its room. Every level may have a model of its own.
class FacilityBehaviour : public Behaviour, public IFacility {
public:
    std::vector<Ref<WorldObjectSource>> tiers;  // by level, from 0: the place where it will stand
    FIELDS(tiers);

    ::FacilityType FacilityType() const override { return info.facilityType; }
    const ::FacilityInfo& FacilityInfo() const override { return info; }
    FacilityTier CurrentTierInfo() const override;
    FacilityTier NextTierInfo() const override;
    FacilityTier TierInfo(int level) const override;
    CostInfo NextTierCost() const override { return module->Cost(NextTierInfo(), info.useK2M2); }
    int CurrentTier() const override;
    int MaxTier() const override { return info.MaxTier(); }

    void Setup(IFacilitiesModule& module, const Ref<FacilitiesStatus>& status, const ::FacilityInfo& info,
               int index) override;
    void SetupBound(bool isBoundTarget, const FacilityTier& boundEffect) override;
    bool IsBoundTargetFor(const IFacility& source) const override;
    void Prepare() override;
    void Disable() override;

    std::string ModelName() const override;
    bool CanUpgrade(bool force) const override;
    Task<bool> Upgrade(bool force) override;

    // Chosen on the screen of its room, it stands out; not bought yet, it shows what it would look like.
    void OnSelected(const Ref<Material>& buildMaterial, const Ref<Material>& selectedMaterial);
    Task<> ShowPreview(Ref<Material> material, int tier);  // what that level looks like, until `OnDeselected`
    void OnDeselected();

protected:
    virtual SceneObject& TiersRoot() const { return Owner(); }
    virtual int LoadingIndex(int tier) const { return tier; }
    virtual void OnPreReleaseTier() {}
    virtual void OnPostLoadedTier() {}
    const Weak<SceneObject>& Model() const { return standing.Model(); }  // of the present level
    template <class T>
    T& Room() const {
        return dynamic_cast<T&>(*module);
    }

private:
    Task<> LoadTier(int index, bool showEffect);
    Ref<WorldObjectSource> SourceOf(int index) const;
    void ReleaseTier();

    Weak<IFacilitiesModule> module;
    Ref<FacilitiesStatus> status;
    ::FacilityInfo info;
    int index = -1;
    int loading = 0;  // so many models are on their way
    bool isBoundTarget = false;
    FacilityTier boundEffect;
    ModelSlot standing, preview;
    std::vector<Weak<SceneObject>> outline;  // of what stands, while chosen
};
