/*
 * In the serving phase cooks push trolleys to dining halls and serve there. The phase gives a cook
 * a hall and then offers him a delivery task, whose last steps put him behind the desk and let the
 * hall go on to its next patient. The hall a cook holds is the state they share: the phase reads
 * it to offer work, the task to find its way and its desk, and clearing it ends his part.
 */
#include "agents/cooks.h"

#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/entity_bindings.h"
#include "modules/dining_hall.h"
#include "world/center_controller.h"

float CookController::CookingTimeFactor() const {
    // The card is looked up for a special cook alone. A regular one gets 1, which leaves the time
    // unchanged.
    return IsSpecial() ? Game::Cards->GetCard<FastCookCard>(CardId())->CookingTimeFactor() : 1;
}

void CookController::AssignDiningHall(DiningHallController* hall) {
    // The old hall lets him go before the new one is asked, so two halls do not count him at once.
    // The new one may refuse, and then he has none. Whatever the outcome, he has yet to arrive.
    if (diningHall) diningHall->RemoveCook(*this);
    diningHall = hall && hall->AssignCook(*this) ? hall : nullptr;
    arrived = false;
}

void CookController::OnArrivedAtDiningHall() {
    arrived = true;
    if (diningHall) diningHall->TryHandleNextPatient();
}

void KitchenController::PrimeInitialization() { guild = GetOrCreateController<CooksGuild>(Entity()); }

// ---- serving

namespace {

class DeliverTheFoodsTask : public DeliveryTask {
public:
    using DeliveryTask::DeliveryTask;

private:
    static Ref<IStackState> StandAtDesk(CookController& cook) {
        // The hall is looked up when this step is reached, not when the task is made, because it
        // may be cleared while he is still pushing the trolley.
        if (!cook.DiningHall()) return Make<EmptyState>();  // he came too late
        return cook.DiningHall()->StandAtDesk(cook);
    }
    SequenceSSM::States States() override {
        auto& cook = dynamic_cast<CookController&>(Agent());
        SequenceSSM::States states = DeliveryTask::States();
        states.push_back(Make<FuncState>([&cook] { return StandAtDesk(cook); }));
        states.push_back(Make<ActionState>([&cook] { cook.OnArrivedAtDiningHall(); }));
        states.push_back(Make<WaitForCompletionState>(*this, 5));
        return states;
    }
};

class DeliveringTheFoodsPhase : public DeliveringPhase {
public:
    DeliveringTheFoodsPhase(ProductionRoomController& kitchen, Ref<WorldObjectSource> trolley,
                            const SchedulePhaseInfo& info)
        : DeliveringPhase(kitchen, ModuleType::DiningHall, 0.5f, info), trolley(std::move(trolley)) {}

    // 500 with a hall, -1 without one. GetNextTask makes a task for a positive priority alone, so
    // it has a hall to dereference.
    TaskInfo NextTaskInfo(IAgent& agent) override { return {Cook(agent).DiningHall() ? 500 : -1}; }
    Ref<AgentTask> GetNextTask(IAgent& agent, const TaskInfo& info) override {
        return info.priority > 0 ? Make<DeliverTheFoodsTask>(*from, *Cook(agent).DiningHall(), trolley) : nullptr;
    }
    void OnAddedToAgent(IAgent& agent) override { agent.Brain()->ReviewTaskSource(*this); }
    void OnRemovedFromAgent(IAgent& agent) override {
        if (auto task = agent.Brain()->CurrentTask<DeliverTheFoodsTask>()) task->MarkForCompletion();
    }
    void OnAgentRemoved(IAgent& agent) override { Cook(agent).ClearDiningHall(); }
    void FinishPhase(const Agents& agents) override {
        // The cooks leave their halls before the delivery itself is finished, and the halls throw
        // away what is left after both.
        for (const Weak<IAgent>& agent : agents) Cook(*agent).ClearDiningHall();
        DeliveringPhase::FinishPhase(agents);
        for (const Ref<ModuleController>& hall : Game::CurrentCenter->GetBuiltModules(ModuleType::DiningHall))
            As<DiningHallController>(hall)->ThrowAway();
    }

private:
    static CookController& Cook(IAgent& agent) { return dynamic_cast<CookController&>(agent); }
    float StaffRatio(const ServingRoomController& hall) const override {
        return dynamic_cast<const DiningHallController&>(hall).CooksRatio();
    }
    void Assign(IAgent& agent, ServingRoomController* hall) override {
        // A hall with a ratio of 99 or more counts as no hall: at 0.5 he is assigned, at 99 he
        // gets null and so no delivery task.
        constexpr float nobodyNeeded = 99;
        Cook(agent).AssignDiningHall(
            hall && StaffRatio(*hall) < nobodyNeeded ? &dynamic_cast<DiningHallController&>(*hall) : nullptr);
    }
    Ref<WorldObjectSource> trolley;
};

}  // namespace

Ref<SchedulePhase> DeliveringTheFoodsPhaseCreator::CreateSchedulePhase(ModuleController* kitchen,
                                                                       const SchedulePhaseInfo& info) const {
    return Make<DeliveringTheFoodsPhase>(dynamic_cast<KitchenController&>(*kitchen), trolley, info);
}
