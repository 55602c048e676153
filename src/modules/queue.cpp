/*
 * Keeps agents standing in a line and closes the gaps when somebody leaves. The order of the list
 * is the order of the places, with the head at index 0. The list and its AgentInQueue states refer
 * to each other weakly, and leaving can begin on either side: the room dequeues a state and then
 * calls ExitQueue on it, or the state takes itself out when it is interrupted, cancelled or
 * destroyed.
 */
#include "modules/queue.h"

#include "agents/agent.h"
#include "engine/flow/loop.h"
#include "world/animation_commands.h"
#include "world/movement.h"

namespace {
constexpr float stepFade = 0.2f;
}

// ---- the line

vec3 QueueController::GetPosition(int index) const {
    // With 8 places, index 10 becomes 7, so latecomers share the last place. Explicit positions
    // take precedence over the computed ones and set the limit themselves.
    index = std::clamp(index, 0, (queuePositions.empty() ? maxQueueLength : int(queuePositions.size())) - 1);
    if (!queuePositions.empty()) return queuePositions[index]->World().position;
    return firstPosition->World().position + offset * float(index);
}

Ref<IStackState> QueueController::EnqueueAgent(IAgent& agent) {
    auto waiting = Make<AgentInQueue>(agent, *this);
    agentsInQueue.push_back(waiting);
    // He is already in the list, so Length() - 1 is his own index. He doesn't walk yet: the point
    // is only kept until his state begins.
    waiting->MoveToPositionInQueue(GetPosition(Length() - 1));
    length = Length();
    return waiting;
}

Ref<AgentInQueue> QueueController::DequeueAgent() {
    std::vector<Ref<AgentInQueue>> first = DequeueAgents(1);
    return first.empty() ? nullptr : first.front();
}

std::vector<Ref<AgentInQueue>> QueueController::DequeueAgents(int count) {
    count = std::clamp(count, 0, Length());
    std::vector<Ref<AgentInQueue>> first;
    for (int i = 0; i < count; i++) first.emplace_back(agentsInQueue[i].Get());
    agentsInQueue.erase(agentsInQueue.begin(), agentsInQueue.begin() + count);
    if (count) MoveUp();
    return first;
}

void QueueController::Leave(const AgentInQueue& agent) {
    // Somebody who was dequeued before is no longer found, so his ExitQueue doesn't move the line
    // a second time. Empty references count as well, since a state that is being destroyed may
    // already read as empty.
    if (std::erase_if(agentsInQueue, [&](const auto& one) { return !one || one.Get() == &agent; })) MoveUp();
}

// In the next frame: when dinner is over, the whole line leaves one by one, and nobody is to walk for each of them.
void QueueController::MoveUp() {
    // While a move is pending, further calls only update the length. The places are worked out
    // when the callback runs, so one pass covers everybody who left until then.
    if (movingUp.Over())
        movingUp = AfterFrames(1, [this] {
            for (int i = 0; i < Length(); i++)
                if (agentsInQueue[i]) agentsInQueue[i]->MoveToPositionInQueue(GetPosition(i));
        });
    length = Length();
}

NavigationDestinations QueueController::Destination() const {
    if (queuePositions.empty()) {
        NavigationDestination line{firstPosition};
        for (int i = 0; i < maxQueueLength; i++) line.points.push_back(GetPosition(i));
        return {line};
    }
    NavigationDestinations all;
    for (const Weak<SceneObject>& place : queuePositions) all.push_back(NavigationExtensions::PointDestination(*place));
    return all;
}

// ---- somebody in it

AgentInQueue::~AgentInQueue() {
    if (!Loop::Ended()) Leave();  // nobody moves up any more
}

void AgentInQueue::Leave() {
    isActive = false;
    // The queue is cleared before the call, so leaving twice, as from ExitQueue and later from the
    // destructor, does nothing the second time.
    if (Weak<QueueController> left = std::exchange(queue, nullptr)) left->Leave(*this);
}

void AgentInQueue::PerformState() {
    if (next) return stateMachine->ReplaceState(next);
    isActive = true;
    Walk();
}

void AgentInQueue::Walk() {
    agent->MovementBehaviour().MoveTo(
        {.target = target, .speed = agent->WalkSpeed(), .animation = AnimHashes::Walk, .fadeTime = stepFade},
        [](bool) {});
}

void AgentInQueue::MoveToPositionInQueue(vec3 point) {
    // Whoever keeps his place isn't sent walking again: when the third leaves, the first two stay
    // as they are.
    if (glm::distance(point, target) < 1e-5f) return;
    target = point;
    if (isActive && agent) Walk();
}

void AgentInQueue::ExitQueue(Ref<IStackState> to) {
    next = std::move(to);
    // Not waiting yet: PerformState will find next and go straight on to it. He stays in the list
    // until Leave is called, unless he was dequeued.
    if (!isActive) return;
    agent->MovementBehaviour().InterruptMovement();
    Leave();
    stateMachine->ReplaceState(next);
}

void AgentInQueue::InterruptAndComplete() {
    agent->MovementBehaviour().InterruptMovement();
    Leave();
    Complete();
}

void AgentInQueue::Cancel() {
    // Cancelling can come before he began to wait, when there is no walk of this state to
    // interrupt.
    if (isActive) agent->MovementBehaviour().InterruptMovement();
    Leave();
    Fail();
}
