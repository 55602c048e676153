#pragma once
#include "agents/agent.h"
#include "agents/brain.h"
#include "core/core_test.h"
#include "engine/world/navigation.h"
#include "world/interaction.h"

// Somebody with one of the designers' bodies, awake and idle. Ends with his entity.
Ref<BaseAgentController> MakePerson(Dimension& dimension, vec3 at, const std::string& look);

// A floor of 60 by 60 units with people on it.
class PeopleTest : public CoreTest {
protected:
    PeopleTest();
    ~PeopleTest() override;
    BaseAgentController& Somebody(vec3 at = vec3(0));
    InteractionInfo& Spot(vec3 approach, std::optional<Pose> warp = {});
    SceneObject& Wall(vec3 at, vec3 size);
    static vec3 PlaceOf(const IAgent& agent) { return agent.Transform().World().position; }

private:
    std::vector<Ref<BaseAgentController>> people;
};

// Offers what a test tells it to.
class Offers : public Object, public ITaskSource {
public:
    explicit Offers(std::function<Ref<AgentTask>()> next = {}, int priority = -1)
        : next(std::move(next)), priority(priority) {}
    TaskInfo NextTaskInfo(IAgent&) override { return {priority}; }
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo&) override { return next ? next() : nullptr; }
    void OnAddedToAgent(IAgent&) override { added++; }
    std::function<Ref<AgentTask>()> next;
    int priority, added = 0;
};

// Runs the given steps; without any it lasts until it is ended.
class TestTask : public AgentTask {
public:
    explicit TestTask(int priority, SequenceSSM::States steps = {}) : priority(priority), steps(std::move(steps)) {}
    int Priority() const override { return priority; }
    std::function<Ref<AgentTask>()> followUp;

private:
    void OnStart() override {
        if (!steps.empty()) Run(steps, [this] { Finish(); });
    }
    Ref<AgentTask> FollowUp() override { return followUp ? followUp() : nullptr; }
    int priority;
    SequenceSSM::States steps;
};
