#pragma once
#include "agents/schedule.h"
#include "agents/task.h"

class PatientController;

// What the patients of a sector do at each hour.

// Some of them lose their nerve before it is over.
class PatientsPhase : public TaskSourceSchedulePhase {
public:
    using TaskSourceSchedulePhase::TaskSourceSchedulePhase;
    void StartPhase(const Agents& existing) override;
};

// They are at home, but for a visit somewhere.
class AtHomePhase : public PatientsPhase {
public:
    using PatientsPhase::PatientsPhase;
    TaskInfo NextTaskInfo(IAgent& patient) override;
    Ref<AgentTask> GetNextTask(IAgent& patient, const TaskInfo& info) override;
    void OnRemovedFromAgent(IAgent& patient) override;

private:
    virtual bool IsCalled(PatientController& patient) const = 0;  // he can set out now
    virtual Ref<AgentTask> Visit(PatientController& patient) const = 0;
};

// The same, with one visit for each: as soon as it is there for him. Whoever has had it says so: `patient.*had = true`.
class OneVisitPhase : public AtHomePhase {
public:
    OneVisitPhase(const SchedulePhaseInfo& info, bool PatientController::*had) : AtHomePhase(info), had(had) {}
    void StartPhase(const Agents& existing) override;

private:
    virtual bool IsThere(PatientController&) const { return true; }
    bool IsCalled(PatientController& patient) const override;
    bool PatientController::*had;
};

// They stay in their cells and use what is there, until there is something better to do.
class ContainmentTask : public StackTask {
public:
    explicit ContainmentTask(std::function<bool()> breakCondition = {}) : breakCondition(std::move(breakCondition)) {}
    int Priority() const override { return 20; }

private:
    SequenceSSM::States States() override;
    std::function<bool()> breakCondition;
};
class ContainmentPhaseCreator : public SchedulePhaseCreator {
public:
    float healthRate = 0;            // whoever has less goes to radiation therapy
    bool directToWorkshops = false;  // some of them work
    MORE_FIELDS(SchedulePhaseCreator, healthRate, directToWorkshops);

private:
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* sector, const SchedulePhaseInfo& info) const override;
};

// They use the yard, once it stands.
class RecreationPhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* sector, const SchedulePhaseInfo& info) const override;
};

// They eat in the dining hall, once it stands, and go home.
class DinnerPhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* sector, const SchedulePhaseInfo& info) const override;
};

// They get an injection in the office of their block, as long as there is medicine.
class TakingMedsPhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* sector, const SchedulePhaseInfo& info) const override;
};

class SleepPhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* sector, const SchedulePhaseInfo& info) const override;
};
