/*
 * Keeps the lab's stocks of samples and doses and turns the first into the second. The stocks live
 * in the saved status component, while promises are plain counters on the controller that a
 * Booking takes back. A craft reserves samples when it is set up and, after the interaction, swaps
 * them for one dose. The treatment phase opens the shared dispatcher and makes it a task source of
 * the bioengineers, and the requesters show the stocks on signs and tanks.
 */
#include "events/genetics_lab.h"

#include <algorithm>

#include "agents/brain.h"
#include "agents/job_dispatcher.h"
#include "agents/scientists.h"
#include "app/game.h"
#include "core/ecs/entity_bindings.h"
#include "core/state_machines/states.h"
#include "engine/tween/tween.h"
#include "modules/interaction_facility.h"
#include "modules/rising_effect.h"
#include "ui/effects_manager.h"
#include "world/center_controller.h"

GeneticsLabModuleController& GeneticsLab() { return *Game::CurrentCenter->GetModule<GeneticsLabModuleController>(); }

// The getters for the stocks dereference status, so none of them may be used before this has run.
void GeneticsLabModuleController::SetEntity(const Ref<::Entity>& to) {
    FacilitiesModuleController::SetEntity(to);
    status = to->GetOrAddComponent<GeneticsLabStatusComponent>();
}

void GeneticsLabModuleController::PrimeInitialization() {
    guild = GetOrCreateController<ScientistsGuild>(Entity());
    treatments = Make<JobDispatcher>([this] { return guild->Agents(); });
    // Closed until the treatment phase or a lesson step opens it.
    treatments->Close();
}

ScientistsGuild& GeneticsLabModuleController::Guild() const { return *guild; }

void GeneticsLabModuleController::PrepareModule() {
    SnapshotStatus();
    for (const Weak<GeneticsLabRequester>& one : WorldObject()->Below<GeneticsLabRequester>(true))
        one->Follow(Ref(this));
}

void GeneticsLabModuleController::OnPreCenterUnload() {
    FacilitiesModuleController::OnPreCenterUnload();
    treatments->Close();
}

// Each station makes a dose dearer and production faster. With a basic need of 2 and stations of 1
// and 3 samples at 10 and 20 seconds, a dose takes 2 + 1 + 3 = 6, and production is 0.1 + 0.05 =
// 0.15. A tier without a time adds no production, which also avoids dividing by zero.
void GeneticsLabModuleController::SnapshotStatus() {
    int inDose = guild->Numbers().basicBiomaterialsInDose;
    float production = 0;
    auto stations = CraftFacilities(*this);
    for (const auto& station : stations) {
        FacilityTier tier = station->CurrentTierInfo();
        inDose += tier.biomaterials;
        if (tier.time > 0) production += 1 / tier.time;
    }
    status->biomaterialsInDose = inDose;
    status->stoves = int32_t(stations.size());
    status->doseSphericalProductionForUnlimitedScientists = production;
}

// ---- samples

void GeneticsLabModuleController::IncreaseBiomaterials(int by) {
    status->biomaterials = status->biomaterials.Value() + by;
}

// With 10 in stock, 6 reserved and 5 to a dose, 4 are free and the answer is no.
bool GeneticsLabModuleController::HasMaterialsForDose() const {
    return Biomaterials().Value() - biomaterialsReserved >= BiomaterialsInDose().Value();
}

// Reserved samples count as gone: with 10 in stock, 6 reserved and 5 to a dose it adds 1. A
// surplus adds 0.
void GeneticsLabModuleController::IncreaseBiomaterialsToCraftDose() {
    int missing = BiomaterialsInDose().Value() + biomaterialsReserved - Biomaterials().Value();
    IncreaseBiomaterials(std::max(missing, 0));
}

// Null when no station is free or samples are short. A factor of 0.5 halves the station's time.
Ref<IStackState> GeneticsLabModuleController::CraftOne(IAgent& bioengineer) {
    Weak<InteractionFacilityBehaviour> station = FreeCraftFacility(*this);
    if (!station || !HasMaterialsForDose()) return nullptr;
    float factor = dynamic_cast<ScientistController&>(bioengineer).CraftTimeFactor();
    return CraftAt(*station, bioengineer, station->CurrentTierInfo().time * factor);
}

// Does not check the stock itself: CraftOne() asks first, and the lesson tops it up. The amount is
// fixed here, so an upgrade during the work changes neither what is released nor what is used.
Ref<IStackState> GeneticsLabModuleController::CraftAt(InteractionFacilityBehaviour& station, IAgent& bioengineer,
                                                      float seconds) {
    int amount = BiomaterialsInDose().Value();
    biomaterialsReserved += amount;
    auto samples = Make<Booking>([lab = Weak(this), amount] {
        if (lab) lab->biomaterialsReserved -= amount;
    });
    return Make<CompositeState>(SequenceSSM::States{
        station.Interact(bioengineer, seconds), Make<ActionState>([lab = Weak(this), samples, amount, &bioengineer] {
            // The promise ends as the samples are used up; otherwise they would count as both gone
            // and reserved.
            samples->GiveBack();
            lab->status->biomaterials = std::max(lab->Biomaterials().Value() - amount, 0);
            lab->IncreaseDoses(1);
            ShowCraftFinishedEffect(bioengineer.EffectsRoot().World().position, Stat::Doses, 1);
        })});
}

// ---- doses

void GeneticsLabModuleController::IncreaseDoses(int by) { status->doses = status->doses.Value() + by; }

// Counts without checking. With 2 doses, IsDoseAvailable() holds at 1 reserved and no longer at 2.
Ref<Booking> GeneticsLabModuleController::ReserveDose() {
    dosesReserved++;
    return Make<Booking>([lab = Weak(this)] {
        if (lab) lab->dosesReserved--;
    });
}

// Leaves the reservation alone; whoever holds the booking must give it back as well.
void GeneticsLabModuleController::SpendDose() { status->doses = std::max(Doses().Value() - 1, 0); }

// ---- the day of the bioengineers

namespace {

class GeneticsTreatmentPhase : public SchedulePhase {
public:
    GeneticsTreatmentPhase(GeneticsLabModuleController& lab, const SchedulePhaseInfo& info)
        : SchedulePhase(info), treatments(lab.Treatments()) {}
    void StartPhase(const Agents& existing) override {
        treatments->Open();
        for (const Weak<IAgent>& bioengineer : existing) OperateNewAgent(*bioengineer);
    }
    // Those present at the start and those who come later both get the dispatcher here, and
    // FinishPhase() takes it away again.
    void OperateNewAgent(IAgent& bioengineer) override { bioengineer.Brain()->AddTaskSource(*treatments); }
    void FinishPhase(const Agents& agents) override {
        treatments->Close();
        for (const Weak<IAgent>& bioengineer : agents) bioengineer->Brain()->RemoveTaskSource(*treatments);
    }

private:
    Ref<JobDispatcher> treatments;
};

}  // namespace

Ref<SchedulePhase> GeneticsTreatmentPhaseCreator::CreateSchedulePhase(ModuleController* lab,
                                                                      const SchedulePhaseInfo& info) const {
    return Make<GeneticsTreatmentPhase>(dynamic_cast<GeneticsLabModuleController&>(*lab), info);
}

// ---- what one sees of it

// One of the stocks, for a sign: the room has two.
class LabStock : public Object, public IRemainedSource {
public:
    LabStock(Ref<GeneticsLabModuleController> lab, bool doses) : lab(std::move(lab)), doses(doses) {}
    const Reactive<int>& Remained() const override { return doses ? lab->Doses() : lab->Biomaterials(); }

private:
    Ref<GeneticsLabModuleController> lab;
    bool doses;
};

void GeneticsLabIndicatorRequester::Follow(const Ref<GeneticsLabModuleController>& lab) {
    // A second call while the sign is up changes nothing.
    if (!shown && EffectsManager::Instance())
        shown = EffectsManager::Instance()->Show(indicator, *indicatorPoint, Make<LabStock>(lab, doses));
}

void GeneticsLabIndicatorRequester::OnDisable() {
    if (shown) shown->Stop();
}

void GeneticsLabTankRequester::Follow(const Ref<GeneticsLabModuleController>& lab) {
    const Reactive<int>& stock = doses ? lab->Doses() : lab->Biomaterials();
    ShowLevel(stock.Value(), true);
    // The present amount is already shown, so the first value is skipped and later changes glide.
    untilDisabled += stock.Skip(1).Subscribe([this](int amount) { ShowLevel(amount, false); });
}

// With heights 0 to 2 and a max of 100, 50 gives 1, and 250 is clamped to 2. The casts keep 50 /
// 100 from becoming 0.
void GeneticsLabTankRequester::ShowLevel(int amount, bool atOnce) {
    constexpr float seconds = 0.8f;
    vec3 level = tank->Local().position;
    level.y = glm::mix(zeroY, maxY, std::clamp(float(amount) / float(max), 0.f, 1.f));
    rising = TweenPosition(*tank, level, seconds);
    atOnce ? rising->Complete() : void(rising->Play());
}
