/*
 * Keeps count of who visits the two patient rooms and turns the tiers of their beds into rates for
 * the save. HasSpace is the question to ask before BookVisit, whose booking counts a visitor until
 * it ends, and AccomodatePatient hands him to the treatment line. The derived rooms fill their own
 * status component in SnapshotStatus, which the base class calls when the room is prepared and
 * after an upgrade, so the saved numbers follow the beds that stand.
 */
#include "events/genetics_rooms.h"

#include "agents/agent.h"
#include "app/game.h"
#include "modules/queue.h"
#include "world/center_controller.h"

BiomaterialsModuleController& BiomaterialsRoom() {
    return *Game::CurrentCenter->GetModule<BiomaterialsModuleController>();
}
InjectionModuleController& InjectionRoom() { return *Game::CurrentCenter->GetModule<InjectionModuleController>(); }

std::vector<Weak<GeneticsBed>> GeneticsRoomController::Beds() const {
    std::vector<Weak<GeneticsBed>> beds;
    for (const Weak<IFacility>& facility : Facilities())
        if (auto* bed = dynamic_cast<GeneticsBed*>(facility.Get()); bed && bed->IsBuilt()) beds.emplace_back(*bed);
    return beds;
}

// Visitors still on their way count too. With 3 beds and a maxQueueLength of 4 a seventh visitor
// fits (6 < 7) and an eighth doesn't (7 < 7).
bool GeneticsRoomController::HasSpace() const {
    return visitors < int(Beds().size()) + WorldObject()->Get<QueueController>()->maxQueueLength;
}

// Doesn't ask HasSpace itself, so the caller must. The booking holds the room weakly: one that
// ends after the room is gone changes nothing.
Ref<Booking> GeneticsRoomController::BookVisit() {
    visitors++;
    return Make<Booking>([room = Weak(this)] {
        if (room) room->visitors--;
    });
}

Ref<IStackState> GeneticsRoomController::AccomodatePatient(TreatmentTask& task) {
    task.Agent().currentModule = *this;
    return line.AccomodatePatient(task);
}

void GeneticsRoomController::OnPreCenterUnload() {
    FacilitiesModuleController::OnPreCenterUnload();
    line.Close();
}

void GeneticsRoomController::InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) {
    line.LetIn();
    SnapshotStatus();
}

// ---- samples

void BiomaterialsModuleController::SetEntity(const Ref<::Entity>& to) {
    GeneticsRoomController::SetEntity(to);
    // SnapshotStatus writes through this pointer, so it has to be set before the room is prepared.
    status = to->GetOrAddComponent<BiomaterialsStatusComponent>();
}

int BiomaterialsModuleController::BiomaterialsProductionDisplayed() const {
    int sum = 0;
    for (const Weak<GeneticsBed>& bed : Beds()) sum += bed->CurrentTierInfo().biomaterials;
    return sum;
}

void BiomaterialsModuleController::SnapshotStatus() {
    float production = 0;
    auto beds = Beds();
    // A tier without a time adds nothing, as it can't be divided by, but its bed still counts in
    // bedsAmount. Two beds that give 6 samples in 30 seconds make 0.2 + 0.2 = 0.4 a second.
    for (const Weak<GeneticsBed>& bed : beds)
        if (FacilityTier tier = bed->CurrentTierInfo(); tier.time > 0)
            production += float(tier.biomaterials) / tier.time;
    status->bedsAmount = int32_t(beds.size());
    status->biomaterialsSphericalProductionForUnlimitedScientists = production;
    // For one visit, whatever its time: beds of 4 and 8 samples average 6.
    status->biomaterialsAverageFroProcedure =
        beds.empty() ? 0 : float(BiomaterialsProductionDisplayed()) / float(beds.size());
}

// ---- doses

NavigationDestinations InjectionModuleBehaviour::Destination() const {
    return {NavigationExtensions::PointDestination(*entrance), NavigationExtensions::PointDestination(*exit)};
}

void InjectionModuleController::SetEntity(const Ref<::Entity>& to) {
    GeneticsRoomController::SetEntity(to);
    status = to->GetOrAddComponent<InjectionModuleStatus>();
}

bool InjectionModuleController::IsAvailableForCuring() const {
    return GeneticsLab().IsDoseAvailable() && !Beds().empty();
}
const Reactive<int>& InjectionModuleController::Remained() const { return GeneticsLab().Doses(); }

void InjectionModuleController::SnapshotStatus() {
    float production = 0;
    auto beds = Beds();
    // One visit is one cure here, so a bed that needs 20 seconds adds 0.05 a second. The doses in
    // stock don't matter to this rate.
    for (const Weak<GeneticsBed>& bed : beds)
        if (float time = bed->CurrentTierInfo().time; time > 0) production += 1 / time;
    status->beds = int32_t(beds.size());
    status->curedSphericalProductionForUnlimitedScientists = production;
}
