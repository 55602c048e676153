/*
 * Runs the garages, where workers repair a car that is then sent out and brings back gems. Tools
 * add points through Repair, which makes the car ready once the capacity is reached; ClaimReward
 * pays and sets it back to an empty Preparing. The mechanic controller offers the built garages of
 * the current center as places of work, and repeats the repair in one go for the time away,
 * through the same Repair.
 */
#include "events/garage.h"

#include <algorithm>
#include <limits>

#include "agents/agent.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "economy/interstitial_message.h"
#include "economy/money.h"
#include "modules/rising_effect.h"
#include "services/dev_to_dev.h"
#include "services/game_event.h"
#include "world/center_controller.h"

static std::vector<Ref<GarageController>> BuiltGarages() {
    std::vector<Ref<GarageController>> garages;
    for (const Ref<ModuleController>& room : Game::CurrentCenter->GetBuiltModules(ModuleType::Garage))
        garages.push_back(As<GarageController>(room));
    return garages;
}

// ---- the garage

Ref<TransportStatusComponent> GarageController::StatusOf(::Entity& entity) {
    // One component serves both sides: the base class gets it as its transport status, and the
    // methods here keep it as `repair`, which is unset until this has run.
    return repair = entity.GetOrAddComponent<GarageStatusComponent>();
}

void GarageController::Repair(float points) {
    // Points for a car that is not under repair are dropped, so callers need not ask first.
    if (!IsRepairing()) return;
    repair->repairCurrent = std::min(repair->repairCurrent + points, float(Capacity()));
    if (Filled() >= Capacity()) SetStatus(TransportStatus::ReadyForTrip);
    else Changed();
}

void GarageController::ForceRepair() { Repair(float(Capacity())); }

// A better car takes more to be ready.
void GarageController::InnerOnFacilityUpgrade(IFacility& facility, int index, const FacilityTier& previous,
                                              const FacilityTier& current) {
    // Only a ready car goes back to work, and it keeps its points: full at 100, with a new
    // capacity of 150, it lacks 50. One that is on its way is left alone.
    if (Status() == TransportStatus::ReadyForTrip && Filled() < Capacity()) SetStatus(TransportStatus::Preparing);
    TransportModule::InnerOnFacilityUpgrade(facility, index, previous, current);
}

void GarageController::PrepareModule() {
    if (Status() >= TransportStatus::InTheTrip) repair->loot = Reward();  // older saves don't say it
    TransportModule::PrepareModule();
}

void GarageController::OnSent(int minutes) {
    repair->loot = Reward();
    QelAnalytics::Log(GameEvent::Bare("car_sent", {{"raid_minutes", minutes}}));
}

void GarageController::ClaimReward() {
    // The status leaves ReadyForClaim before the gems are added, so a second call ends here and
    // pays nothing.
    if (Status() != TransportStatus::ReadyForClaim) return;
    OneAct claim;
    repair->repairCurrent = 0;
    SetStatus(TransportStatus::Preparing);
    Game::GemsController->AddGems(Reward(), CurrencyAccrualType::Earned);
    ShowCraftFinishedEffect(Vehicle().Owner().World().position, Stat::Gems, Reward());
    Game::MessageBroker.Publish(GarageClaimRewardMessage{});
    Game::MessageBroker.Publish(InterstitialTriggeredMessage{EInterstitialSource::EventModuleGemClaimed});
}

// ---- its equipment

void RaidersCarFacility::ShowStatus() {
    if (!Model()) return;
    const auto& garage = Room<GarageController>();
    // Doubling avoids halving an odd capacity: of 5 points, 2 still look like a wreck and 3 like
    // half.
    std::string_view look = !garage.IsRepairing()                      ? "Ready"
                            : garage.Filled() * 2 >= garage.Capacity() ? "Half"
                                                                       : "Wreck";
    for (std::string_view part : {"Wreck", "Half", "Ready"}) Model()->Find(part)->SetActive(part == look);
    Model()->Find("Loot")->SetActive(garage.Status() >= TransportStatus::Returning);
}

float GarageToolFacility::Productivity() const { return PerHour(CurrentTierInfo().repair); }

bool GarageToolFacility::IsAvailableForWork() const { return Room<GarageController>().IsInTheRoom(); }

void GarageToolFacility::OnPieceDone(IAgent& worker) {
    vec3 head = worker.EffectsRoot().World().position;
    float points = CurrentTierInfo().repair;
    auto& garage = Room<GarageController>();
    effect.Show(worker.Transform().World().position);
    // Asked before Repair, which may finish the car: afterwards the last piece would show no
    // points.
    if (garage.IsRepairing()) ShowCraftFinishedEffect(head, Stat::Repair, ToInt(points));
    garage.Repair(points);
    Game::MessageBroker.Publish(RepairMessage{Ref(&garage)});
}

// ---- all garages

void GaragesMechanicController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    FollowLabor(*to);
}

std::vector<const FacilitiesModuleController*> GaragesMechanicController::LaborRooms() const {
    std::vector<const FacilitiesModuleController*> rooms;
    for (const Ref<GarageController>& garage : BuiltGarages()) rooms.push_back(garage.Get());
    return rooms;
}

bool GaragesMechanicController::IsOpenForWork(const FacilitiesModuleController& garage) const {
    // The cast relies on LaborRooms, which lists garages only.
    return static_cast<const GarageController&>(garage).IsRepairing();
}

namespace {

// The repair of one car while nobody looks.
struct GarageOfflineShift {
    explicit GarageOfflineShift(const Ref<GarageController>& garage) : garage(garage) {
        for (const Weak<IFacility>& facility : garage->Facilities()) {
            auto* tool = dynamic_cast<GarageToolFacility*>(facility.Get());
            if (!tool || !tool->IsBuilt()) continue;
            tools += tool->Places();
            productivity += tool->Productivity() * float(tool->Places());
        }
    }
    // The test for productivity also keeps HoursToFullyRepair from dividing by zero.
    bool IsRepairAvailable() const { return garage->IsRepairing() && productivity > 0; }
    float HoursToFullyRepair() const { return float(garage->Capacity() - garage->Filled()) / productivity; }
    Ref<GarageController> garage;
    int tools = 0;
    float productivity = 0;  // points an hour
};

}  // namespace

// Each round lasts until the first car is ready or the hours run out; then the workers are shared
// anew among the rest. Say two garages have 2 places each, WorkplacesDesired stays 2 and pace is
// 1: the share is 0.5. If the cars need 1 and 3 hours fully staffed, the first is ready after 2
// hours. The second then has 2 hours of work left at a share of 1, and is ready after 4.
void GaragesMechanicController::RepairWhileAway(float hours, float pace) {
    for (bool isOneReady = true; isOneReady;) {
        std::vector<GarageOfflineShift> shifts;
        for (const Ref<GarageController>& garage : BuiltGarages())
            if (GarageOfflineShift shift(garage); shift.IsRepairAvailable()) shifts.push_back(shift);
        int tools = 0;
        float next = std::numeric_limits<float>::max();  // hours until the first of them is ready
        for (const GarageOfflineShift& shift : shifts) {
            tools += shift.tools;
            next = std::min(next, shift.HoursToFullyRepair());
        }
        // More workers than places bring nothing extra, hence the cap at 1. With no car to repair,
        // tools is 0 and so is the share, which ends the loop before anything is divided by it.
        float share = tools ? std::min(float(WorkplacesDesired()) / float(tools), 1.f) * pace : 0;
        if (share <= 0) return;
        isOneReady = next / share <= hours;
        float passed = std::min(next / share, hours);
        // Without this the car that the round was timed for could end just short of its capacity
        // and need another round. What is too much is cut off in Repair.
        constexpr float lostByRounding = 0.01f;  // points
        for (const GarageOfflineShift& shift : shifts)
            shift.garage->Repair(shift.productivity * share * passed + lostByRounding);
        hours -= passed;
    }
}
