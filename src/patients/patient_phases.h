#pragma once
#include "agents/schedule.h"

// What the patients of a sector do at each hour.

// They stay in their cells and use what is there.
class ContainmentPhaseCreator : public SchedulePhaseCreator {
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
