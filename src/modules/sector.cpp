/*
 * Assembles a sector from its blueprint and its scene. LoadInnerModules pairs the settings of a
 * room with the scene object where it stands, and does the same for the blocks, which then load
 * their own rooms. Once the sector is built, its direct parts receive the initial states that the
 * blueprint gives them. Blueprints or scenes that lack something essential end in an Error that
 * names the entity.
 */
#include "modules/sector.h"

#include "agents/outbreak.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_references.h"
#include "modules/block.h"
#include "modules/intensive_therapy.h"
#include "patients/hysteria.h"
#include "patients/patients_community.h"

void SectorController::SetEntity(const Ref<::Entity>& to) {
    ModuleController::SetEntity(to);
    settings = to->GetComponent<SectorModulesSettings>();
    if (!settings) throw Error("{} is no sector: its blueprint needs SectorModulesSettings.", to->ToString());
}

void SectorController::LoadInnerModules() {
    const SectorBehaviour& scene = *WorldObject()->Get<SectorBehaviour>();
    intensiveTherapy = As<IntensiveTherapyController>(
        LoadModule(*this, RefContext::IntensiveTherapy, settings->intensiveTherapy, *scene.intensiveTherapy));
    if (!intensiveTherapy) throw Error("{} needs an intensive therapy.", Entity().ToString());
    diningHall = LoadModule(*this, RefContext::DiningHall, settings->diningHall, *scene.diningHall);
    yard = LoadModule(*this, RefContext::Yard, settings->yard, *scene.yard);
    // Loading again must not leave the former blocks in the list.
    blocks.clear();
    for (size_t index = 0; index < settings->blocks.size(); index++) {
        // Counts on from Block1, so the enum's block contexts must be consecutive: index 2 gives
        // the value two after Block1. The scene needs a place for each block too, as at() throws
        // otherwise.
        RefContext context = RefContext(int(RefContext::Block1) + int(index));
        Ref<ModuleController> module = LoadModule(*this, context, settings->blocks[index], *scene.blocks.at(index));
        Ref<BlockController> block = As<BlockController>(module);
        if (!block) throw Error("{} is no block of {}.", module->Entity().ToString(), Entity().ToString());
        // The block learns its sector and index before it loads its own rooms. Parts later uses
        // the block's id to look up its settings, so the id has to stay equal to the index here.
        block->Setup(*this, int(index));
        blocks.push_back(block);
        block->LoadInnerModules();
    }
}

IntensiveTherapyController& SectorController::IntensiveTherapy() const { return *intensiveTherapy; }

OutbreakBehaviour& SectorController::OutbreakPlaces() const {
    auto places = WorldObject()->Below<OutbreakBehaviour>(true);
    if (places.empty()) throw Error("{} has no places for an outbreak in its scene.", Entity().ToString());
    return *places.front();
}

std::vector<Ref<ModuleController>> SectorController::InnerModules() const {
    std::vector<Ref<ModuleController>> all{intensiveTherapy, yard, diningHall};
    for (const Ref<BlockController>& block : blocks) {
        all.push_back(block);
        // A block's own rooms follow directly after it, so callers get the whole tree in one flat
        // list.
        std::ranges::copy(block->InnerModules(), std::back_inserter(all));
    }
    return all;
}

void SectorController::PrimeInitialization() {
    community = GetOrCreateController<::PatientsCommunity>(Entity());
    // Hides the member of the same name: here it means the hysteria settings, not the sector's
    // rooms.
    auto settings = Entity().GetComponent<HysteriaSettingsComponent>();
    if (!settings) throw Error("{} needs HysteriaSettingsComponent in its blueprint.", Entity().ToString());
    hysteria = Make<SectorHysteriaController>(settings);
}

std::vector<std::pair<Ref<ModuleController>, ModuleState>> SectorController::Parts() const {
    std::vector<std::pair<Ref<ModuleController>, ModuleState>> parts{
        {intensiveTherapy, settings->intensiveTherapy.state},
        {diningHall, settings->diningHall.state},
        {yard, settings->yard.state}};
    for (const Ref<BlockController>& block : blocks) parts.emplace_back(block, settings->blocks[block->Id()].state);
    return parts;
}

void SectorController::InnerOnBuilt() {
    // Needs LoadInnerModules to have run, since the modules are used without a check for null.
    for (const auto& [module, state] : Parts()) module->SetInitialStateAfterParentModuleBuilt(state);
}

std::vector<Ref<ModuleController>> SectorController::ModulesBuiltWithIt() const {
    std::vector<Ref<ModuleController>> modules;
    for (const auto& [module, state] : Parts())
        if (module && state == ModuleState::Built) modules.push_back(module);  // none before they are loaded
    return modules;
}
