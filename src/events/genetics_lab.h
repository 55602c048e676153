#pragma once
#include "agents/portion_phases.h"
#include "core/library/entity.h"

class JobDispatcher;
class ScientistsGuild;

// The day of Dark Mesa, where nobody gets well by waiting:
//
//   morning, evening   patients give samples, or are cured by a dose     genetics_rooms.h, genetics_patients.h
//   after each         bioengineers make doses of the samples            here
//
// What is promised to somebody, samples or a dose, is a `Booking`: it is there for others again however that ends.

class GeneticsLabStatusComponent : public Component {
public:
    TYPE_ALIAS(GeneticsLabStatusComponent);
    SAVED(biomaterials, doses, biomaterialsInDose, stoves, doseSphericalProductionForUnlimitedScientists);
    Reactive<int32_t> biomaterials, doses;  // in stock
    Reactive<int32_t> biomaterialsInDose;   // that one takes
    int32_t stoves = 0;
    float doseSphericalProductionForUnlimitedScientists = 0;  // a second, with somebody at each of them
};

// Samples come in, doses go out.
class GeneticsLabModuleController : public FacilitiesModuleController, public ICraftRoom, public IRemainedSource {
public:
    TYPE_ALIAS(GeneticsLabModuleController);
    void SetEntity(const Ref<::Entity>& to) override;
    ::ModuleType ModuleType() const override { return ::ModuleType::GeneticsLab; }
    ScientistsGuild& Guild() const;

    const Reactive<int>& Biomaterials() const { return status->biomaterials; }
    const Reactive<int>& Doses() const { return status->doses; }
    const Reactive<int>& BiomaterialsInDose() const { return status->biomaterialsInDose; }
    const Reactive<int>& Remained() const override { return Biomaterials(); }

    // Samples
    void IncreaseBiomaterials(int by);
    bool HasMaterialsForDose() const;
    void IncreaseBiomaterialsToCraftDose();  // by what is missing
    Ref<IStackState> CraftOne(IAgent& bioengineer) override;
    Ref<IStackState> CraftAt(InteractionFacilityBehaviour& station, IAgent& bioengineer, float seconds);

    // Doses: one is promised to whoever sets out for it, until he has had it or turns back.
    void IncreaseDoses(int by);
    bool IsDoseAvailable() const { return dosesReserved < Doses().Value(); }
    Ref<Booking> ReserveDose();
    void SpendDose();

    // Who lies on a bed somewhere and waits for a bioengineer. Open when it is their turn.
    JobDispatcher& Treatments() const { return *treatments; }
    void OnPreCenterUnload() override;

private:
    void PrimeInitialization() override;
    void PrepareModule() override;
    void InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) override {
        SnapshotStatus();
    }
    void SnapshotStatus();

    Ref<GeneticsLabStatusComponent> status;
    Ref<ScientistsGuild> guild;
    Ref<JobDispatcher> treatments;
    int biomaterialsReserved = 0, dosesReserved = 0;
};

GeneticsLabModuleController& GeneticsLab();  // where the player is

// ---- the day of its bioengineers

class CraftDosesPhaseCreator : public CraftPhaseCreator {};

// They go to whoever waits on a bed.
class GeneticsTreatmentPhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* lab, const SchedulePhaseInfo& info) const override;
};

// ---- what one sees of it

// Something in the lab that shows one of its two stocks, from when the room stands.
class GeneticsLabRequester : public Behaviour {
public:
    bool doses = false;  // or else samples
    FIELDS(doses);
    virtual void Follow(const Ref<GeneticsLabModuleController>& lab) = 0;
};

// Hangs the number over it.
class GeneticsLabIndicatorRequester : public GeneticsLabRequester {
public:
    Weak<SceneObject> indicatorPoint;
    AssetName<Template> indicator;
    MORE_FIELDS(GeneticsLabRequester, indicatorPoint, indicator);
    void Follow(const Ref<GeneticsLabModuleController>& lab) override;

private:
    void OnDisable() override;
    Shown<WorldSpaceEffect> shown;
};

// Fills a tank.
class GeneticsLabTankRequester : public GeneticsLabRequester {
public:
    Weak<SceneObject> tank;     // what is in it,
    float zeroY = 0, maxY = 1;  // its height when it is empty, and when it is full
    int max = 100;              // with so many
    MORE_FIELDS(GeneticsLabRequester, tank, zeroY, maxY, max);
    void Follow(const Ref<GeneticsLabModuleController>& lab) override;

private:
    void ShowLevel(int amount, bool atOnce);
    Ref<Tween> rising;
};
