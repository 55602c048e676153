/*
 * Decides what the autopilot does when it gets a turn. An Act takes at most one step in the
 * current center; its Success ends the tick, its Fail lets the next action be asked. The helpers
 * at the top share the building work: a room or piece that lacks energy or water is left for now,
 * and the cheapest equipment that supplies these is raised instead. A Success may therefore
 * concern something else than what was asked for, and the wish itself comes true over several
 * ticks.
 */
#include "start/autopilot_actions.h"

#include <algorithm>
#include <cmath>

#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "collection/free_card.h"
#include "economy/ads_controller.h"
#include "economy/income.h"
#include "economy/money.h"
#include "economy/patron.h"
#include "economy/vip_campaign.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "events/transport.h"
#include "modules/cell.h"
#include "modules/modules_extensions.h"
#include "modules/resource_modules.h"
#include "modules/room_needs.h"
#include "progression/contracts.h"
#include "services/advertising.h"
#include "world/center_controller.h"
#include "world/center_time.h"

using enum AutopilotActionResult;

namespace {

// Up to `maxTier`.
AutopilotActionResult UpgradeCheapestFacility(ModuleType type, int deep = 0, int maxTier = 100);

// First what it takes of energy and water. `deep`: energy may lack water first, and water energy. A circle ends.
AutopilotActionResult Upgrade(IFacility& facility, int deep = 0) {
    // Example of a circle: a kitchen piece (0) lacks energy, the energy piece (1) lacks water, the
    // water piece (2) lacks energy, and the next one (3) ends it.
    if (deep > 2) return Fail;
    const CenterController& center = *Game::CurrentCenter;
    FacilityTier current = facility.CurrentTierInfo(), next = facility.NextTierInfo();
    // Success here means that energy equipment was raised; `facility` has to be asked for again in
    // a later tick.
    if (!center.Energy()->CanUpgrade(current, next)) return UpgradeCheapestFacility(ModuleType::Energy, deep + 1);
    if (!center.Water()->CanUpgrade(current, next)) return UpgradeCheapestFacility(ModuleType::Water, deep + 1);
    if (!facility.CanUpgrade(false)) return Fail;
    facility.Upgrade(false).Forget();
    return Success;
}

AutopilotActionResult UpgradeCheapestFacility(ModuleType type, int deep, int maxTier) {
    Weak<IFacility> cheapest;
    CostInfo least;
    for (const Ref<ModuleController>& room : Game::CurrentCenter->GetBuiltModules(type))
        if (auto* equipped = dynamic_cast<FacilitiesModuleController*>(room.Get()))
            for (const Weak<IFacility>& facility : equipped->Facilities()) {
                // Pieces are raised only from below maxTier: with 1, only those still at tier 0
                // count.
                if (facility->IsFinalTier() || facility->IsForGems() || facility->CurrentTier() >= maxTier) continue;
                CostInfo price = facility->NextTierCost();
                // Without a first candidate `least` means nothing. Of equal prices the later piece
                // wins.
                if (!cheapest || price <= least) cheapest = facility, least = price;
            }
    // Only the cheapest is tried; if it fails, no dearer one takes its place.
    return cheapest ? Upgrade(*cheapest, deep) : Fail;
}

// What the room belongs to comes first, and so does what blocks it.
AutopilotActionResult BuildModule(ModuleController& room) {
    // Climbs to the outermost parent that isn't built yet, so the Success may be the parent's
    // while `room` itself still waits.
    if (const Weak<ModuleController>& parent = room.Parent(); parent && !parent->IsBuilt()) return BuildModule(*parent);
    if (room.IsBlocked().Value()) return BuildModule(*room.BlockingModule());
    const CenterController& center = *Game::CurrentCenter;
    if (!center.Energy()->CanConstruct(room)) return UpgradeCheapestFacility(ModuleType::Energy);
    if (!center.Water()->CanConstruct(room)) return UpgradeCheapestFacility(ModuleType::Water);
    return room.StartConstruction() ? Success : Fail;
}

AutopilotActionResult BuildModuleOfType(ModuleType type) {
    std::vector<Ref<ModuleController>> rooms = Game::CurrentCenter->GetModules(type);
    for (const Ref<ModuleController>& room : rooms)
        if (room->CurrentState() == ModuleState::Constructing) return Fail;
    for (const Ref<ModuleController>& room : rooms) {
        if (room->IsBuilt()) continue;
        // Success may also mean that a parent, a blocking room or the supply of energy and water
        // was seen to. After a failure the next room gets a try only if this one is Available.
        if (BuildModule(*room) == Success) return Success;
        if (room->CurrentState() != ModuleState::Available) return Fail;  // its parent has to be built first
    }
    return Fail;
}

// `canBuildModule`: when all equipment is as good as wanted, the next room brings more.
AutopilotActionResult UpgradeFacility(ModuleType type, FacilityType facility, int targetTier, bool canBuildModule) {
    const CenterController& center = *Game::CurrentCenter;
    for (const Ref<ModuleController>& room : center.GetBuiltModules(type)) {
        auto* equipped = dynamic_cast<FacilitiesModuleController*>(room.Get());
        if (!equipped) continue;
        for (const Weak<IFacility>& one : equipped->Facilities()) {
            if (one->FacilityType() != facility || one->CurrentTier() >= targetTier || one->IsFinalTier()) continue;
            AutopilotActionResult result = Upgrade(*one);
            if (result == Success) return result;
        }
    }
    // Reached when no piece was raised, be it that all are good enough or that none can be raised
    // now.
    return canBuildModule ? BuildModuleOfType(type) : Fail;
}

AutopilotActionResult Complete(const Quest& quest) {
    if (auto* build = dynamic_cast<const BuildModuleQuest*>(&quest)) return BuildModuleOfType(build->module);
    if (auto* equip = dynamic_cast<const FacilityQuest*>(&quest))
        return UpgradeFacility(equip->module, equip->facility, equip->TierRequired(), true);
    // The others fulfil themselves once everything for them is there.
    std::vector<ModuleType> rooms;
    if (dynamic_cast<const ServeFoodQuest*>(&quest)) rooms = {ModuleType::Kitchen, ModuleType::DiningHall};
    if (dynamic_cast<const TakeMedsQuest*>(&quest)) rooms = {ModuleType::Laboratory, ModuleType::MedicalOffice};
    if (dynamic_cast<const RadiationTreatmentQuest*>(&quest)) rooms = {ModuleType::Infirmary};
    // A type without a built room gets its first one; otherwise its pieces of tier 0 are raised,
    // one a call. For food, the dining hall has its turn only when nothing can be done for the
    // kitchen.
    for (ModuleType type : rooms)
        if (Game::CurrentCenter->GetBuiltModules(type).empty() ? BuildModuleOfType(type) == Success
                                                               : UpgradeCheapestFacility(type, 0, 1) == Success)
            return Success;
    return Fail;
}

// Only whom the hospital can go on paying.
AutopilotActionResult HireOne(GuildController& guild) {
    // The balance has to cover the whole new salary: 50 doesn't hire for 60. One hiring under way
    // blocks the next.
    float balance = Game::CurrentCenter->IncomeAndExpensesController()->EffectiveBalance().Value();
    if (balance < guild.Salary() || guild.IsHiring() || !guild.CanHire()) return Fail;
    guild.Hire().Forget();
    return Success;
}
AutopilotActionResult FireOne(GuildController& guild) { return guild.Fire() ? Success : Fail; }

// The cast checks nothing, so only rooms of ModuleType::Cell may come in; both callers ask the
// center for these.
int PatientsInCell(const ModuleController& cell) {
    return static_cast<const CellController&>(cell).Block().ModulesSettings().patientsInCell;
}

}  // namespace

AutopilotActionResult BuildModules::Act() {
    for (ModuleType type : modules)
        if (BuildModuleOfType(type) == Success) return Success;
    return Fail;
}

AutopilotActionResult HeedSigns::Act() {
    for (const Ref<ModuleController>& room : Game::CurrentCenter->InnerModules()) {
        // `piece` is the index of the lacking equipment in Facilities(). If it can't be raised,
        // the next room with a lack is tried.
        std::optional<RoomLack> lack = LackOf(*room);
        if (lack && Upgrade(*As<FacilitiesModuleController>(room)->Facilities()[lack->piece]) == Success)
            return Success;
    }
    return Fail;
}

AutopilotActionResult SaveForRooms::Act() {
    const CenterController& center = *Game::CurrentCenter;
    if (int(center.GetBuiltModules(ModuleType::Cell).size()) < wards) return Fail;
    float anHour = center.IncomeAndExpensesController()->EffectiveBalance().Value();
    // `minutes` is a float, so 10 / 60 stays 0.167 and doesn't become 0. If GameHours made 2 hours
    // of that, an income of 600 would add 1200 to the cash at hand.
    float soon = center.MoneyController()->Money().Value() + anHour * CenterTimeController::GameHours(minutes / 60);
    for (ModuleType type : modules) {
        std::vector<Ref<ModuleController>> rooms = center.GetModules(type);
        if (std::ranges::any_of(rooms,
                                [](const auto& room) { return room->CurrentState() == ModuleState::Constructing; }))
            continue;
        auto next = std::ranges::find_if_not(rooms, &ModuleController::IsBuilt);
        Ref<ModuleController> room = next != rooms.end() ? ModulesExtensions::FirstToBuild(*next) : nullptr;
        if (!room || !room->CanStartConstruction()) continue;
        CostInfo price = room->ConstructionCostInfo();
        // Nothing is bought here: Success just ends the tick, which keeps the money from later
        // actions. A room that can be paid at once isn't saved for, and one too dear for `soon`
        // holds nobody up.
        if (price.currency == Currency::Cash && !PlayerResources::CanSpendCost(price) && float(price.cost) <= soon)
            return Success;
    }
    return Fail;
}

AutopilotActionResult UpgradeFacilities::Act() {
    for (ModuleType type : modules)
        if (UpgradeCheapestFacility(type) == Success) return Success;
    return Fail;
}

// ---- contracts

AutopilotActionResult ClaimQuest::Act() {
    Ref<Contract> contract = ContractsController::ActiveContractOf(*Game::CurrentCenter);
    if (!contract) return Fail;
    // A copy keeps the quests alive and the loop valid even if a claim changes the contract's own
    // list.
    for (const Ref<Quest>& quest : std::vector(contract->ActiveQuests()))
        if (quest->State().Value() == Quests::QuestState::AwaitingForClaim) {
            quest->Claim();
            return Success;
        }
    return contract->Claim() ? Success : Fail;
}

AutopilotActionResult CompleteQuests::Act() {
    Ref<Contract> contract = ContractsController::ActiveContractOf(*Game::CurrentCenter);
    if (!contract) return Fail;
    for (const Ref<Quest>& quest : std::vector(contract->ActiveQuests()))
        if (quest->State().Value() == Quests::QuestState::Active && Complete(*quest) == Success) return Success;
    return Fail;
}

// ---- staff

AutopilotActionResult ManageBuilders::Act() {
    Ref<GuildController> builders = Game::CurrentCenter->StaffController()->GetGuild(AgentType::Builder);
    if (!builders) return Fail;
    bool isAllBuilt = std::ranges::all_of(Game::CurrentCenter->InnerModules(), &ModuleController::IsBuilt);
    return isAllBuilt ? FireOne(*builders) : HireOne(*builders);
}

void ManageStaffAmount::Init() {
    // Init runs anew for each center that loads, so the old sum has to go. All cells count here,
    // built or not; TargetAgentsAmount compares the built ones with them.
    maxPatients = 0;
    for (const Ref<ModuleController>& cell : Game::CurrentCenter->GetModules(ModuleType::Cell))
        maxPatients += PatientsInCell(*cell);
}

AutopilotActionResult ManageStaffAmount::Act() {
    Ref<GuildController> guild = Game::CurrentCenter->StaffController()->GetGuild(type);
    if (!guild || !guild->IsActive()) return Fail;
    int missing = TargetAgentsAmount(guild->Cap()) - guild->CurrentRegular();
    return missing > 0 ? HireOne(*guild) : missing < 0 ? FireOne(*guild) : Fail;
}

int ManageStaffAmount::TargetAgentsAmount(int cap) const {
    // Without places for patients there is nothing to divide by, and nobody is needed.
    if (maxPatients <= 0) return 0;
    int patients = 0;
    for (const Ref<ModuleController>& cell : Game::CurrentCenter->GetBuiltModules(ModuleType::Cell))
        patients += PatientsInCell(*cell);
    // With minPercent 0.2, 30 of 60 places built and a cap of 10: 0.2 + 0.8 * 0.5 = 0.6, so 6
    // workers. Without a built cell it is 2, with all built 10.
    float part = minPercent + (1 - minPercent) * float(patients) / float(maxPatients);
    return ToInt(std::nearbyint(part * float(cap)));
}

// ---- the rest

AutopilotActionResult BuyChest::Act() {
    if (Game::FreeCardMechanic->CardState().Value() != FreeCardState::Available) return Fail;
    Game::FreeCardMechanic->ClaimCard();
    return Success;
}

AutopilotActionResult UseVehicles::Act() {
    for (const Ref<ModuleController>& room : Game::CurrentCenter->InnerModules()) {
        auto vehicle = As<TransportModule>(room);
        if (!vehicle || !vehicle->IsBuilt()) continue;
        if (vehicle->Status() == TransportStatus::ReadyForClaim) {
            vehicle->ClaimReward();
            return Success;
        }
        // Sent only when full; if the trip can't begin, the next vehicle is looked at.
        if (vehicle->Filled() >= vehicle->Capacity() && vehicle->SendToTrip()) return Success;
    }
    return Fail;
}

AutopilotActionResult FollowRoad::Act() {
    Weak<BaseEventController> event = EventHelper::GetEventController(Game::CurrentCenter->CenterType());
    if (!event || !event->IsRewardAvailable()) return Fail;
    event->ClaimNextReward(true);
    return Success;
}

// Shows nothing, but reports a view to the AdsController. Because of that effect the callers ask
// it last, after all that could still refuse.
static bool WatchesAd() {  // false: there is none yet
    AdUnit* ads = AppLovinManager::Rewarded();
    if (!ads || !ads->IsReady().Value()) return false;
    Game::AdsController->OnAddViewed();
    return true;
}

AutopilotActionResult UseVipCampaign::Act() {
    VipCampaignController& campaign = *Game::CurrentCenter->VipCampaignController();
    if (campaign.IsActive().Value() || !campaign.IsAvailable().Value() || !WatchesAd()) return Fail;
    campaign.OnVideoWatched();
    return Success;
}

AutopilotActionResult UsePatron::Act() {
    auto patron = Game::CurrentCenter->GetMechanic<PatronMechanicController>();
    if (!patron || patron->State().Value() != PromotionState::Available || !WatchesAd()) return Fail;
    patron->OnMakingDecision();
    patron->OnReward();
    return Success;
}

AutopilotActionResult Relocate::Act() {
    // The next center is the one whose enum value is higher by one, so the order of CenterType is
    // the route. A center that is null or locked ends in Fail.
    CenterType next = CenterType(int(Game::CurrentCenter->CenterType()) + 1);
    Weak<CenterController> center = Game::GetCenter(next);
    if (!center || center->Status() == CenterStatus::Locked) return Fail;
    App::GameCycleController->SwitchToCenter(next);
    return Success;
}

void TestAction::Init() { Log::Info("TestAction Init"); }
void TestAction::Stop() { Log::Info("TestAction Stop"); }
// With `success` set it ends the tick, so the actions listed after it get no turn.
AutopilotActionResult TestAction::Act() {
    Log::Info("TestAction Perform result: {}", success);
    return success ? Success : Fail;
}
