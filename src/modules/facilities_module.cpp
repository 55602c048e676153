/*
 * Manages the equipment of a room: it joins the pieces in the scene with the settings of the
 * blueprint and the saved levels, by index. SetEntity() must come first, as it provides the status
 * and settings that SetupFacilities() hands to the pieces. If the room is built, InnerOnBuilt()
 * then makes them appear. After a purchase a piece reports to OnFacilityUpgrade(), which renews
 * the totals, the bound effects and the sign for what the room lacks.
 */
#include "modules/facilities_module.h"

#include <algorithm>

#include "agents/hang_around.h"
#include "app/game.h"
#include "core/util/collections.h"
#include "engine/base/log.h"
#include "modules/facility_behaviour.h"
#include "modules/room_events.h"
#include "modules/room_needs.h"
#include "patients/patient.h"
#include "ui/effects_manager.h"
#include "world/center_controller.h"
#include "world/interaction.h"

void FacilitiesStatus::SetTier(size_t index, int tier) {
    // The gap is filled with level 0: with two entries, setting index 4 makes five, and indices 2
    // and 3 count as not bought.
    if (index >= facilityTiers.size()) facilityTiers.resize(index + 1);
    facilityTiers[index] = tier;
}

void FacilitiesModuleController::SetEntity(const Ref<::Entity>& to) {
    ModuleController::SetEntity(to);
    status = to->GetOrAddComponent<FacilitiesStatus>();
    settings = to->GetComponent<FacilitiesSettings>();
    if (!settings) throw Error("{} needs FacilitiesSettings in its blueprint.", to->ToString());
    size_t amount = settings->facilities.size();  // equipment that the blueprint got later is not bought yet
    // The list only grows here. Levels beyond the present settings are kept, and Consumption()
    // doesn't read them.
    if (status->facilityTiers.size() < amount) status->facilityTiers.resize(amount);
}

const std::vector<Weak<IFacility>>& FacilitiesModuleController::Facilities() const {
    // The scene is read only while the cache is empty. An empty result isn't remembered as an
    // answer, so a call before the scene object exists does no harm to later ones.
    Weak<SceneObject> object = facilities.empty() ? WorldObject() : nullptr;
    if (auto scene = object ? object->Get<FacilitiesModuleBehaviour>() : nullptr)
        facilities.assign(scene->facilities.begin(), scene->facilities.end());
    return facilities;
}

// ---- setting up

void FacilitiesModuleController::FinishInitialization() {
    // The pieces must know their status and index before InnerOnBuilt() prepares them, because the
    // level decides which model is loaded.
    SetupFacilities();
    if (IsBuilt()) InnerOnBuilt();
    ModuleController::FinishInitialization();
}

void FacilitiesModuleController::InnerOnBuilt() {
    for (const Weak<IFacility>& facility : Facilities()) facility->Prepare();
    if (auto place = WorldObject()->Get<HangAroundBehaviour>()) place->Prepare();
    PrepareModule();
    ShowLack();
}

// It stays until the room can serve.
void FacilitiesModuleController::ShowLack() {
    // The old sign goes first, so repeated calls never leave two, and none remains once LackOf()
    // finds nothing.
    if (lack) lack->Stop();
    if (!EffectsManager::Instance() || !LackOf(*this)) return;
    lack = EffectsManager::Instance()->Show("LackIndicator", *WorldObject(), Ref<ModuleController>(this));
}

void FacilitiesModuleController::Disable() {
    if (lack) lack->Stop();
    ModuleController::Disable();
    // The cache is emptied before the pieces are disabled, so the next Facilities() reads the
    // scene anew.
    for (const Weak<IFacility>& facility : std::exchange(facilities, {}))
        if (facility) facility->Disable();
}

static FacilityInfo Numbered(const std::vector<FacilityInfo>& all, size_t index) {
    FacilityInfo info = all[index];
    auto isAlike = [&](const FacilityInfo& other) { return other.facilityType == info.facilityType; };
    // A number is given only if the type occurs more than once; it counts the alike up to and
    // including this index. For types A, B, A the numbers are 1, 0, 2.
    if (std::count_if(all.begin(), all.end(), isAlike) > 1)
        info.number = int(std::count_if(all.begin(), all.begin() + index + 1, isAlike));
    return info;
}

void FacilitiesModuleController::SetupFacilities() {
    totalTiers = currentTiers = 0;
    targetsToSources.clear();
    const std::vector<Weak<IFacility>>& facilities = Facilities();
    if (facilities.size() != settings->facilities.size())
        Log::Error("{}: {} pieces of equipment stand in `facilities` of its scene, {} in its blueprint.",
                   Entity().ToString(), facilities.size(), settings->facilities.size());
    // If scene and blueprint disagree, only the indices that both have are set up; the others are
    // left out of the totals.
    size_t count = std::min(facilities.size(), settings->facilities.size());
    for (size_t index = 0; index < count; index++) {
        IFacility& facility = *facilities[index];
        // Setup() comes before the questions below, whose answers depend on the settings and
        // status it hands over.
        facility.Setup(*this, status, Numbered(settings->facilities, index), int(index));
        totalTiers += facility.MaxTier();
        currentTiers += facility.CurrentTier();
        if (facility.IsBoundSource()) targetsToSources[facility.BoundTarget()].push_back(facility);
    }
    // This needs a pass of its own: a source may stand later in the list than its target, and
    // Setup() of a piece clears its bound state.
    for (const auto& [target, sources] : targetsToSources) SetupBoundEffect(target);
}

void FacilitiesModuleController::SetupBoundEffect(FacilityType target) {
    FacilityTier sum;
    // A source that isn't bought adds nothing, as its current tier is empty. The sum is rebuilt
    // from scratch, so calling this again doesn't add a bonus twice.
    for (const Weak<IFacility>& source : targetsToSources[target]) sum = sum + source->CurrentTierInfo();
    for (const Weak<IFacility>& facility : Facilities())
        if (facility->FacilityType() == target) facility->SetupBound(true, sum);
}

bool FacilitiesModuleController::BoundExists(FacilityType target, const IFacility& source) const {
    auto found = targetsToSources.find(target);
    if (found == targetsToSources.end()) return false;
    return std::any_of(found->second.begin(), found->second.end(),
                       [&](const Weak<IFacility>& one) { return one.Get() == &source; });
}

void FacilitiesModuleController::ApplyAreaEffects(PatientController& patient) const {
    for (const Weak<IFacility>& facility : Facilities())
        if (facility->IsBuilt() && facility->IsAreaEffect())
            patient.ApplyNeedsEffect(facility->CurrentTierInfo().Needs());
}

Weak<IInteractable> FacilitiesModuleController::FindSomethingToUse(IAgent& agent) {
    // The agent is counted as being in this room even if nothing turns out to be free.
    agent.currentModule = *this;
    auto isFree = [&](const Weak<IFacility>& facility) {
        auto* usable = dynamic_cast<IInteractable*>(facility.Get());
        // What he used last is excluded, so he doesn't repeat it at once. If it is the only free
        // piece, the result is none.
        return usable && facility->IsBuilt() && usable != agent.lastInteraction.Get() &&
               usable->IsInteractionAvailable();
    };
    return dynamic_cast<IInteractable*>(RandomElement(Facilities(), isFree).Get());
}

// ---- upgrades

CostInfo FacilitiesModuleController::Cost(const FacilityTier& tier, bool useK2M2) const {
    CostInfo cost = tier.CostInfo();
    // Prices in gems skip both the room's factor and the center's surcharge.
    if (cost.currency == Currency::Gems) return cost;
    // The integer division rounds down to tens before the surcharge: a factor of 1.25 on 150 gives
    // 187.5 and so 180.
    int inTens = ToInt(FacilityCostFactor() * cost.cost) / 10 * 10;
    return CostInfo::Cash(Game::CurrentCenter->priceOperator.Operate(inTens, useK2M2));
}

void FacilitiesModuleController::OnFacilityUpgrade(IFacility& facility, int index, const FacilityTier& previous,
                                                   const FacilityTier& current) {
    // One call stands for exactly one level, which the piece has already written to the status.
    currentTiers++;
    // The bound effects are renewed before the room's own reaction and the message, so both find
    // the targets with their new strength.
    if (facility.IsBoundSource()) SetupBoundEffect(facility.BoundTarget());
    InnerOnFacilityUpgrade(facility, index, previous, current);
    Game::MessageBroker.Publish(FacilityUpgradeMessage{Ref(this), facility, index, previous, current});
    QelAnalytics::Log(FacilityUpgradeEvent(*this, facility.CurrentTier()));
    ShowLack();
}

// ---- what it consumes: by its settings and levels, whatever stands in its scene

int FacilitiesModuleController::Consumption(int FacilityTier::*field) const {
    // Bound effects are not included: the sum uses the plain tiers of the settings. A saved level
    // 5 of a piece with three levels counts as level 3, and level 0 adds nothing.
    int sum = 0;
    for (size_t index = 0; index < settings->facilities.size(); index++) {
        const std::vector<FacilityTier>& tiers = settings->facilities[index].tiers;
        int tier = std::min(status->Tier(index), int(tiers.size()));  // the save may know more levels than we do
        if (tier > 0) sum += tiers[tier - 1].*field;
    }
    return sum;
}
int FacilitiesModuleController::TotalEnergyConsumption() const {
    return ModuleController::TotalEnergyConsumption() + (IsBuilt() ? Consumption(&FacilityTier::energyConsumption) : 0);
}
int FacilitiesModuleController::TotalWaterConsumption() const {
    return ModuleController::TotalWaterConsumption() + (IsBuilt() ? Consumption(&FacilityTier::waterConsumption) : 0);
}
