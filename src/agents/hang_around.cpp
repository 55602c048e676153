/*
 * Keeps an idle agent busy in a room. A HangAroundTask holds one HangAroundDecision, which asks
 * the behaviour for the next activity and pushes it as a state, until the cycles are used up, the
 * place is gone or the task is marked for completion. The behaviour looks for decor first, then
 * equipment, then a spot to stand. HangAroundTaskSource offers these tasks, and a schedule phase
 * can create it with its own cycles and priority.
 */
#include "agents/hang_around.h"

#include "agents/agent.h"
#include "agents/brain.h"
#include "agents/rect_areas.h"
#include "app/time/time_scale.h"
#include "core/state_machines/waiting_states.h"
#include "core/util/collections.h"
#include "engine/flow/task.h"
#include "modules/decor_facility.h"
#include "modules/facility_behaviour.h"
#include "modules/module_controller.h"
#include "world/movement.h"

void HangAroundBehaviour::Prepare() {
    for (const Weak<DecorFacilityBehavior>& decor : decorFacilities) decor->Prepare().Forget();
}

// Standing about is left for when no decor and no workplace is free. The piece he used last is
// ruled out, so a room with a single one does not give him that twice running.
Ref<IStackState> HangAroundBehaviour::FindSomethingToDo(IAgent& agent) {
    auto isFree = [last = agent.lastInteraction](const Weak<DecorFacilityBehavior>& decor) {
        return decor != last && decor->IsInteractionAvailable();
    };
    if (Weak<DecorFacilityBehavior> decor = RandomElement(decorFacilities, isFree)) return decor->Interact(agent);
    if (Ref<IStackState> found = LookAfterEquipment(agent)) return found;
    return Make<CompositeState>(SequenceSSM::States{Make<MoveState>(agent, NothingToDoPoint()),
                                                    Make<WaitState>(nothingToDoTime / TimeScale::Scale)});
}

namespace {

// Ends when the time is up, or within about half a second of somebody taking the place. The
// visitor does not occupy it himself, so an occupied place means that somebody else has come.
class WaitWhileUnused : public InterruptibleState {
public:
    WaitWhileUnused(Weak<InteractionInfo> place, float time) : place(std::move(place)), time(time) {}

private:
    void PerformState() override {
        constexpr float toNotice = 0.5f;
        work += After(time, [this] { Complete(); });
        work += Every(toNotice, [this] {
            if (!place || place->IsOccupied()) Complete();
        });
    }
    Weak<InteractionInfo> place;
    float time;
};

}  // namespace

Ref<IStackState> HangAroundBehaviour::LookAfterEquipment(IAgent& agent) {
    auto isFree = [&, body = &agent.MovementBehaviour()](const Weak<InteractionInfo>& place) {
        constexpr float here = 1;
        vec3 at = place->WarpPoint().position;
        // A place within 1 unit of him is passed over, so that he has some way to go. His body
        // must fit both at the place and where he approaches it.
        return !place->IsOccupied() && place->Owner().Above<FacilityBehaviour>()->IsBuilt() &&
               glm::distance(agent.Transform().World().position, at) > here && body->IsFree(at) &&
               body->IsFree(place->ApproachPoint());
    };
    Weak<InteractionInfo> place = RandomElement(workplaces, isFree);
    if (!place) return nullptr;
    // With the default nothingToDoTime of 5 he stays for 5 to 15 seconds, divided by the time
    // scale.
    return Make<CompositeState>(
        SequenceSSM::States{InteractionBuilder(*place).MoveAndWarpOnly().NoOccupation().Build(agent),
                            Make<WaitWhileUnused>(place, Chance().Float(1, 3) * nothingToDoTime / TimeScale::Scale)});
}

vec3 HangAroundBehaviour::NothingToDoPoint() const {
    // The areas may yield no point; then the fixed object serves, or else the owner's own
    // position, as if there were no areas.
    if (rectAreas)
        if (std::optional<PointInfo> point = rectAreas->RandomPointOnMesh()) return point->position;
    return (nothingToDoAtAllPoint ? *nothingToDoAtAllPoint : Owner()).World().position;
}

NavigationDestinations HangAroundBehaviour::Destination() const {
    NavigationDestinations all;
    for (const Weak<InteractionInfo>& place : workplaces)
        all.push_back(NavigationExtensions::PointDestination(place->Owner()));
    if (rectAreas) all.push_back(rectAreas->Destinations());
    else
        all.push_back(NavigationExtensions::PointDestination(nothingToDoAtAllPoint ? *nothingToDoAtAllPoint : Owner()));
    return all;
}

namespace {

class HangAroundDecision : public CheckCompletionState {
public:
    HangAroundDecision(AgentTask& task, Weak<HangAroundBehaviour> place, int maxCycles)
        : CheckCompletionState(task), place(std::move(place)), maxCycles(maxCycles) {}

private:
    // The count starts at -1, so the check before the first activity makes it 0. With maxCycles 2,
    // the checks at 0 and 1 go on and the one at 2 ends the task.
    bool AdditionalCompletionConditions() override { return !place || (++cyclesPassed >= maxCycles && maxCycles > 0); }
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
    // The room's world object must have a HangAroundBehaviour.
    return Make<HangAroundTaskSource>(*module->WorldObject()->Get<HangAroundBehaviour>(), maxCycles, priority, info);
}
