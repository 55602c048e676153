#pragma once
#include "agents/schedule.h"
#include "app/assets/world_object_source.h"
#include "modules/portions.h"

// The day of cooks and scientists: they make a portion for everybody, and then bring them to where patients get them.

class CraftPhaseCreator : public SchedulePhaseCreator {
public:
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* room, const SchedulePhaseInfo& info) const override;
};
class CraftFoodPhaseCreator : public CraftPhaseCreator {};
class CraftMedsPhaseCreator : public CraftPhaseCreator {};

// Fetches what a room still lacks and pushes it there.
class DeliveryTask : public StackTask, public IRemainedSource {
public:
    DeliveryTask(ProductionRoomController& from, ServingRoomController& to, Ref<WorldObjectSource> trolley)
        : from(from), to(to), trolley(std::move(trolley)) {}
    int Priority() const override { return 500; }
    const Reactive<int>& Remained() const override { return delivering; }  // on the trolley

protected:
    SequenceSSM::States States() override;

private:
    Ref<IStackState> Withdraw();
    void HandOver();
    void OnCancel() override;
    Weak<ProductionRoomController> from;
    Weak<ServingRoomController> to;
    Ref<WorldObjectSource> trolley;
    Reactive<int> delivering;
};

// Spreads the portions over all rooms that hand them out, and the staff as well: who comes goes where there are fewest
// for the patients.
class DeliveringPhase : public TaskSourceSchedulePhase {
public:
    DeliveringPhase(ProductionRoomController& from, ModuleType rooms, float firstShare, const SchedulePhaseInfo& info)
        : TaskSourceSchedulePhase(info), from(from), type(rooms), firstShare(firstShare) {}
    void StartPhase(const Agents& existing) override;
    void OperateNewAgent(IAgent& agent) override;
    void FinishPhase(const Agents& agents) override;

protected:
    virtual float StaffRatio(const ServingRoomController& room) const = 0;    // for each of its patients
    virtual void Assign(IAgent& agent, ServingRoomController* emptiest) = 0;  // null: there is no such room
    const Weak<ProductionRoomController> from;

private:
    void Open(const Ref<ModuleController>& room);
    const ModuleType type;
    const float firstShare;
    std::vector<Ref<ServingRoomController>> rooms;
    Subscription built;
};
