#pragma once
#include "agents/escort.h"
#include "engine/flow/subscription.h"

// The player tapped that somebody is well.
class ICuredInteractionReactor {
public:
    virtual void OnCuredReaction() = 0;

protected:
    ~ICuredInteractionReactor() = default;
};

// On the game's broker: somebody is well and waits with his orderly.
struct PatientReadyForCureMessage {
    Ref<PatientController> patient;
    Weak<ICuredInteractionReactor> task;
};

// Brings home whoever is well: first to the gate, with an orderly, then away.
class CuredTaskSource : public Object, public ITaskSource {
public:
    TaskInfo NextTaskInfo(IAgent& patient) override;
    Ref<AgentTask> GetNextTask(IAgent& patient, const TaskInfo&) override;
    void OnAddedToAgent(IAgent& patient) override;
};

// He runs away, as ill as he is, and pays nothing.
void Escape(PatientController& patient);

// He is free at the player's tap, or a little later without one; he cheers, walks to the gate and pays there.
class PatientEscortToExitTask : public RequesterEscortTask, public ICuredInteractionReactor {
public:
    explicit PatientEscortToExitTask(PatientController& patient);
    int Priority() const override { return 999; }
    void OnOverseerArrived() override;
    void OnCuredReaction() override { ProceedCuring(true); }
    void CancelProceedCuringTimer();  // he waits for the player's tap as long as the lesson about it runs

private:
    void ProceedCuring(bool byPlayer);
    void RunCureSequence();
    void OnArrivedToDestination() override;
    void OnCancel() override;
    bool curingProceeded = false;
    Subscription delay;
};
