#pragma once
#include "agents/agent.h"
#include "core/ecs/entity_controller.h"
#include "core/state_machines/states.h"
#include "engine/flow/observable.h"
#include "world/navigation_check.h"

class AgentInQueue;

// The line before a room whose places are all taken. The room decides who may come in:
//
//   if (no bed is free) return queue->EnqueueAgent(patient);          the step in which he waits
//   void OnBedFree(Bed& bed) {
//       if (Ref<AgentInQueue> next = queue->DequeueAgent()) next->ExitQueue(bed.PatientOccupyState(next->Agent()));
//   }
//
// Whoever stops waiting, for whatever reason, has left the line, and the others move up.
class QueueController : public EntityBehaviour, public INavigationSource {
public:
    TYPE_ALIAS(QueueController);
    std::vector<Weak<SceneObject>> queuePositions;  // the head's first; or, without them,
    Weak<SceneObject> firstPosition;                // the head's,
    vec3 offset{0, 0, 2};                           // and from each to the next
    int maxQueueLength = 8;                         // full; who comes all the same stands on the last place
    FIELDS(queuePositions, firstPosition, offset, maxQueueLength);

    int Length() const { return int(agentsInQueue.size()); }
    const Reactive<int>& LengthReactive() const { return length; }
    bool HasSpaceForAgent() const { return Length() < maxQueueLength; }
    vec3 GetPosition(int index) const;

    Ref<IStackState> EnqueueAgent(IAgent& agent);
    Ref<AgentInQueue> DequeueAgent();                         // none when nobody waits
    std::vector<Ref<AgentInQueue>> DequeueAgents(int count);  // as many as there are

    std::string NavigationName() const override { return Owner().Name(); }
    NavigationDestinations Destination() const override;

private:
    friend class AgentInQueue;
    void Leave(const AgentInQueue& agent);
    void MoveUp();
    std::vector<Weak<AgentInQueue>> agentsInQueue;  // their tasks own them
    Reactive<int> length;
    Subscription movingUp;
};

// Somebody waits in the line, until he is let in or his task ends.
class AgentInQueue : public InterruptibleState {
public:
    AgentInQueue(IAgent& agent, QueueController& queue) : agent(agent), queue(queue) {}
    ~AgentInQueue() override;
    IAgent& Agent() const { return *agent; }
    void ExitQueue(Ref<IStackState> next);  // in place of waiting
    void MoveToPositionInQueue(vec3 point);

private:
    void PerformState() override;
    void InterruptAndComplete() override;
    void Cancel() override;
    void Leave();
    void Walk();

    Weak<IAgent> agent;
    Weak<QueueController> queue;  // none once he has left it
    vec3 target{0};
    Ref<IStackState> next;  // let in before he began to wait
    bool isActive = false;
};
