#pragma once
#include "agents/schedule.h"
#include "agents/task.h"

// What the patients of a sector do at each hour.

class ContainmentTask : public StackTask {
public:
    int Priority() const override { return 20; }

private:
    SequenceSSM::States States() override;
};

// They stay in their cells and use what is there.
class ContainmentPhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* sector, const SchedulePhaseInfo& info) const override;
};

class RecreationPhaseCreator : public ContainmentPhaseCreator {};
class DinnerPhaseCreator : public ContainmentPhaseCreator {};
class TakingMedsPhaseCreator : public ContainmentPhaseCreator {};

class SleepPhaseCreator : public SchedulePhaseCreator {
    Ref<SchedulePhase> CreateSchedulePhase(ModuleController* sector, const SchedulePhaseInfo& info) const override;
};
