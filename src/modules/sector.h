/*
 * Ties together the rooms of a sector through three types that have to agree: the settings say
 * which rooms there are and in what state they begin, the scene behaviour holds their places, and
 * the controller loads the rooms from both. SetEntity must come first, as it fetches the settings,
 * then LoadInnerModules creates the rooms. The community and the hysteria controller are made
 * separately, in PrimeInitialization.
 */
#pragma once
#include "modules/inner_modules.h"
#include "modules/module_controller.h"

class BlockController;
class IntensiveTherapyController;
class OutbreakBehaviour;
class PatientsCommunity;
class SectorHysteriaController;

class SectorModulesSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(SectorModulesSettings);
    FIELDS(intensiveTherapy, diningHall, yard, facilityCostFactor, blocks);
    ModuleInfo intensiveTherapy, diningHall, yard;
    float facilityCostFactor = 1;  // of the equipment of yard and dining hall
    // The index here becomes the block's id and also selects its place in the scene.
    std::vector<ModuleInfo> blocks;
};

// Where its rooms stand.
class SectorBehaviour : public EntityBehaviour {
public:
    TYPE_ALIAS(SectorBehaviour);
    Weak<SceneObject> intensiveTherapy, diningHall, yard;
    // Matched to the settings by index; it may be longer than their list, but not shorter.
    std::vector<Weak<SceneObject>> blocks;
    FIELDS(intensiveTherapy, diningHall, yard, blocks);
};

// A part of a center where patients of one kind live: blocks with their cells, and what they share.
class SectorController : public ModuleController, public IModuleContainer {
public:
    TYPE_ALIAS(SectorController);
    void SetEntity(const Ref<::Entity>& to) override;
    // Number and ModuleInvariant follow from it: id 0 gives number 1 and "Sector1".
    void SetId(int to) { id = to; }  // by the center
    int Id() const { return id; }    // from 0
    ::ModuleType ModuleType() const override { return ::ModuleType::Sector; }
    int Number() const override { return id + 1; }
    std::string ModuleInvariant() const override { return fmt::format("Sector{}", Number()); }

    void LoadInnerModules() override;
    std::vector<Ref<ModuleController>> InnerModules() const override;
    // Dereferences the room, so it may be called only after LoadInnerModules.
    IntensiveTherapyController& IntensiveTherapy() const;
    const Ref<ModuleController>& DiningHall() const { return diningHall; }
    const Ref<ModuleController>& Yard() const { return yard; }
    const std::vector<Ref<BlockController>>& Blocks() const { return blocks; }
    float FacilityCostFactor() const { return settings->facilityCostFactor; }

    const Ref<::PatientsCommunity>& PatientsCommunity() const { return community; }  // those who live here
    const Ref<SectorHysteriaController>& HysteriaController() const { return hysteria; }
    OutbreakBehaviour& OutbreakPlaces() const;

private:
    void PrimeInitialization() override;
    void InnerOnBuilt() override;
    std::vector<Ref<ModuleController>> ModulesBuiltWithIt() const override;
    // Covers direct parts only; the rooms inside blocks are left to these.
    std::vector<std::pair<Ref<ModuleController>, ModuleState>> Parts() const;  // each as it is once the sector stands

    int id = 0;
    Ref<SectorModulesSettings> settings;
    Ref<IntensiveTherapyController> intensiveTherapy;
    Ref<ModuleController> diningHall, yard;
    std::vector<Ref<BlockController>> blocks;
    Ref<::PatientsCommunity> community;
    Ref<SectorHysteriaController> hysteria;
};
