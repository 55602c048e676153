#pragma once
#include "agents/job_dispatcher.h"
#include "core/state_machines/states.h"
#include "patients/patient.h"
#include "ui/visual_effect.h"

class WorldSpaceEffect;

ENUM(EscortState, None, MovingToWaitingPoint, WaitingForEscort, BeingEscorted, ArrivedToDestination);

// A patient goes somewhere with an orderly: he waits for one and walks ahead, while the orderly follows him. Each kind
// of way fills the fields in its constructor.
class RequesterEscortTask : public AgentTask, public IJob {
public:
    EscortState State() const { return state; }
    PatientController& Patient() const { return *patient; }
    virtual float EscortDistance() const { return 5; }  // by which he is ahead
    virtual void OnOverseerArrived();                   // a late orderly does no harm

    vec3 OverseerFrom{0};          // where the orderly meets him,
    std::vector<vec3> OverseerTo;  // and his way from there
    Weak<IAgent> SpecialEscorter;  // asked before the others

    bool IsOpen() const override { return !IsOver() && state <= EscortState::WaitingForEscort; }
    vec3 Place() const override { return Patient().Transform().World().position; }
    int Rank() const override;
    Weak<IAgent> PreferredWorker() const override { return SpecialEscorter; }
    Ref<JobTask> CreateTask() override;

protected:
    explicit RequesterEscortTask(PatientController& patient) : patient(patient) {}
    virtual bool ShowWaitingEffect() const { return true; }
    virtual void OnEscortingStarted() {}
    virtual void OnArrivedToDestination();
    void OnStart() override;
    void OnCancel() override;
    bool IsWaiting() const { return !IsOver() && state == EscortState::WaitingForEscort; }
    void MoveToDestination();
    void StopWaitingEffect();

    std::vector<vec3> waypoints;         // the patient's way
    Ref<IStackState> waitingPointState;  // how he gets to where he waits, or none

private:
    void OnArrivedToWaitingPoint();
    Weak<PatientController> patient;
    EscortState state{};
    Ref<Booking> escorted;
    Shown<WorldSpaceEffect> waitEffect;
};

// Out of his cell, to where he is helped.
class PatientEscortFromCellTask : public RequesterEscortTask {
public:
    explicit PatientEscortFromCellTask(PatientController& patient);
    int Priority() const override { return 500; }
};

// Home from wherever he was treated. What he held there is free as soon as they set off.
class PatientEscortHomeTask : public RequesterEscortTask {
public:
    PatientEscortHomeTask(PatientController& patient, vec3 from);
    int Priority() const override { return 500; }

private:
    void OnEscortingStarted() override { GiveAllBack(); }
    void OnArrivedToDestination() override;
};

// The orderly's half.
class OverseerEscortTask : public JobTask {
public:
    explicit OverseerEscortTask(RequesterEscortTask& requester) : JobTask(requester), requester(&requester) {}
    const Ref<RequesterEscortTask> requester;

private:
    SequenceSSM::States States() override;
    Ref<IStackState> Follow();
};

// An orderly lets his patient go ahead: he sets off once the other is some way off and walking away, or needs him no
// more.
class WaitForAppropriateDistance : public InterruptibleState {
public:
    WaitForAppropriateDistance(IAgent& requester, IAgent& overseer, float distance, std::function<bool()> isAlone)
        : requester(requester), overseer(overseer), distance(distance), isAlone(std::move(isAlone)) {}

private:
    void PerformState() override;
    void Look();
    Weak<IAgent> requester, overseer;
    float distance, previous = 0;
    std::function<bool()> isAlone;
    int frames = 0;
};
