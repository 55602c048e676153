/*
 * Runs a group's timetable by the clock of the center. Activation creates the phase of the current
 * hour and books a start and an alarm for each line of the timetable; StartActivePhase later sets
 * that phase to work. Phases that are task sources hand themselves to each brain at the start and
 * withdraw at the end.
 */
#include "agents/schedule.h"

#include "agents/agent.h"
#include "agents/brain.h"
#include "app/game.h"
#include "world/center_controller.h"
#include "world/center_time.h"

// ---- phases

float SchedulePhaseInfo::Progress(TimeSpan timeOfDay) const {
    // For a start at 23:00, 1:00 gives -22 hours, and adding 24 makes 2 hours passed. A phase from
    // 8:00 to 12:00 stands at 0.25 at 9:00. The result is not clamped.
    TimeSpan passed = timeOfDay - startTime.ToTimeSpan();
    if (passed < TimeSpan()) passed += std::chrono::hours(24);  // it began yesterday
    return float(TotalSeconds(passed) / (finishTime - startTime).TotalSeconds());
}

void TaskSourceSchedulePhase::StartPhase(const Agents& existing) {
    for (const Weak<IAgent>& agent : existing) OperateNewAgent(*agent);
}

void TaskSourceSchedulePhase::OperateNewAgent(IAgent& agent) { agent.Brain()->AddTaskSource(Ref<ITaskSource>(this)); }

void TaskSourceSchedulePhase::FinishPhase(const Agents& agents) {
    for (const Weak<IAgent>& agent : agents) agent->Brain()->RemoveTaskSource(*this);
}

// ---- the day

void ScheduleController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<ScheduleSettings>();
    if (!settings) throw Error("{} has no timetable: its blueprint needs ScheduleSettings.", to->ToString());
}

void ScheduleController::Activate(IScheduleHandler& by) {
    handler = by;
    // Drops the bookings of an earlier visit, which would otherwise fire twice.
    timetable.Clear();
    CenterTimeController& clock = *Game::CurrentCenter->CenterTimeController();
    IntradayTime now = DateTimeExtensions::ToIntradayTime(clock.CenterTimeOfDay());
    for (const SchedulePhaseInfo& phase : Phases()) {
        if (!activePhase && phase.IsActiveAt(now)) Begin(phase);
        // The callback keeps a reference into the settings' list, so that list must not change
        // while the timetable is booked.
        timetable += Subscription(clock.Schedule(phase.startTime.ToTimeSpan(), true, [this, &phase](auto&) {
            if (activeInfo.Value() == phase) return;  // the visit began at this very minute
            Begin(phase);
            StartActivePhase();
        }));
        timetable += Subscription(clock.Schedule(phase.AlarmTime().ToTimeSpan(), true, [this](auto&) { Finish(); }));
    }
}

void ScheduleController::Begin(const SchedulePhaseInfo& phase) {
    // Created before activeInfo changes, so whoever watches the info finds the new phase in place.
    activePhase = phase.schedulePhaseCreator->CreateSchedulePhase(handler->Module(), phase);
    activeInfo = phase;
}

void ScheduleController::StartActivePhase() {
    if (activePhase) activePhase->StartPhase(handler->Agents());
}

void ScheduleController::Finish() {
    // The phase is taken out before it is finished, so a repeated call finds none.
    if (Ref<SchedulePhase> finished = std::exchange(activePhase, nullptr)) finished->FinishPhase(handler->Agents());
    activeInfo = std::nullopt;
}
