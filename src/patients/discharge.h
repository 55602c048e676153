#pragma once
#include "agents/escort.h"
#include "world/movement.h"

// Somebody is well and waits to hear it: from the player, who taps the banner, or a little later without him. He is
// counted and free then, and cheers. A step of whatever task has made him well.
class CureCeremony : public InterruptibleState {
public:
    explicit CureCeremony(PatientController& patient, std::function<void()> whenFree = {}, float patience = 6)
        : patient(patient), whenFree(std::move(whenFree)), patience(patience) {}
    PatientController& Patient() const { return *patient; }
    void OnCuredReaction() { Proceed(true); }  // the player tapped
    void WaitForPlayer();                      // as long as the lesson about it runs

private:
    void PerformState() override;
    void InterruptAndComplete() override { Cancel(); }
    void Cancel() override;
    void Proceed(bool byPlayer);
    void Cheer();
    Weak<PatientController> patient;
    std::function<void()> whenFree;
    const float patience;  // seconds
    bool isOver = false;   // the waiting
};

// On the game's broker: somebody is well.
struct PatientReadyForCureMessage {
    Ref<PatientController> patient;
    Weak<CureCeremony> cure;
};

// Brings home whoever is well: first to the gate, with an orderly, then away.
class CuredTaskSource : public Object, public ITaskSource {
public:
    TaskInfo NextTaskInfo(IAgent& patient) override;
    Ref<AgentTask> GetNextTask(IAgent& patient, const TaskInfo&) override;
    void OnAddedToAgent(IAgent& patient) override;
};

// With an orderly beside him he hears that he is well, walks to the gate and pays there.
class PatientEscortToExitTask : public RequesterEscortTask {
public:
    explicit PatientEscortToExitTask(PatientController& patient);
    int Priority() const override { return 999; }
    void OnOverseerArrived() override;

private:
    void OnArrivedToDestination() override;
    bool isCuring = false;
};

// The last way of somebody who is free. At its end he is gone, also when he finds none.
class PatientLeaveCenterTask : public AgentTask {
public:
    explicit PatientLeaveCenterTask(MoveMode mode = MoveMode::Walk) : mode(mode) {}
    int Priority() const override { return 1000; }

protected:
    PatientController& Patient() const { return static_cast<PatientController&>(Agent()); }
    virtual SequenceSSM::States Way();  // out by the gate
    void PayReward();                   // unless he has paid; at the end at the latest

private:
    void OnStart() override;
    void OnCancel() override { Disappear(); }
    void Disappear();
    MoveMode mode;
};

// He runs away, as ill as he is, and pays nothing.
void Escape(PatientController& patient);
