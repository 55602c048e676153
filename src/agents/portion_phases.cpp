/*
 * Runs the two halves of a portion's way: crafting it in one room and carrying it to the rooms
 * that serve it. CraftPhase offers tasks until its room has enough. DeliveringPhase then shares
 * the stock out as a cap for each serving room, and DeliveryTask fetches what is left to that cap.
 * The amount on the trolley links the steps of a delivery: it is set on withdrawal, cleared on
 * handover and given back on cancellation.
 */
#include "agents/portion_phases.h"

#include <algorithm>
#include <numeric>
#include <ranges>

#include "agents/brain.h"
#include "agents/hang_around.h"
#include "app/game.h"
#include "world/center_controller.h"
#include "world/equipment.h"
#include "world/movement.h"

namespace {

// ---- making them

class CraftDecision : public CheckCompletionState {
public:
    CraftDecision(AgentTask& task, Weak<ICraftRoom> room, Weak<HangAroundBehaviour> pastime)
        : CheckCompletionState(task), room(std::move(room)), pastime(std::move(pastime)) {}

private:
    // A room that is gone ends the task too; it is tested first because the second half needs the
    // room.
    bool AdditionalCompletionConditions() override { return !room || room->EnoughCrafted(); }
    void Continue(SequenceSSM& machine) override {
        Ref<IStackState> piece = room->CraftOne(Agent());
        // CraftOne may have no piece to give. The pastime fills that gap, so the room's object
        // needs a HangAroundBehaviour.
        machine.PushState(piece ? piece : pastime->FindSomethingToDo(Agent()));
    }
    Weak<ICraftRoom> room;
    Weak<HangAroundBehaviour> pastime;
};

class CraftTask : public StackTask {
public:
    CraftTask(Weak<ICraftRoom> room, Weak<HangAroundBehaviour> pastime)
        : room(std::move(room)), pastime(std::move(pastime)) {}
    int Priority() const override { return 500; }

private:
    SequenceSSM::States States() override { return {Make<CraftDecision>(*this, room, pastime)}; }
    Weak<ICraftRoom> room;
    Weak<HangAroundBehaviour> pastime;
};

class CraftPhase : public TaskSourceSchedulePhase {
public:
    // The cast to a reference throws if the module is no ICraftRoom, so such a phase is never
    // created.
    CraftPhase(ModuleController& module, const SchedulePhaseInfo& info)
        : TaskSourceSchedulePhase(info),
          room(dynamic_cast<ICraftRoom&>(module)),
          pastime(module.WorldObject()->Get<HangAroundBehaviour>()) {}
    void StartPhase(const Agents& existing) override {
        room->OnCraftPhaseStarted();
        TaskSourceSchedulePhase::StartPhase(existing);
    }
    void FinishPhase(const Agents& agents) override {
        room->OnCraftPhaseFinished();
        TaskSourceSchedulePhase::FinishPhase(agents);
    }
    // The -1 is what GetNextTask turns into no task at all.
    TaskInfo NextTaskInfo(IAgent&) override { return {room->EnoughCrafted() ? -1 : 500}; }
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo& info) override {
        return info.priority > 0 ? Make<CraftTask>(room, pastime) : nullptr;
    }
    void OnAddedToAgent(IAgent& agent) override { agent.Brain()->ReviewTaskSource(*this); }
    void OnRemovedFromAgent(IAgent& agent) override {  // he finishes what is on the stove
        if (auto task = agent.Brain()->CurrentTask<CraftTask>()) task->MarkForCompletion();
    }

private:
    Weak<ICraftRoom> room;
    Weak<HangAroundBehaviour> pastime;
};

}  // namespace

Ref<SchedulePhase> CraftPhaseCreator::CreateSchedulePhase(ModuleController* room, const SchedulePhaseInfo& info) const {
    return Make<CraftPhase>(*room, info);
}

// ---- bringing them there

SequenceSSM::States DeliveryTask::States() {
    // FuncState puts off the withdrawal until the agent has arrived, so the amount follows the
    // stock and the cap of that moment.
    return {Make<MoveState>(Agent(), from->Storage().Point()), Make<FuncState>([this] { return Withdraw(); })};
}

Ref<IStackState> DeliveryTask::Withdraw() {
    delivering = from->Withdraw(to->LeftToCap());
    // The serving room learns at once what is on its way; OnCancel reverses this with the negative
    // amount. If nothing could be withdrawn, no trolley is fetched.
    to->OnWithdrawn(delivering.Value());
    if (delivering.Value() == 0) return Make<EmptyState>();
    Agent().EquipmentController()->PutToolsAside();
    MoveState::Options pushing{.animation = NameHash("walk_with_something")};
    return Make<CompositeState>(SequenceSSM::States{
        Make<EquipState>(Agent(), ItemSources{trolley}), Make<MoveState>(Agent(), to->Storage().Point(), pushing),
        Make<ActionState>([this] { HandOver(); }), Make<DisarmAllState>(Agent())});
}

void DeliveryTask::HandOver() {
    to->Receive(delivering.Value());
    // Once this is zero, a later OnCancel leaves the stock alone. Otherwise portions already
    // received would be put back as well.
    delivering = 0;
}

// Whatever is still on the trolley is there for somebody else.
void DeliveryTask::OnCancel() {
    // The hands are freed before the checks below, so this happens even when the trolley is empty
    // or a room is gone.
    if (auto hands = Agent().EquipmentController()) hands->DisarmAndReleaseAll();
    if (!from || !to || !delivering.Value()) return;
    from->PutBack(delivering.Value());
    to->OnWithdrawn(-delivering.Value());
}

void DeliveringPhase::Open(const Ref<ModuleController>& room) {
    rooms.push_back(As<ServingRoomController>(room));
    rooms.back()->OnDeliveringPhaseStarted();
}

void DeliveringPhase::StartPhase(const Agents& existing) {
    for (const Ref<ModuleController>& room : Game::CurrentCenter->GetBuiltModules(type)) Open(room);
    built = Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe([this](const ModuleBuiltMessage& message) {
        if (message.module->ModuleType() == type) Open(message.module);
    });

    std::vector<int> required;
    // One entry for each room, in the order of rooms: the caps are matched to them by index below.
    for (const Ref<ServingRoomController>& room : rooms) required.push_back(room->Required());
    std::vector<int> caps = ShareOut(from->Remained().Value() + int(existing.size()), required, firstShare);
    // What nobody needs yet goes along: others come before it is handed out.
    int spare = from->Remained().Value() - std::accumulate(caps.begin(), caps.end(), 0);
    // The spare goes round one by one: a stock of 10 with caps of 4 and 3 leaves 3, which makes
    // them 6 and 4. A negative spare changes nothing, and without rooms the check on caps prevents
    // a division by zero.
    for (int i = 0; i < spare && !caps.empty(); i++) caps[i % caps.size()]++;
    for (size_t i = 0; i < rooms.size(); i++) rooms[i]->SetCap(caps[i]);
    // The base class gets the staff only now, when the caps that deliveries are measured by are
    // set.
    TaskSourceSchedulePhase::StartPhase(existing);
}

void DeliveringPhase::OperateNewAgent(IAgent& agent) {
    auto ratio = [this](const Ref<ServingRoomController>& room) { return StaffRatio(*room); };
    // min_element returns the first of equals, so going backwards lets the room opened last win a
    // tie. With ratios of 0.5, 0.25 and 0.25 the third is chosen.
    auto fromLast = rooms | std::views::reverse;
    auto emptiest = std::ranges::min_element(fromLast, {}, ratio);
    Assign(agent, emptiest == fromLast.end() ? nullptr : emptiest->Get());
    TaskSourceSchedulePhase::OperateNewAgent(agent);
}

void DeliveringPhase::FinishPhase(const Agents& agents) {
    // Ended first, so that a module built from here on is no longer opened for a phase that is
    // closing.
    built.End();
    TaskSourceSchedulePhase::FinishPhase(agents);
    from->OnDeliveringPhaseFinished();
}
