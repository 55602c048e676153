#pragma once
#include "modules/inner_modules.h"
#include "modules/sector.h"

class CellController;

// What the next cell of a block takes.
struct CellConstructionInfo {
    float time = 0;  // seconds
    int cost = 0;    // cash, before the center's surcharge
    float facilityCostFactor = 1;
    FIELDS(time, cost, facilityCostFactor);
};

class BlockModulesSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(BlockModulesSettings);
    FIELDS(medicalOffice, cellConfig, cellsAmount, builtCellsAmount, patientsInCell, cellConstructionInfos,
           useK2M2forCells);
    ModuleInfo medicalOffice;  // or none
    Utilities::ObjectDatabaseReference<EntityBuilder> cellConfig;
    int cellsAmount = 8;
    int builtCellsAmount = 0;  // that come with the block
    int patientsInCell = 2;
    std::vector<CellConstructionInfo> cellConstructionInfos;  // one for each
    bool useK2M2forCells = false;
};

// Where its rooms stand.
class BlockBehaviour : public EntityBehaviour {
public:
    TYPE_ALIAS(BlockBehaviour);
    Weak<SceneObject> medicalOffice;
    std::vector<Weak<SceneObject>> cellBehaviours;
    FIELDS(medicalOffice, cellBehaviours);
};

// A corridor of cells with their medical office. The cells are built one after the other.
class BlockController : public ModuleController, public IModuleContainer {
public:
    TYPE_ALIAS(BlockController);
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override;
    void Setup(SectorController& in, int index);  // by the sector
    SectorController& Sector() const { return *sector; }
    int Id() const { return id; }  // in its sector, from 0
    ::ModuleType ModuleType() const override { return ::ModuleType::Block; }
    int Number() const override;  // in the center, from 1
    std::string ModuleInvariant() const override { return fmt::format("Block{}", Number()); }

    void LoadInnerModules() override;
    std::vector<Ref<ModuleController>> InnerModules() const override;
    const Ref<ModuleController>& MedicalOffice() const { return medicalOffice; }  // or none
    const std::vector<Ref<CellController>>& Cells() const { return cells; }
    Ref<CellController> NextBuilt(const CellController& cell) const;  // round and round
    Ref<CellController> PreviousBuilt(const CellController& cell) const;

    const BlockModulesSettings& ModulesSettings() const { return *settings; }
    const CellConstructionInfo& ConstructionInfo(int cell) const { return settings->cellConstructionInfos.at(cell); }

    const Reactive<int>& PatientsAmount() const { return patientsAmount; }  // who live in its cells
    const Reactive<int>& PatientsCap() const { return patientsCap; }        // beds of the cells that are built

private:
    void FinishInitialization() override;
    void InnerOnBuilt() override;
    std::vector<Ref<ModuleController>> ModulesBuiltWithIt() const override;
    ModuleState StateOfNewCell(int index) const;
    void CountBeds();
    void CountPatients();

    Weak<SectorController> sector;
    int id = 0;
    Ref<BlockModulesSettings> settings;
    Ref<ModuleController> medicalOffice;
    std::vector<Ref<CellController>> cells;
    Reactive<int> patientsAmount, patientsCap;
    Subscriptions observing;
};
