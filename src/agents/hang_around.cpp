#include "agents/hang_around.h"

#include "agents/agent.h"
#include "agents/brain.h"
#include "agents/rect_areas.h"
#include "app/time/waiting_states.h"
#include "core/util/collections.h"
#include "engine/flow/task.h"
#include "modules/decor_facility.h"
#include "modules/module_controller.h"
#include "progression/time_scale.h"
#include "world/movement.h"

void HangAroundBehaviour::Prepare() {
    for (const Weak<DecorFacilityBehavior>& decor : decorFacilities) decor->Prepare().Forget();
}

Ref<IStackState> HangAroundBehaviour::FindSomethingToDo(IAgent& agent) {
    auto isFree = [last = agent.lastInteraction](const Weak<DecorFacilityBehavior>& decor) {
        return decor != last && decor->IsInteractionAvailable();
    };
    if (Weak<DecorFacilityBehavior> decor = RandomElement(decorFacilities, isFree)) return decor->Interact(agent);
    return Make<CompositeState>(SequenceSSM::States{Make<MoveState>(agent, NothingToDoPoint()),
                                                    Make<WaitState>(nothingToDoTime / TimeScale::Scale)});
}

vec3 HangAroundBehaviour::NothingToDoPoint() const {
    if (rectAreas)
        if (std::optional<PointInfo> point = rectAreas->RandomPointOnMesh()) return point->position;
    return (nothingToDoAtAllPoint ? *nothingToDoAtAllPoint : Owner()).World().position;
}

NavigationDestinations HangAroundBehaviour::Destination() const {
    if (rectAreas) return {rectAreas->Destinations()};
    return {NavigationExtensions::PointDestination(nothingToDoAtAllPoint ? *nothingToDoAtAllPoint : Owner())};
}

namespace {

class HangAroundDecision : public CheckCompletionState {
public:
    HangAroundDecision(AgentTask& task, Weak<HangAroundBehaviour> place, int maxCycles)
        : CheckCompletionState(task), place(std::move(place)), maxCycles(maxCycles) {}

private:
    bool AdditionalCompletionConditions() override {
        return !place || (++cyclesPassed >= maxCycles && maxCycles > 0);
    }
    void Continue(SequenceSSM& machine) override { machine.PushState(place->FindSomethingToDo(Agent())); }

    Weak<HangAroundBehaviour> place;
    int maxCycles, cyclesPassed = -1;
};

}  // namespace

SequenceSSM::States HangAroundTask::States() { return {Make<HangAroundDecision>(*this, place, maxCycles)}; }

void HangAroundTaskSource::OnRemovedFromAgent(IAgent& agent) {
    if (auto task = agent.Brain()->CurrentTask<HangAroundTask>()) task->MarkForCompletion();
}

Ref<SchedulePhase> HangAroundPhaseCreator::CreateSchedulePhase(ModuleController* module,
                                                               const SchedulePhaseInfo& info) const {
    return Make<HangAroundTaskSource>(*module->WorldObject()->Get<HangAroundBehaviour>(), maxCycles, priority, info);
}
