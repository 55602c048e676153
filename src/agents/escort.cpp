/*
 * An escort is two tasks that meet. The patient walks to a waiting point, asks the orderlies'
 * guild for help and stands there. The orderly's task runs to him and calls OnOverseerArrived,
 * which sends the patient ahead along his waypoints, while the orderly waits for some distance
 * between them and then goes his own way at the patient's pace. The patient's state decides
 * whether the request is still open, and either half may end before the other.
 */
#include "agents/escort.h"

#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "app/cycle/stand_in_player.h"
#include "app/game.h"
#include "core/library/services_registry.h"
#include "engine/flow/loop.h"
#include "modules/cell.h"
#include "ui/effects_manager.h"
#include "world/center_controller.h"
#include "world/movement.h"

// ---- the patient

void RequesterEscortTask::OnStart() {
    // Without a way to a waiting point he waits where he stands.
    if (!waitingPointState) return OnArrivedToWaitingPoint();
    state = EscortState::MovingToWaitingPoint;
    Run({waitingPointState}, [this] { OnArrivedToWaitingPoint(); });
}

void RequesterEscortTask::OnArrivedToWaitingPoint() {
    if (ShowWaitingEffect() && EffectsManager::Instance())
        waitEffect = EffectsManager::Instance()->Show("WaitingIndicator", Patient().EffectsRoot());
    Patient().SetIndicatorsMode(IndicatorMode::Off);
    // Set before the request goes out, since OnOverseerArrived does nothing in any other state.
    state = EscortState::WaitingForEscort;
    if (auto orderlies = Game::CurrentCenter->StaffController()->GetGuild<OrderliesGuild>()) orderlies->Request(*this);
}

int RequesterEscortTask::Rank() const { return OrderliesGuild::Escort; }
Ref<JobTask> RequesterEscortTask::CreateTask() { return Make<OverseerEscortTask>(*this); }

void RequesterEscortTask::OnOverseerArrived() {
    if (!IsWaiting()) return;
    // This has to come before MoveToDestination. On the way home it gives back all that the task
    // holds, and that would include the booking made there, which marks him as escorted.
    OnEscortingStarted();
    StopWaitingEffect();
    MoveToDestination();
}

void RequesterEscortTask::OnCancel() {
    StopWaitingEffect();
    if (Patient().IsCapableOfVisits()) Patient().SetIndicatorsMode(IndicatorMode::Default);
}

void RequesterEscortTask::StopWaitingEffect() {
    if (waitEffect) waitEffect->Stop();
}

void RequesterEscortTask::MoveToDestination() {
    Patient().IsBeingEscorted = true;
    // The flag is cleared by giving the booking back, so it does not depend on his arrival. The
    // patient is captured weakly because he may be gone by then.
    Hold(escorted = Make<Booking>([patient = patient] {
             if (patient) patient->IsBeingEscorted = false;
         }));
    state = EscortState::BeingEscorted;
    SequenceSSM::States way;
    for (vec3 point : waypoints) way.push_back(Make<MoveState>(Agent(), point));
    Run(std::move(way), [this] { OnArrivedToDestination(); });
}

void RequesterEscortTask::OnArrivedToDestination() {
    state = EscortState::ArrivedToDestination;
    // Given back before Finish, so that he no longer counts as escorted when the task ends.
    escorted->GiveBack();
    Finish();
}

PatientEscortFromCellTask::PatientEscortFromCellTask(PatientController& patient) : RequesterEscortTask(patient) {
    waitingPointState = patient.Cell().GetOutState(patient);
    OverseerFrom = patient.Cell().EscortPoint();
}

PatientEscortHomeTask::PatientEscortHomeTask(PatientController& patient, vec3 from) : RequesterEscortTask(patient) {
    waypoints = {patient.Cell().SpawnPoint()};
    OverseerFrom = from;
    OverseerTo = {patient.Cell().EscortPoint()};
}

void PatientEscortHomeTask::OnArrivedToDestination() {
    Patient().SetIndicatorsMode(IndicatorMode::Default);
    RequesterEscortTask::OnArrivedToDestination();
}

// ---- the orderly

SequenceSSM::States OverseerEscortTask::States() {
    auto& orderly = static_cast<OrderlyController&>(Agent());
    // The alarm is held by the task, and Follow stops it as soon as he has reached the patient.
    Hold(orderly.Alarm());
    return {Make<MoveState>(orderly, requester->OverseerFrom, MoveState::Options{.mode = MoveMode::Run}),
            Make<FuncState>([this] { return Follow(); })};
}

Ref<IStackState> OverseerEscortTask::Follow() {
    static_cast<OrderlyController&>(Agent()).StopAlarm();
    // The patient may have given up while the orderly was running. Then nothing is left to follow.
    if (requester->IsOver()) return Make<EmptyState>();
    requester->OnOverseerArrived();
    PatientController& patient = requester->Patient();
    SequenceSSM::States way{Make<WaitForAppropriateDistance>(patient, Agent(), requester->EscortDistance(),
                                                             [requester = requester] { return requester->IsOver(); })};
    for (vec3 point : requester->OverseerTo)
        way.push_back(Make<MoveState>(
            Agent(), point, MoveState::Options{.mode = MoveMode::Custom, .customSpeed = patient.WalkSpeed()}));
    return Make<CompositeState>(std::move(way));
}

void WaitForAppropriateDistance::PerformState() {
    if (Utilities::ServicesRegistry::Get<IStandInPlayer>()) return Complete();
    work += EveryFrames(1, [this] { Look(); });
}

void WaitForAppropriateDistance::Look() {
    if (!requester || isAlone()) return Complete();
    constexpr int framesToSetOff = 5;
    // Four looks are skipped and the fifth just records a distance. As previous starts at 0, any
    // distance would seem to grow on that look. Comparing begins with the sixth.
    if (++frames < framesToSetOff) return;
    float now = glm::distance(requester->Transform().World().position, overseer->Transform().World().position);
    float before = std::exchange(previous, now);
    // He must be both far enough and still moving away. With a distance of 5, going from 4.8 to
    // 5.2 lets the orderly set off, but going from 5.4 to 5.3 does not.
    if (frames > framesToSetOff && now > before && now > distance) Complete();
}
