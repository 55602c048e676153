/*
 * Stages the first outbreak as scenario pieces: outbreaks are turned off, a trigger polls until
 * the first sector is fit for one, a step starts it there, and a last step keeps the camera on it.
 * When the outbreak stops being active, that last step calls Activate on the same controller. The
 * pieces share no state of their own; they reach the controller and the first sector through
 * Game::CurrentCenter when they run, so a center with at least one sector must exist by then.
 */
#include "screens/outbreak_lesson.h"

#include <algorithm>

#include "agents/orderlies.h"
#include "agents/outbreak.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "modules/sector.h"
#include "patients/patient_generator.h"
#include "patients/patient_phases.h"
#include "patients/patients_community.h"
#include "ui/ui_manager.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

namespace {
Ref<OutbreakController> Outbreaks() { return Game::CurrentCenter->GetMechanic<OutbreakController>(); }
SectorController& FirstSector() { return *Game::CurrentCenter->Sectors().front(); }
}  // namespace

void OutbreakTutorialSetup::Enable(Entity&) {
    Outbreaks()->TurnOff();
    InvokeOnTrigger();
}

void OutbreakTutorialTrigger::Enable(Entity&) {
    constexpr double interval = 5.15, skip = 20;  // seconds
    waiting += After(skip, [this] {
        waiting += Every(interval, [this] {
            if (!CanBegin()) return;
            // Cleared before the trigger fires, so no later tick can fire it again.
            waiting.Clear();
            InvokeOnTrigger();
        });
    });
}

// More than a question: once both checks pass, it also spawns patients and hires orderlies. The
// checks come first, so a poll that fails changes nothing.
bool OutbreakTutorialTrigger::CanBegin() const {
    const PatientsCommunity& community = *FirstSector().PatientsCommunity();
    Ref<SchedulePhase> phase = community.Schedule() ? community.Schedule()->ActivePhase() : nullptr;
    // Without a schedule or an active phase this is Default, which is not among the accepted
    // phases.
    PhaseContext now = phase ? phase->PhaseContext() : PhaseContext::Default;
    if (now != PhaseContext::PatientsConfinement && now != PhaseContext::PatientsSleep &&
        now != PhaseContext::PatientsRest)
        return false;
    auto able = std::ranges::count_if(community.Patients(), [](const auto& one) { return one->IsCapableOfOutbreak(); });
    if (able < 2) return false;

    auto& generator = *Game::CurrentCenter->GetMechanic<PatientGeneratorController>();
    // Counts up from the patients able to riot, not from all who are there: with 2 able and a
    // minimum of 5 it spawns 3, with 7 able none. Nothing here waits for the arrivals.
    for (auto there = able; there < minPatientsAmount; there++) generator.SpawnSettledDownPatient(false).Forget();
    auto& orderlies = *Game::CurrentCenter->StaffController()->GetGuild<OrderliesGuild>();
    for (int there = int(orderlies.Agents().size()); there < minOrderliesAmount; there++) orderlies.Hire(true).Forget();
    return true;
}

void StartOutbreakStep::Enter(SequenceSSM& machine) {
    Outbreaks()->TryStartOutbreak(FirstSector(), true, true);
    machine.StateCompleted(*this);
}

void FocusOnOutbreakStep::PerformState() {
    CameraController::SetZoomSpeedBased(zoom, 20);
    Follow();
    work += Every(0.71, [this] { Follow(); });
    // Only a false value ends the step. Activate comes before Complete, so the controller has been
    // switched on when the sequence moves along.
    work += Outbreaks()->OutbreakActive().Subscribe([this](bool isActive) {
        if (isActive) return;
        Outbreaks()->Activate();
        Complete();
    });
}

// The camera stays where it is when there is no outbreak, a room is open, or no epicenter is
// found.
void FocusOnOutbreakStep::Follow() {
    const Ref<OutbreakInstance>& outbreak = Outbreaks()->OutbreakInstance();
    if (!outbreak || UiManager::Instance()->IsInRoom()) return;  // he looks for help there
    if (std::optional<vec3> epicenter = outbreak->TryFindEpicenter())
        CameraController::SetPositionSpeedBased(*epicenter, focusSpeed, Ease::Linear);
}
