/*
 * Gathers the patrol grounds of a center and turns a weighted draw among them into a walk and a
 * rest. Activate fills the list from what already stands, and its subscription adds to it until
 * Deactivate. PatrolDecisionState asks for a new draw whenever it continues, so a patrol keeps no
 * route that could go stale.
 */
#include "agents/patrol.h"

#include <algorithm>

#include "agents/rect_areas.h"
#include "app/game.h"
#include "app/time/time_scale.h"
#include "core/state_machines/waiting_states.h"
#include "core/util/collections.h"
#include "modules/module_controller.h"
#include "world/center_controller.h"
#include "world/movement.h"

PointInfo PatrolBehaviour::SamplePoint() const {
    if (!rectAreas) return RandomElement(patrolInfos);
    // The areas may yield no point on the mesh; the owner's own position then stands in.
    return rectAreas->RandomPointOnMesh().value_or(PointInfo{Owner().World().position, true});
}

float PatrolBehaviour::WaitTime() const { return Chance().Float(minWaitTime, maxWaitTime); }

NavigationDestinations PatrolBehaviour::Destination() const {
    if (rectAreas) return {rectAreas->Destinations()};
    return DestinationsOf(patrolInfos);
}

// ---- the grounds of a center

void PatrolMechanic::Activate() {
    patrols.clear();
    AddModule(Owner());
    for (const Ref<ModuleController>& room : Game::CurrentCenter->InnerModules())
        if (room->IsBuilt() && room->ModuleType() != ModuleType::Cell) AddModule(*room->WorldObject());
    untilDeactivated = Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe(
        [this](const ModuleBuiltMessage& message) { AddModule(*message.module->WorldObject()); });
}

void PatrolMechanic::Deactivate() {
    untilDeactivated.End();
    patrols.clear();
}

void PatrolMechanic::AddModule(SceneObject& room) {
    Weak<PatrolBehaviour> ground = room.Get<PatrolBehaviour>();
    // A room without a ground adds nothing. A ground entered twice would be drawn twice as often
    // as its weight says.
    if (ground && std::ranges::find(patrols, ground) == patrols.end()) patrols.push_back(ground);
}

std::vector<PointInfo> PatrolMechanic::SamplePoints() const {
    std::vector<PointInfo> points;
    for (const Weak<PatrolBehaviour>& ground : patrols) points.push_back(ground->SamplePoint());
    return points;
}

SequenceSSM::States PatrolMechanic::PatrolStates(IAgent& agent) const {
    Weak<PatrolBehaviour> ground = RandomElementByWeight(patrols, [](const auto& one) { return one->weight; });
    // With no ground to draw, the agent still gets something to do: a wait before the next
    // decision. A draw of 6 at a time scale of 2 waits for 3.
    if (!ground) return {Make<WaitState>(Chance().Float(3, 10) / TimeScale::Scale)};
    return {Make<MoveState>(agent, ground->SamplePoint().position),
            Make<WaitState>(ground->WaitTime() / TimeScale::Scale)};
}

// ---- those who walk there

namespace {

class PatrolDecisionState : public CheckCompletionState {
    using CheckCompletionState::CheckCompletionState;
    void Continue(SequenceSSM& machine) override {
        machine.PushStates(Game::CurrentCenter->WorldObject()->Get<PatrolMechanic>()->PatrolStates(Agent()));
    }
};

}  // namespace

SequenceSSM::States PatrolTask::States() { return {Make<PatrolDecisionState>(*this)}; }
