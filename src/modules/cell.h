#pragma once
#include "modules/block.h"
#include "modules/facilities_module.h"
#include "modules/interaction_facility.h"
#include "patients/patient.h"

// A cell with a free bed, as the community sees it.
struct CellInfo {
    CellId id;
    Gender gender{};  // of those who live there; `Unknown`: nobody does
    int freeSpace = 0;
    bool Takes(Gender who) const { return gender == who || gender == Gender::Unknown; }
};

// Two places, one above the other. They belong to those who live there: nobody else finds them free.
class CellBedBehaviour : public InteractionFacilityBehaviour {
public:
    bool IsInteractionAvailable(int) const override { return false; }
    Ref<IStackState> Sleep(PatientController& patient);  // without an end

    void OnStarted(IAgent& agent, InteractionInfo& spot) override;
    void OnCompleted(IAgent& agent, InteractionInfo& spot) override;
    void OnInterrupted(IAgent& agent, InteractionInfo& spot) override { OnCompleted(agent, spot); }
};

class CellBehaviour : public EntityBehaviour {
public:
    TYPE_ALIAS(CellBehaviour);
    Weak<CellBedBehaviour> bed;
    Weak<SceneObject> spawnPoint;   // where patients wait and appear,
    Weak<SceneObject> escortPoint;  // and where their orderly does
    FIELDS(bed, spawnPoint, escortPoint);
};

// Where patients live, men or women. Whoever lives there brings what its equipment is worth, every hour.
class CellController : public FacilitiesModuleController {
public:
    TYPE_ALIAS(CellController);
    void Setup(BlockController& in, int index);  // by the block
    BlockController& Block() const { return *block; }
    int Index() const { return id.cell; }
    CellId Id() const { return id; }
    ::ModuleType ModuleType() const override { return ::ModuleType::Cell; }
    int Number() const override;  // 103: the third cell of block 1
    std::string ModuleInvariant() const override;
    CostInfo ConstructionCostInfo() const override;
    float ConstructionTime() const override;

    // Its beds. Somebody has one from `BookThatCell` or `OnPatientLoaded` until `SetFree`, or until he is gone.
    void BookThatCell(PatientController& patient);     // a new one, who is still on his way
    void OnPatientLoaded(PatientController& patient);  // keeps his
    void OnSettledDown() { CountPatients(); }          // one of them is here now
    void SetFree(PatientController& patient);
    int FreeSpace() const;
    ::Gender Gender() const;
    CellInfo Info() const { return {id, Gender(), FreeSpace()}; }

    const Reactive<int>& PatientsAmount() const { return patientsAmount; }  // who have settled down
    float BaseIncome() const override { return baseIncome; }                // of each, an hour
    float EffectiveIncome() const { return baseIncome * float(patientsAmount.Value()); }

    // What its patients do at home. Each makes this the room they are in.
    Ref<IStackState> Sleep(PatientController& patient);
    const CellBedBehaviour& Bed() const { return *Scene().bed; }
    Ref<IStackState> Stroll(PatientController& patient) const;       // to and fro, for want of anything to use
    Ref<IStackState> GetOutState(PatientController& patient) const;  // to the spawn point
    vec3 SpawnPoint() const;
    vec3 EscortPoint() const;

private:
    const CellBehaviour& Scene() const;
    float FacilityCostFactor() const override;
    void PrepareModule() override;
    void InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) override { CountIncome(); }
    void CountIncome();
    void CountPatients();
    std::vector<Ref<PatientController>> Owners() const;  // of its beds

    Weak<BlockController> block;
    CellId id;
    std::vector<Weak<PatientController>> owners;
    Reactive<int> patientsAmount;
    float baseIncome = 0;
};
