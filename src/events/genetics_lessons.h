#pragma once
#include "engine/flow/task.h"
#include "events/genetics_patients.h"
#include "progression/scenario.h"

// The welcome of Dark Mesa shows sample, dose and cure once, with people that it puts in their places. Its steps give
// orders and go on; whoever looks sees them carried out.

// Somebody stands where a lesson wants him, until it is over or has something for him to do.
class WarpAnwWaitTask : public StackTask {
public:
    WarpAnwWaitTask(const Pose& pose, int priority) : pose(pose), priority(priority) {}
    int Priority() const override { return priority; }

private:
    SequenceSSM::States States() override;
    Pose pose;
    int priority;
};

// Two patients and three bioengineers for the steps below. Fails where there are too few.
class PrepareEvent2Welcome : public InterruptibleState {
public:
    FIELDS();

private:
    void PerformState() override { Await(Prepare()); }
    void InterruptAndComplete() override { Fail(); }
    Task<> Prepare();
};

// A step at one of a room's places, for so many seconds. Fails when those whom it needs are gone.
class GeneticsStep : public InstantState {
public:
    int facilityIndex = 0;
    float interactionTime = 4;
    FIELDS(facilityIndex, interactionTime);

protected:
    BasePatientGeneticsTask::Wishes Wishes(const GeneticsRoomController& room, IAgent& bioengineer) const {
        return {room.Beds().at(facilityIndex), bioengineer, interactionTime};
    }
};
class BiomaterialsGatheringStep : public GeneticsStep {
public:
    void Enter(SequenceSSM& machine) override;
};
class GeneticsCraftStep : public GeneticsStep {
public:
    void Enter(SequenceSSM& machine) override;
};
class InjectionStep : public GeneticsStep {
public:
    void Enter(SequenceSSM& machine) override;
};

// Whoever still stands there goes back to his day.
class CompleteGeneticsScriptStep : public InstantState {
public:
    FIELDS();
    void Enter(SequenceSSM& machine) override;
};

// As soon as there is a shuttle stop. It leaves it on the lesson's entity.
class ShuttleStopBuiltTrigger : public ScenarioTrigger {
public:
    FIELDS();
    void Enable(Entity& activator) override;

private:
    void Triggered(Entity& activator, const ModuleController& stop);
};
