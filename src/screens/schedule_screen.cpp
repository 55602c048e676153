/*
 * Collects the phases of the day from the schedules of the current center and shows them as rows
 * in order of their start. PatientsPhases and StaffPhases gather the lists, the panels add their
 * own fakePhases, and ShowPhases sorts and draws the result. The patients' panel also follows the
 * running phase and moves its clock and progress bar along. The screen itself only changes title
 * and picture with the tab.
 */
#include "screens/schedule_screen.h"

#include <algorithm>

#include "agents/staff_controller.h"
#include "app/game.h"
#include "core/util/collections.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/flow/loop.h"
#include "modules/sector.h"
#include "patients/patients_community.h"
#include "ui/layout_elements.h"
#include "ui/progress_bars.h"
#include "world/center_controller.h"
#include "world/center_time.h"

using DateTimeExtensions::ToClock;

// The first sector's schedule stands for the whole center. Without sectors the result is null,
// which both callers check.
static Ref<ScheduleController> PatientsSchedule() {
    const auto& sectors = Game::CurrentCenter->Sectors();
    return sectors.empty() ? nullptr : sectors.front()->PatientsCommunity()->Schedule();
}

std::vector<SchedulePhaseInfo> PatientsPhases() {
    Ref<ScheduleController> schedule = PatientsSchedule();
    if (!schedule) return {};
    std::vector<SchedulePhaseInfo> phases = schedule->Phases();
    // Appending is enough here, as ShowPhases puts them in order later.
    phases.insert(phases.end(), schedule->FakePhases().begin(), schedule->FakePhases().end());
    return phases;
}

std::vector<SchedulePhaseInfo> StaffPhases() {
    std::vector<SchedulePhaseInfo> phases;
    for (const Ref<GuildController>& guild : Game::CurrentCenter->StaffController()->ActiveGuilds())
        if (const Ref<ScheduleController>& schedule = guild->Schedule())
            phases.insert(phases.end(), schedule->Phases().begin(), schedule->Phases().end());
    return phases;
}

// ---- a phase

void PhasePanel::OnShow(const SchedulePhaseInfo& phase) {
    const SchedulePhaseCreator& what = *phase.schedulePhaseCreator;
    Owner().SetActive(true);
    picture.LoadImmediate(what.picture);
    plate->color = what.plate;
    phaseName->text = what.phaseName.Localize();
    phaseDescription->text = what.description.Localize();
    intervalStart->text = ToClock(phase.startTime.ToTimeSpan());
    intervalFinish->text = ToClock(phase.finishTime.ToTimeSpan());
}

void PhasePanel::OnHide(TransitionMode) {
    picture.Purge();
    Owner().SetActive(false);
}

// ---- a day

std::vector<SchedulePhaseInfo> PhasesPanel::AndFake(std::vector<SchedulePhaseInfo> phases) const {
    // The list was taken by value, so neither the schedule nor fakePhases changes.
    phases.insert(phases.end(), fakePhases.begin(), fakePhases.end());
    return phases;
}

void PhasesPanel::ShowPhases(std::vector<SchedulePhaseInfo> phases) {
    // Stable, so phases with the same start keep their order: a real one at 8:00 stays ahead of
    // one from fakePhases at 8:00.
    std::ranges::stable_sort(phases, {}, &SchedulePhaseInfo::startTime);
    ShowPanels(panels, phases, phasePanelTemplate, *panelsRoot);
}

void PhasesPanel::OnHide(TransitionMode mode) {
    for (const Weak<PhasePanel>& panel : panels) panel->Hide(mode);
}

void PatientsSchedulePanel::OnShow(const UiContext&, TransitionMode) {
    ShowPhases(AndFake(PatientsPhases()));
    Ref<ScheduleController> schedule = PatientsSchedule();
    // Without a sector the rows can come only from fakePhases, and nothing drives the clock or the
    // active phase.
    if (!schedule) return;

    // Between two phases is a minute of rest, in which the last one stays.
    untilPurge += schedule->ActiveInfo().Subscribe([this](const std::optional<SchedulePhaseInfo>& info) {
        if (info) activePhase->Show(*info);
        if (info) running = info;
        // Brings the bar to the new phase now, not at the next tick of the loop below.
        ShowTime();
    });
    untilPurge += EveryFrames(10, [this] { ShowTime(); });
}

void PatientsSchedulePanel::OnHide(TransitionMode mode) {
    PhasesPanel::OnHide(mode);
    activePhase->Hide(mode);
    // Otherwise the next opening could draw progress for a phase of the last visit before the
    // first info arrives.
    running.reset();
}

void PatientsSchedulePanel::ShowTime() {
    TimeSpan now = Game::CurrentCenter->CenterTimeController()->CenterTimeOfDay();
    timeText->text = ToClock(now);
    // Until a phase has been reported only the clock is written.
    if (running) activePhaseProgress->SetValue(running->Progress(now));
}

void StaffSchedulePanel::OnShow(const UiContext&, TransitionMode) { ShowPhases(AndFake(StaffPhases())); }

// ---- the screen

void ScheduleScreen::OnTab(int index) {
    titleText->text = (index == 0 ? patientsTitle : staffTitle).Localize();
    // Drawn anew at each call for the staff tab, so the face may change between visits.
    agentPicture->sprite = index == 0 ? patientPicture : RandomElement(staffPictures);
}
