#include "patients/patient_phases.h"

#include "agents/brain.h"
#include "app/game.h"
#include "app/time/waiting_states.h"
#include "modules/cell.h"
#include "progression/time_scale.h"
#include "world/center_controller.h"
#include "world/center_time.h"

namespace {

PatientController& Patient(IAgent& agent) { return static_cast<PatientController&>(agent); }

// ---- at home

class CellInteractionDecision : public CheckCompletionState {
public:
    using CheckCompletionState::CheckCompletionState;

private:
    void Continue(SequenceSSM& machine) override {
        PatientController& patient = Patient(Agent());
        if (Weak<IInteractable> found = patient.Cell().FindSomethingToDo(patient))
            return machine.PushState(found->Interact(patient));
        patient.lastInteraction = nullptr;
        machine.PushState(Make<CompositeState>(
            SequenceSSM::States{patient.Cell().GetOutState(patient), Make<WaitState>(3 / TimeScale::Scale)}));
    }
};

class ContainmentPhase : public TaskSourceSchedulePhase {
public:
    using TaskSourceSchedulePhase::TaskSourceSchedulePhase;
    TaskInfo NextTaskInfo(IAgent&) override { return {20}; }
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo&) override { return Make<ContainmentTask>(); }
    void OnRemovedFromAgent(IAgent& patient) override {
        if (auto task = patient.Brain()->CurrentTask<ContainmentTask>()) task->MarkForCompletion();
    }
};

// ---- in bed

class SleepTask : public StackTask {
public:
    int Priority() const override { return 100; }
    void WakeUp() {
        PatientController& patient = Patient(Agent());
        patient.ApplyNeedsEffect(patient.Cell().Bed().CurrentTierInfo().Needs());
        Cancel();
    }

private:
    SequenceSSM::States States() override { return {Patient(Agent()).Cell().Sleep(Patient(Agent()))}; }
};

class SleepPhase : public TaskSourceSchedulePhase {
public:
    using TaskSourceSchedulePhase::TaskSourceSchedulePhase;
    TaskInfo NextTaskInfo(IAgent&) override {  // nobody lies down for the last minutes
        TimeSpan lastCall = Info().AlarmTime().ToTimeSpan() - std::chrono::minutes(10);
        return {Game::CurrentCenter->CenterTimeController()->CenterTimeOfDay() < lastCall ? 100 : -1};
    }
    Ref<AgentTask> GetNextTask(IAgent&, const TaskInfo&) override { return Make<SleepTask>(); }
    void FinishPhase(const Agents& agents) override {
        isMorning = true;
        TaskSourceSchedulePhase::FinishPhase(agents);
    }
    void OnRemovedFromAgent(IAgent& patient) override {
        if (auto task = patient.Brain()->CurrentTask<SleepTask>()) isMorning ? task->WakeUp() : task->Cancel();
    }

private:
    bool isMorning = false;
};

}  // namespace

SequenceSSM::States ContainmentTask::States() { return {Make<CellInteractionDecision>(*this)}; }

Ref<SchedulePhase> ContainmentPhaseCreator::CreateSchedulePhase(ModuleController*, const SchedulePhaseInfo& info) const {
    return Make<ContainmentPhase>(info);
}
Ref<SchedulePhase> SleepPhaseCreator::CreateSchedulePhase(ModuleController*, const SchedulePhaseInfo& info) const {
    return Make<SleepPhase>(info);
}
