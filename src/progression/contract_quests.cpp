/*
 * Runs the quests of a contract from activation to the taking of their reward. Activate hands over
 * to InnerActivate of the kind, which sets a first count and subscribes to what changes it; each
 * new count goes through SetCurrent, which opens the claim at the cap. Progress is either
 * recounted from the rooms and the cash, or added up message by message and saved under the
 * quest's id. The helpers in the middle find rooms and equipment, both for the texts and for
 * leading the player to the next useful step.
 */
#include "progression/contract_quests.h"

#include <algorithm>

#include "app/saves/game_saver.h"
#include "collection/value_cards.h"
#include "core/library/services_registry.h"
#include "economy/money.h"
#include "engine/base/log.h"
#include "engine/base/name_hash.h"
#include "engine/base/number_text.h"
#include "modules/facilities_module.h"
#include "modules/facilities_view.h"
#include "modules/sector.h"
#include "patients/patient_phases.h"
#include "progression/contracts.h"
#include "progression/lead_to.h"
#include "world/center_controller.h"

using Quests::QuestState;
using Rooms = std::vector<Ref<ModuleController>>;

// ---- any quest

void Quest::Activate(ContractsController& in, const std::string& name, int at) {
    // The order matters: InnerActivate may read saved progress, which needs contracts and id, and
    // may find the quest done at once. Were Active set after it, that result would be overwritten.
    contracts = in;
    index = at;
    id = NameHash(name + "(Clone)");  // as saves know it
    state = QuestState::Active;
    if (!HasPlace()) Log::Error("'{}' asks for a room that this hospital lacks. Nobody can finish it.", Description());
    InnerActivate();
}

void Quest::SetCurrent(int to) {
    current = to;
    // Works in one direction: a count that falls below the cap again does not take the claim back.
    // The count itself is not cut off at the cap, and a cap of 0 is reached at once.
    if (to >= Cap()) SetAwaitingForClaim();
}

void Quest::SetAwaitingForClaim() {
    // A quest whose reward was taken stays so, whatever is still counted or forced.
    if (state.Value() == QuestState::None || state.Value() == QuestState::Active) state = QuestState::AwaitingForClaim;
}

void Quest::Claim() {
    if (state.Value() != QuestState::AwaitingForClaim) return;
    OneAct claim;
    Ref<Quest> alive(this);  // its contract lets go of it
    reward.Grant(*ContractsController::CashCard(), *ContractsController::GemsCard());
    // Has to come before the change of state. That change lets the contract drop the quest and
    // perhaps await its own claim, which clears the list; an index added later would count against
    // the next contract.
    contracts->Status().AddClaimIndex(index);
    state = QuestState::RewardTaken;
    contracts = nullptr;
    // Ends the counting, which would otherwise go on to save through the contracts just let go.
    Purge();
}

int Quest::EffectiveCashReward() const { return reward.EffectiveCash(*ContractsController::CashCard()); }
int Quest::GemsReward() const { return reward.EffectiveGems(*ContractsController::GemsCard()); }

int Quest::SavedValue() const { return contracts->Status().GetValue(id); }
void Quest::SaveValue() { contracts->Status().SaveData(id, current.Value()); }

// ---- what texts say, and where the player is led

namespace {

Rooms RoomsOf(ModuleType type) { return Game::CurrentCenter->GetModules(type); }
Rooms WorkshopsOf(WorkshopType type) {
    Rooms rooms = RoomsOf(ModuleType::Workshop);
    std::erase_if(rooms, [type](const Ref<ModuleController>& room) {
        auto settings = room->Entity().GetComponent<WorkshopSettingsComponent>();
        // A workshop without settings has no known type and matches none.
        return !settings || settings->workshopType != type;
    });
    return rooms;
}
Rooms RoomsOf(ModuleType type, WorkshopType workshop) {
    return type == ModuleType::Workshop ? WorkshopsOf(workshop) : RoomsOf(type);
}

Token AmountToken(int amount) { return {"[amount]", std::to_string(amount)}; }
// The first room lends its name to the whole group; without rooms the name is empty.
Token ModuleToken(const Rooms& rooms) { return {"[module]", rooms.empty() ? "" : rooms.front()->BaseModuleName()}; }

// Patients are only called to it at some hours: the text says from when on.
Tokens WithTimeOf(Tokens tokens, const std::function<bool(const Ref<SchedulePhaseCreator>&)>& isIt) {
    if (Game::CurrentCenter->Sectors().empty()) return tokens;  // it could not be loaded
    const auto& phases = Game::CurrentCenter->Sectors().front()->Entity().GetComponent<ScheduleSettings>()->phases;
    // The first matching phase in the schedule of the first sector decides. If none matches, no
    // [time] is added.
    auto phase = std::ranges::find_if(phases, isIt, &SchedulePhaseInfo::schedulePhaseCreator);
    if (phase != phases.end()) tokens.push_back({"[time]", DateTimeExtensions::ToClock(phase->startTime.ToTimeSpan())});
    return tokens;
}

// To the next one to build, or to what has to be built before it.
Ref<ModuleController> NextToBuild(const Rooms& rooms) {
    // An available room anywhere in the list goes before one under construction, even if that one
    // stands earlier.
    for (ModuleState state : {ModuleState::Available, ModuleState::Constructing})
        if (Ref<ModuleController> room = FirstIn(state, rooms)) return room;
    Ref<ModuleController> waiting = FirstIn(ModuleState::NotAvailable, rooms);
    // Climbs from the first locked room to its parent, and on from there while the parent is
    // locked too. Ends with nothing at a room without a parent, or at one that is already built.
    return waiting && waiting->Parent() ? NextToBuild({Ref(waiting->Parent().Get())}) : nullptr;
}
void LeadToNext(const Rooms& rooms) {
    if (Ref<ModuleController> room = NextToBuild(rooms)) LeadTo(*room);
}
// Once enough are begun, to one of these: the next would be one too many.
void LeadToNext(const Rooms& rooms, int required) {
    // With 2 required, one built and one under construction make 2 begun, so the player is led to
    // the construction site. With 3 required the same rooms lead on to the next one to build.
    int begun = int(std::ranges::count_if(rooms, [](const auto& room) { return room->IsBuiltOrConstructing(); }));
    Ref<ModuleController> room = begun < required ? nullptr : FirstIn(ModuleState::Constructing, rooms);
    room ? LeadTo(*room) : LeadToNext(rooms);
}

// In a built room, what lacks the fewest levels.
struct Equipment {
    Ref<ModuleController> room;  // none: nothing does
    int index = 0;
};
Equipment ClosestTo(int tier, FacilityType facility, const Rooms& rooms) {
    Equipment closest;
    int least = 0;
    for (const Ref<ModuleController>& room : rooms) {
        auto* equipped = dynamic_cast<FacilitiesModuleController*>(room.Get());
        // Rooms that hold no equipment or are not built yet are passed over.
        if (!equipped || !room->IsBuilt()) continue;
        const std::vector<Weak<IFacility>>& facilities = equipped->Facilities();
        for (size_t i = 0; i < facilities.size(); i++) {
            // For tier 3, equipment at tier 2 lacks 1 and at tier 1 lacks 2, so the first is
            // chosen. Other kinds, and what has reached the tier, come out at 0 or less and drop
            // out. Among equals the earlier one stays.
            int lacks = facilities[i]->FacilityType() == facility ? tier - facilities[i]->CurrentTier() : 0;
            if (lacks <= 0 || (closest.room && lacks >= least)) continue;
            closest = {room, int(i)};
            least = lacks;
        }
    }
    return closest;
}

int BuiltIn(const Rooms& rooms) { return int(std::ranges::count_if(rooms, &ModuleController::IsBuilt)); }

}  // namespace

// ---- rooms

void BuildModuleQuest::InnerActivate() {
    // Rooms that stood before the quest began count too, so it can be done the moment it is
    // activated.
    CountWith<ModuleBuiltMessage>([this] { return BuiltIn(RoomsOf(module)); });
}
bool BuildModuleQuest::HasPlace() const { return !RoomsOf(module).empty(); }
Tokens BuildModuleQuest::GetTokens() const { return {ModuleToken(RoomsOf(module)), AmountToken(modulesRequired)}; }
void BuildModuleQuest::FocusOnObjectives() const { LeadToNext(RoomsOf(module), modulesRequired); }

void BuildWorkshopQuest::InnerActivate() {
    CountWith<ModuleBuiltMessage>([this] { return BuiltIn(WorkshopsOf(workshopType)); });
}
bool BuildWorkshopQuest::HasPlace() const { return !WorkshopsOf(workshopType).empty(); }
Tokens BuildWorkshopQuest::GetTokens() const {
    return {ModuleToken(WorkshopsOf(workshopType)), AmountToken(modulesRequired)};
}
void BuildWorkshopQuest::FocusOnObjectives() const { LeadToNext(WorkshopsOf(workshopType), modulesRequired); }

// ---- patients

void CurePatientsQuest::InnerActivate() {
    // One message can stand for several patients, so its amount is added instead of 1.
    CountSaved<CuredMessage>([](const CuredMessage& message) { return message.amount; });
}
void CurePatientsQuest::FocusOnObjectives() const { LeadToCures(); }

void RadiationTreatmentQuest::InnerActivate() {
    CountSaved<RadiationTreatmentMessage>([](const auto&) { return 1; });
}
Tokens RadiationTreatmentQuest::GetTokens() const {
    return WithTimeOf(Quest::GetTokens(), [](const Ref<SchedulePhaseCreator>& phase) {
        auto atHome = As<ContainmentPhaseCreator>(phase);
        // Containment alone is not enough: a phase without a positive healthRate is skipped, and
        // the search goes on to the next.
        return atHome && atHome->healthRate > 0;
    });
}
void RadiationTreatmentQuest::FocusOnObjectives() const { LeadToFirst(ModuleType::Infirmary); }

void ServeFoodQuest::InnerActivate() {
    CountSaved<FoodServedMessage>([](const auto&) { return 1; });
}
Tokens ServeFoodQuest::GetTokens() const {
    return WithTimeOf(Quest::GetTokens(),
                      [](const Ref<SchedulePhaseCreator>& phase) { return bool(As<DinnerPhaseCreator>(phase)); });
}
void ServeFoodQuest::FocusOnObjectives() const { LeadToFirst(ModuleType::Kitchen); }

void TakeMedsQuest::InnerActivate() {
    CountSaved<MedsTakenMessage>([](const auto&) { return 1; });
}
Tokens TakeMedsQuest::GetTokens() const {
    return WithTimeOf(Quest::GetTokens(),
                      [](const Ref<SchedulePhaseCreator>& phase) { return bool(As<TakingMedsPhaseCreator>(phase)); });
}
void TakeMedsQuest::FocusOnObjectives() const { LeadToFirst(ModuleType::MedicalOffice); }

// ---- cash

void EarnCashQuest::InnerActivate() {
    sub = Game::MoneyController->Money().Subscribe([this] {
        SetCurrent(Game::MoneyController->MoneyLeftInt());
        // Takes back what SetCurrent does not. With 500 required, 520 opens the claim; after
        // spending 100 the count is 420 and the quest is active again. A reward already taken is
        // left alone.
        if (Current().Value() < Cap() && State().Value() == QuestState::AwaitingForClaim) SetState(QuestState::Active);
    });
}
Tokens EarnCashQuest::GetTokens() const { return {{"[amount]", Grouped(cashRequired)}}; }
void EarnCashQuest::FocusOnObjectives() const { LeadToBeds(); }

// ---- equipment

void FacilityQuest::InnerActivate() {
    // Counts over the built rooms of the module, whatever their workshop type. A higher tier
    // counts as well: with tier 2 asked for, equipment at tiers 1, 2 and 3 gives 2.
    CountWith<FacilityUpgradeMessage, ModuleBuiltMessage>([this] {  // some rooms come furnished
        int count = 0;
        for (const Ref<ModuleController>& room : Game::CurrentCenter->GetBuiltModules(module))
            if (auto* equipped = dynamic_cast<FacilitiesModuleController*>(room.Get()))
                for (const Weak<IFacility>& one : equipped->Facilities())
                    count += one->FacilityType() == facility && one->CurrentTier() >= TierRequired();
        return count;
    });
}

bool FacilityQuest::HasPlace() const { return !RoomsOf(module, workshopType).empty(); }

Tokens FacilityQuest::GetTokens() const {
    // The name comes from NamedModule(), which can differ from the module that is counted: for
    // upgrades in cells the text names the block.
    return {ModuleToken(RoomsOf(NamedModule(), workshopType)),
            {"[facility]", Utilities::ServicesRegistry::Get<FacilitiesViewConfig>()->Of(facility).title.Localize()},
            AmountToken(facilitiesRequired),
            {"[tier]", std::to_string(TierRequired())}};
}

void FacilityQuest::FocusOnObjectives() const {
    Rooms rooms = RoomsOf(module, workshopType);
    Equipment closest = ClosestTo(TierRequired(), facility, rooms);
    // Equipment in a room that stands comes first. When no built room has a matching piece below
    // the tier, the way on is another room.
    closest.room ? LeadTo(*closest.room, closest.index) : LeadToNext(rooms);
}
