/*
 * Holds a punished patient in the room until his time is over or radiation therapy can take him,
 * then has him escorted away. Punish fixes the end of his time and adds the room to his brain as a
 * source of tasks. From then on NextTaskInfo chooses between waiting and the two escorts, and
 * GetNextTask builds the task chosen. OnRedemption undoes the whole arrangement when an escort
 * starts. The flag and the end time live in the patient's status, while the room keeps only a
 * count and one indicator.
 */
#include "modules/intensive_therapy.h"

#include "app/app.h"
#include "app/game.h"
#include "app/time/timer.h"
#include "app/time/timer_states.h"
#include "engine/base/random.h"
#include "modules/cell.h"
#include "modules/radiation_therapy.h"
#include "ui/effects_manager.h"
#include "world/animation_commands.h"
#include "world/center_controller.h"

namespace {

// Travels as the task type from NextTaskInfo to GetNextTask, which treats whatever is not an
// escort as Punishment.
enum Work { Punishment, EscortToCell, EscortToRadiationTherapy };

// Somebody can treat him before his time is over.
bool IsHelpThere(const PatientController& patient) {
    // A cured patient never counts as having help, so he serves his full time and goes back to his
    // cell.
    auto radiation = Game::CurrentCenter->GetModule<RadiationTherapyController>();
    return radiation && radiation->IsBuilt() && radiation->HasPlaceForPunished() && !patient.PatientStatus().isCured;
}

// He walks the last steps: whoever is there already has the place in the middle.
Ref<IStackState> Arrive(PatientController& patient, const IntensiveTherapyController& room) {
    constexpr float size = 8;
    SequenceSSM::States steps;
    // From 8 units away or more, a warp to the point comes before the move: at a distance of 20 he
    // gets both steps, at 3 only the move.
    if (glm::distance(patient.Transform().World().position, room.PatientPoint()) >= size)
        steps.push_back(Make<NavMeshWarp>(patient, room.PatientPoint()));
    steps.push_back(Make<MoveState>(patient, room.PatientPoint()));
    return Make<CompositeState>(std::move(steps));
}

Ref<IStackState> WaitAWhile() { return Make<WaitTimerState>(Chance().Float(3, 5)); }

// Asks now and then whether it is over.
class EvaluatePunishmentStatus : public InstantState {
public:
    EvaluatePunishmentStatus(PatientController& patient, IntensiveTherapyController& room)
        : patient(patient), room(room) {}
    void Enter(SequenceSSM& machine) override {
        // Uses the same two conditions as NextTaskInfo, so once this completes, the next choice is
        // an escort and not another wait. Otherwise the state stays uncompleted beneath the wait
        // it pushes.
        if (room->IsPunishmentOver(*patient) || IsHelpThere(*patient)) machine.StateCompleted(*this);
        else machine.PushState(WaitAWhile());
    }

private:
    Weak<PatientController> patient;
    Weak<IntensiveTherapyController> room;
};

class PatientPunishmentTask : public StackTask {
public:
    explicit PatientPunishmentTask(IntensiveTherapyController& room) : room(room) {}
    int Priority() const override { return 1000; }

private:
    SequenceSSM::States States() override {
        auto& patient = static_cast<PatientController&>(Agent());
        return {Arrive(patient, *room),
                Make<SetAnimationsState>(patient.Animator(), NameHash("Wait"), AnimationStart{true, 0.3f}),
                WaitAWhile(), Make<EvaluatePunishmentStatus>(patient, *room)};
    }
    Weak<IntensiveTherapyController> room;
};

// Home again.
class RedemptionTask : public RequesterEscortTask {
public:
    RedemptionTask(PatientController& patient, IntensiveTherapyController& room)
        : RequesterEscortTask(patient), room(room) {
        // The patient and the orderly get separate end points at the cell, just as they have
        // separate points in this room.
        waypoints = {patient.Cell().SpawnPoint()};
        OverseerFrom = room.OrderlyEscortPoint();
        OverseerTo = {patient.Cell().EscortPoint()};
    }
    int Priority() const override { return 1000; }

private:
    bool ShowWaitingEffect() const override { return false; }
    // Called when the escort sets off, not when it arrives. Until then he remains punished, and
    // the room goes on offering him the escort.
    void OnEscortingStarted() override { room->OnRedemption(Patient()); }
    Weak<IntensiveTherapyController> room;
};

// To radiation therapy. What he has done is forgiven as soon as they set off.
class EscortToTreatmentTask : public PatientEscortToRadiationTherapyTask {
public:
    EscortToTreatmentTask(PatientController& patient, IntensiveTherapyController& room)
        : PatientEscortToRadiationTherapyTask(patient), room(room) {
        waitingPointState = Arrive(patient, room);
        OverseerFrom = room.OrderlyEscortPoint();
    }

private:
    bool ShowWaitingEffect() const override { return false; }
    void OnEscortingStarted() override { room->OnRedemption(Patient()); }
    Weak<IntensiveTherapyController> room;
};

}  // namespace

TimeSpan IntensiveTherapySettings::PunishmentTime() const {
    // The settings are in minutes: with the defaults of 4 and 8 this gives between 240 and 480
    // seconds, drawn anew at each call.
    return Seconds(60 * Chance().Float(punishmentDurationMin, punishmentDurationMax));
}

NavigationDestinations IntensiveTherapyBehaviour::Destination() const {
    return {{patientPoint, {patientPoint->World().position}},
            {orderlyEscortPoint, {orderlyEscortPoint->World().position}}};
}

void IntensiveTherapyController::SetEntity(const Ref<::Entity>& to) {
    FacilitiesModuleController::SetEntity(to);
    settings = to->GetComponent<IntensiveTherapySettings>();
    // Punish and ContinuePunishment use the settings without checking them, so a room lacking them
    // must fail here.
    if (!settings) throw Error("{} needs IntensiveTherapySettings in its blueprint.", to->ToString());
}

void IntensiveTherapyController::Disable() {
    if (indicator) indicator->Stop();
    FacilitiesModuleController::Disable();
}

// ---- who is here

void IntensiveTherapyController::Punish(PatientController& patient) {
    patient.PatientStatus().isPunished = true;
    // Drawn once and kept as a moment in time, so that ContinuePunishment after a load goes on
    // with the same end.
    patient.PatientStatus().redemptionTime = App::Time() + settings->PunishmentTime();
    ContinuePunishment(patient);
}

void IntensiveTherapyController::ContinuePunishment(PatientController& patient) {
    // A reference: whatever changes `end` changes the patient's status.
    DateTime& end = patient.PatientStatus().redemptionTime;
    // The drawn length isn't kept, so the longest is assumed. Five minutes begun at 12:00 end at
    // 12:05, and with a maximum of 8 this gives 11:57, never later than the real beginning.
    DateTime begun = end - Seconds(60 * settings->punishmentDurationMax);  // at the latest
    BeginByNow(begun, end);
    patient.currentModule = *this;
    patient.SetIndicatorsMode(IndicatorMode::Off);
    // Each call adds one and OnRedemption takes one away, so the calls must come in pairs for the
    // count to be right.
    patientsAmount = patientsAmount.Value() + 1;
    // One indicator serves the whole room; it reads the number of patients through Remained().
    if (!indicator && EffectsManager::Instance())
        indicator = EffectsManager::Instance()->Show("PunishedIndicator", *Scene().patientsIndicatorPoint,
                                                     Ref<IRemainedSource>(this));
    // Comes after the status is set, because adding the source leads to its review, and
    // NextTaskInfo reads the flag and the end time.
    patient.Brain()->AddTaskSource(*this);
}

void IntensiveTherapyController::OnRedemption(PatientController& patient) {
    patientsAmount = patientsAmount.Value() - 1;
    if (patientsAmount.Value() <= 0 && indicator) indicator->Stop();
    patient.PatientStatus().isPunished = false;
    patient.SetIndicatorsMode(IndicatorMode::Default);
    patient.Brain()->RemoveTaskSource(*this);
}

bool IntensiveTherapyController::IsPunishmentOver(const PatientController& patient) const {
    return App::Time() > patient.PatientStatus().redemptionTime;
}

// ---- what they do

TaskInfo IntensiveTherapyController::NextTaskInfo(IAgent& agent) {
    auto& patient = static_cast<PatientController&>(agent);
    if (!patient.PatientStatus().isPunished) return {};
    // Checked before the time, so an uncured patient goes to treatment even when his punishment
    // has just ended.
    if (IsHelpThere(patient)) return {1000, EscortToRadiationTherapy};
    return {1000, IsPunishmentOver(patient) ? EscortToCell : Punishment};
}

Ref<AgentTask> IntensiveTherapyController::GetNextTask(IAgent& agent, const TaskInfo& info) {
    auto& patient = static_cast<PatientController&>(agent);
    if (info.priority < 0) return nullptr;
    if (info.taskType == EscortToRadiationTherapy) return Make<EscortToTreatmentTask>(patient, *this);
    if (info.taskType == EscortToCell) return Make<RedemptionTask>(patient, *this);
    return Make<PatientPunishmentTask>(*this);
}

void IntensiveTherapyController::OnAddedToAgent(IAgent& patient) { patient.Brain()->ReviewTaskSource(*this); }
