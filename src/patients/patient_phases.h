#pragma once
#include "agents/schedule.h"
#include "agents/task.h"

// What the patients of a sector do at each hour.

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
