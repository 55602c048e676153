/*
 * Lets a special worker carry money from the previous center to the current one, for a fee and
 * with a delay. `GetTransportationInfo` reckons the sums, `StartTransportation` takes the
 * withdrawal and records the transport, and a timer later marks it as ready;
 * `ClaimAllTransportation` pays it out and removes the record. The records are saved, but the
 * timers and the workers' tasks are not, so `RestartTransportation` has to set both up again from
 * the records.
 */
#include "economy/cash_transport.h"

#include <algorithm>
#include <cmath>

#include "agents/brain.h"
#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "app/time/time_system.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "economy/interstitial_message.h"
#include "economy/money.h"
#include "modules/interaction_facility.h"
#include "services/game_event.h"
#include "world/center_controller.h"
#include "world/doors.h"
#include "world/movement.h"

void CashTransportationData::SaveBinary(BinaryWriter& writer) const {
    // The same order as in `LoadBinary`. The center and the facility's index take one byte each,
    // so an index above 255 wouldn't survive. The timer is left out; `RestartTransportation` makes
    // a new one.
    writer.Write(uint8_t(targetCenter), agentInCharge, uint8_t(facilityIndex), cashAmount, startTime, arriveTime,
                 awaitingForClaim);
}
void CashTransportationData::LoadBinary(BinaryReader& reader) {
    targetCenter = CenterType(reader.Read<uint8_t>());
    reader.Read(agentInCharge);
    facilityIndex = reader.Read<uint8_t>();
    reader.Read(cashAmount, startTime, arriveTime, awaitingForClaim);
}

int CashTransportSettings::GetRatio(Rarity rarity) const {
    const std::map<Rarity, int> ratios = {{Rarity::Common, commonRatio},
                                          {Rarity::Rare, rareRatio},
                                          {Rarity::Epic, epicRatio},
                                          {Rarity::Legendary, legendaryRatio}};
    // The ratio is a divisor later on, so a setting of 0 or less counts as 1. A rarity that isn't
    // in the map makes `at` throw.
    return std::max(ratios.at(rarity), 1);
}

namespace {

FacilitiesModuleController* Headquarters() {
    auto rooms = Game::CurrentCenter->GetModules(ModuleType::Headquarters);
    return rooms.empty() ? nullptr : dynamic_cast<FacilitiesModuleController*>(rooms.front().Get());
}

// Null while the room is missing or unbuilt, or has too few facilities; a start is then refused,
// and a worker isn't sent.
InteractionFacilityBehaviour* FacilityAt(int index) {
    FacilitiesModuleController* room = Headquarters();
    if (!room || !room->IsBuilt() || index >= room->FacilitiesAmount()) return nullptr;
    return dynamic_cast<InteractionFacilityBehaviour*>(room->Facilities()[index].Get());
}

Ref<BaseAgentController> AgentOf(const ISpecialWorkerCard& worker) {
    Ref<GuildController> guild = Game::CurrentCenter->StaffController()->GetGuild(worker.AgentType());
    return guild ? guild->GetSpecialAgent(worker.CardId()) : nullptr;
}

// He sorts banknotes at the cart until the player takes them.
class RepeatInteractionState : public CheckCompletionState {
public:
    RepeatInteractionState(AgentTask& task, InteractionFacilityBehaviour& facility)
        : CheckCompletionState(task), facility(facility) {}

private:
    // Ends the state when the facility is gone. Until then `Continue` adds one interaction after
    // another, and it is the claim that cancels the task.
    bool AdditionalCompletionConditions() override { return !facility; }
    void Continue(SequenceSSM& machine) override { machine.PushState(facility->Interact(Agent())); }
    Weak<InteractionFacilityBehaviour> facility;
};

class CashTransportationTask : public StackTask {
public:
    explicit CashTransportationTask(InteractionFacilityBehaviour& facility) : facility(facility) {}
    // `Status` takes 1000 and above as too important to interrupt, so this value and the one there
    // belong together.
    int Priority() const override { return 1000; }
    bool IsAway() const override { return true; }

private:
    SequenceSSM::States States() override {
        // He is warped to the cart instead of walking in, so the outdoors mark is taken off here.
        if (auto outdoors = Agent().Transform().Get<BaseOutdoorsHandler>()) outdoors->SetOutdoors(false);
        vec3 place = facility->interactionInfos.at(0)->Owner().World().position;
        return {Make<NavMeshWarp>(Agent(), place), Make<RepeatInteractionState>(*this, *facility)};
    }
    Weak<InteractionFacilityBehaviour> facility;
};

void Tell(const CashTransportationData& data, std::string_view what) {
    QelAnalytics::Log(GameEvent("cash_transportation", {{"agent", std::string(NameOf(data.agentInCharge))},
                                                        {"status", std::string(what)},
                                                        {"cash", data.cashAmount}}));
}

}  // namespace

void CashTransportMechanic::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<CashTransportSettings>();
    if (!settings) settings = Make<CashTransportSettings>();
    status = to->GetOrAddComponent<CashTransportStatusComponent>();
}

void CashTransportMechanic::Disable() {
    // The records stay for the save; only their timers stop. A record that was loaded and not yet
    // restarted has none.
    for (const Ref<CashTransportationData>& data : status->transportationDatas)
        if (data->timer) data->timer->Cancel();
}

// ---- sending

int CashTransportMechanic::CashTotalInPreviousCenter() const {
    Weak<CenterController> from = Game::CurrentCenter ? Game::CurrentCenter->Previous() : nullptr;
    // -1 tells a missing previous center from one that has no money left.
    return from ? from->MoneyController()->MoneyLeftInt() : -1;
}

CashTransportInfo CashTransportMechanic::GetTransportationInfo(const Ref<ISpecialWorkerCard>& worker,
                                                               int facilityIndex) const {
    int total = CashTotalInPreviousCenter();
    if (total < 0) return {};
    // Multiplied as `double`, so a high level can't overflow an `int`. With 500 per level, level 3
    // and 1204 left, the withdrawal is min(1500, 1204) = 1204; at a ratio of 5 the player receives
    // 240, as the division drops the rest.
    int withdrawal = ToInt(std::min(double(settings->cashWithdrawalPerLevel) * worker->Level(), double(total)));
    int ratio = settings->GetRatio(worker->Rarity()), receive = withdrawal / ratio;
    // This card's factor works on the unrounded quotient: with a factor of 1.5, 1204 / 5 = 240.8
    // becomes 361.2, rounded to 361. The withdrawal stays the same.
    if (auto carrier = As<DunmerrowCard>(Ref<Card>(worker)))
        receive = ToInt(std::round(carrier->CashTransportationFactor() * float(withdrawal) / float(ratio)));
    return {withdrawal, ratio, receive, worker, facilityIndex};
}

bool CashTransportMechanic::StartTransportation(const CashTransportInfo& info) {
    // A withdrawal below its ratio, such as 3 at 5, would bring nothing and is refused before it
    // is paid.
    if (info.cashToReceive <= 0 || Status(*info.agentInCharge) != TransporterStatus::Available) return false;
    InteractionFacilityBehaviour* facility = FacilityAt(info.facilityIndex);
    if (!facility || TransportationAt(info.facilityIndex)) return false;
    // The last test, because it takes the money: a refusal after it would lose the sum.
    if (!Game::CurrentCenter->Previous()->MoneyController()->TrySpendMoney(float(info.cashWithdrawal))) return false;

    auto data = Make<CashTransportationData>();
    data->targetCenter = Game::CurrentCenter->CenterType();
    data->agentInCharge = info.agentInCharge->CardId();
    data->facilityIndex = info.facilityIndex;
    data->cashAmount = info.cashToReceive;
    data->startTime = App::Time();
    // At least 2 seconds, even where the facility's tier says less.
    data->arriveTime = data->startTime + Seconds(std::max(float(facility->CurrentTierInfo().time), 2.f));
    status->transportationDatas.push_back(data);
    SendOff(*data);
    Await(*data);
    Tell(*data, "start");
    return true;
}

// Only for show: without the agent, his brain or the facility nothing happens here, and the money
// still arrives by its timer.
void CashTransportMechanic::SendOff(const CashTransportationData& data) {
    auto worker = Game::Cards->GetCard<ISpecialWorkerCard>(data.agentInCharge);
    Ref<BaseAgentController> agent = worker ? AgentOf(*worker) : nullptr;
    InteractionFacilityBehaviour* facility = FacilityAt(data.facilityIndex);
    if (agent && agent->Brain() && facility) agent->Brain()->ReviewTask(Make<CashTransportationTask>(*facility));
}

void CashTransportMechanic::Await(CashTransportationData& data) {
    // Held weakly, so a waiting timer doesn't keep a removed record alive.
    auto arrive = [moving = Weak(&data)](ITimer&) {
        // Set before the message, so that a listener already finds the sum in `RewardIn` and can
        // claim it.
        moving->awaitingForClaim = true;
        Game::MessageBroker.Publish(CashTransportationCompletedMessage{Ref(moving.Get())});
    };
    BeginByNow(data.startTime, data.arriveTime);
    data.timer = Game::TimeSystem->AddTimer(data.startTime, data.arriveTime, arrive);
}

void CashTransportMechanic::RestartTransportation() {
    // Goes through a copy, since a claim made by a listener would erase from the list.
    for (const Ref<CashTransportationData>& data : std::vector(status->transportationDatas)) {
        if (data->targetCenter == Game::CurrentCenter->CenterType()) SendOff(*data);
        // Skips what has arrived or already has a timer, so a second call doesn't start a second
        // one. Transports to other centers are timed too, though their workers aren't sent.
        if (!data->awaitingForClaim && !data->timer) Await(*data);
    }
}

// ---- claiming

void CashTransportMechanic::ClaimAllTransportation() {
    int64_t sum = 0;
    // The copy lets the loop erase from the real list and keeps each record alive until `Tell` has
    // read it.
    for (const Ref<CashTransportationData>& data : std::vector(status->transportationDatas)) {
        if (!data->awaitingForClaim || data->targetCenter != Game::CurrentCenter->CenterType()) continue;
        // Removed before the money is added, so a claim set off by that change can't pay it twice.
        std::erase(status->transportationDatas, data);
        Game::MoneyController->AddMoney(float(data->cashAmount));
        sum += data->cashAmount;
        auto worker = Game::Cards->GetCard<ISpecialWorkerCard>(data->agentInCharge);
        if (Ref<BaseAgentController> agent = worker ? AgentOf(*worker) : nullptr)
            if (auto task = agent->Brain()->CurrentTask<CashTransportationTask>()) task->Cancel();
        Tell(*data, "finish");
    }
    // With nothing to claim, neither message goes out, and so no interstitial is triggered.
    if (sum == 0) return;
    Game::MessageBroker.Publish(CashTransportationClaimedMessage{ToInt(double(sum))});
    Game::MessageBroker.Publish(InterstitialTriggeredMessage{EInterstitialSource::CashTransportationClaimed});
}

int CashTransportMechanic::RewardIn(CenterType center) const {
    int64_t sum = 0;
    for (const Ref<CashTransportationData>& data : status->transportationDatas)
        if (data->awaitingForClaim && data->targetCenter == center) sum += data->cashAmount;
    return ToInt(double(sum));
}

// ---- who does what

Ref<CashTransportationData> CashTransportMechanic::TransportationOf(CardId worker) const {
    // The first match is enough: `Status` refuses a worker who has a transport to whichever
    // center, so he has one at a time.
    auto found = std::ranges::find(status->transportationDatas, worker, &CashTransportationData::agentInCharge);
    return found == status->transportationDatas.end() ? nullptr : *found;
}

// An index repeats from center to center, so both are compared. A transport that waits for its
// claim still occupies its facility.
Ref<CashTransportationData> CashTransportMechanic::TransportationAt(int facilityIndex) const {
    for (const Ref<CashTransportationData>& data : status->transportationDatas)
        if (data->facilityIndex == facilityIndex && data->targetCenter == Game::CurrentCenter->CenterType())
            return data;
    return nullptr;
}

// A worker without a transport counts as present in whichever center is asked about.
bool CashTransportMechanic::IsInCenter(CardId worker, CenterType center) const {
    Ref<CashTransportationData> data = TransportationOf(worker);
    return !data || data->targetCenter == center;
}

TransporterStatus CashTransportMechanic::Status(const ISpecialWorkerCard& worker) const {
    if (!worker.IsUnlocked()) return TransporterStatus::None;
    // Comes before the look at the agent: his own transport task has priority 1000 and would
    // otherwise be reported as a more important one.
    if (Ref<CashTransportationData> data = TransportationOf(worker.CardId()))
        return data->targetCenter == Game::CurrentCenter->CenterType() ? TransporterStatus::TransportingToThisCenter
                                                                       : TransporterStatus::TransportingToAnotherCenter;
    Ref<BaseAgentController> agent = AgentOf(worker);
    if (!agent || !agent->Brain()) return TransporterStatus::NotPresentInCenter;
    if (agent->Brain()->ForbidStartingTasks || agent->Brain()->CurrentTaskPriority() >= 1000)
        return TransporterStatus::HasMoreImportantTaskToDo;
    return TransporterStatus::Available;
}
