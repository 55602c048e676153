/*
 * Takes new patients through a scanning gateway and on to their cells. The room sends each
 * patient's task into a free gateway or into the queue; once he stands in the gateway, the task
 * asks the orderlies' guild for a matching orderly's task. The two halves then take turns by way
 * of OnboardingState: the finished scan moves the patient out, and the orderly's return to the
 * gateway sends him home. His booking of the gateway is given back at that point, and its callback
 * calls in the next patient from the queue.
 */
#include "modules/admissions.h"

#include "agents/brain.h"
#include "agents/escort.h"
#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/state_machines/waiting_states.h"
#include "economy/money.h"
#include "engine/flow/loop.h"
#include "modules/cell.h"
#include "modules/queue.h"
#include "modules/rising_effect.h"
#include "patients/patients_community.h"
#include "ui/effects_manager.h"
#include "world/center_controller.h"

// ---- a gateway

float GatewayFacility::ScanningTime() const {
    // However good the card, a scan keeps this floor: 2 seconds at a factor of 0.25 would be 0.5,
    // so 0.6 is returned.
    constexpr float shortest = 0.6f;
    return std::max(CurrentTierInfo().time * Game::Cards->GetCard<ValueCard>(CardId::RapidScanning)->Factor(),
                    shortest);
}

void GatewayFacility::OnStarted(IAgent& agent, InteractionInfo& spot) {
    // The alarm was raised when the orderly's task built its steps; starting work at the gateway
    // ends it. The cast relies on the type check before it.
    if (agent.AgentType() == AgentType::Orderly) static_cast<OrderlyController&>(agent).StopAlarm();
    InteractionFacilityBehaviour::OnStarted(agent, spot);
}

// ---- the patient

void PatientOnboardingTask::OnStart() {
    if (Patient().PatientStatus().cellStatus == PatientCellStatus::Booked) return WalkHome();  // he lost his way
    state = OnboardingState::AwaitingGateway;
    // The state handed back covers either way in, directly or through the queue, so the arrival
    // callback needs no case of its own.
    Run({Game::CurrentCenter->GetModule<AdmissionsController>()->AccomodatePatient(*this)},
        [this] { OnArrivedAtGateway(); });
}

Ref<IStackState> PatientOnboardingTask::MoveIntoGateway(GatewayFacility& to, Ref<Booking> booking) {
    gateway = to;
    // Copied before the next line moves the booking away; MoveToCell needs it to free the gateway
    // early.
    place = booking;
    Hold(std::move(booking));
    // Enter has already occupied the spot for him, hence NoOccupation: the interaction must not
    // claim it again.
    return InteractionBuilder(to.PatientSpot()).MoveAndWarpOnly().NoOccupation().Build(Agent());
}

void PatientOnboardingTask::OnArrivedAtGateway() {
    state = OnboardingState::WaitingInGateway;
    if (auto orderlies = Game::CurrentCenter->StaffController()->GetGuild<OrderliesGuild>())
        orderlies->RequestOnboarding(*this);
}

int PatientOnboardingTask::Rank() const { return OrderliesGuild::Newcomer; }
Ref<JobTask> PatientOnboardingTask::CreateTask() { return Make<OrderlyOnboardingTask>(*this); }

void PatientOnboardingTask::OnDesinfectionFinished() {
    // A scan counts only while he still waits in the gateway, so a second orderly finishing late
    // can't pay the reward again.
    if (IsOver() || state != OnboardingState::WaitingInGateway) return;
    // Set before he moves: if the task is interrupted and starts anew, OnStart sees Booked and
    // takes him straight home, without another scan or reward.
    Patient().PatientStatus().cellStatus = PatientCellStatus::Booked;  // scanned, and paid for once
    Patient().Look().Show(PatientState::Ill);
    float reward = Patient().Community().RegistrationReward(Patient().IsRegular());
    Game::MoneyController->AddMoney(reward);
    if (EffectsManager::Instance()) EffectsManager::Instance()->ShowArriveEffect(Patient().EffectsRoot());
    ShowMoneyEffect(Patient().EffectsRoot(), reward);
    std::string special = Patient().IsSpecial() ? Patient().SpecialPatientComponent()->title.Localize() : "";
    Game::MessageBroker.Publish(IncomeMessage{IncomeContext::NewPatient, ToInt(reward), special});
    state = OnboardingState::MovingOutOfGateway;
    Run({Make<MoveState>(Agent(), gateway->exitGatewayPoint->World().position)},
        [this] { state = OnboardingState::WaitingForEscort; });
}

void PatientOnboardingTask::MoveToCell() {
    if (IsOver() || state != OnboardingState::WaitingForEscort) return;
    // He is sent off before the gateway is given back, so the next patient is called in only once
    // this one is on his way.
    WalkHome();
    place->GiveBack();
}

void PatientOnboardingTask::WalkHome() {
    // This state also closes the job: IsOpen compares with `<`, so the order of OnboardingState
    // matters.
    state = OnboardingState::BeingEscorted;
    Run({Make<MoveState>(Agent(), Patient().Cell().SpawnPoint())}, [this] {
        Patient().Community().SettleDownPatientOnline(Patient());
        Finish();
    });
}

// ---- the orderly

SequenceSSM::States OrderlyOnboardingTask::States() {
    Hold(static_cast<OrderlyController&>(Agent()).Alarm());
    SequenceSSM::States steps;
    if (onboarding->State() == OnboardingState::WaitingInGateway) {  // or a colleague has scanned him already
        GatewayFacility& gateway = onboarding->Gateway();
        steps.push_back(gateway.Interact(Agent(), gateway.ScanningTime(), gateway.OrderlySpot().Index));
        steps.push_back(Make<ActionState>([this] { onboarding->OnDesinfectionFinished(); }));
    }
    // Checked again and again rather than once: the patient may still be stepping out, and
    // escorting can be forbidden or allowed meanwhile. A task that is over ends the wait too, or
    // the orderly would stand there for good.
    steps.push_back(Make<WaitUntilState>([this] {
        return onboarding->IsOver() ||
               (onboarding->State() == OnboardingState::WaitingForEscort && !isEscortingForbidden);
    }));
    // Lead is called only when this step is reached, so it sees the patient and his task as they
    // are after the wait.
    steps.push_back(Make<FuncState>([this] { return Lead(); }));
    return steps;
}

Ref<IStackState> OrderlyOnboardingTask::Lead() {
    if (onboarding->IsOver()) return Make<EmptyState>();
    constexpr float escortDistance = 5;
    PatientController& patient = onboarding->Patient();
    // The orderly runs back to his spot first, and only then is the patient released. He lets the
    // distance of 5 settle before following at the patient's own walking speed, read here once.
    // The wait also ends when the onboarding is over.
    return Make<CompositeState>(SequenceSSM::States{
        Make<MoveState>(Agent(), onboarding->Gateway().OrderlySpot().ApproachPoint(),
                        MoveState::Options{.mode = MoveMode::Run}),
        Make<ActionState>([this] { onboarding->MoveToCell(); }),
        Make<WaitForAppropriateDistance>(patient, Agent(), escortDistance,
                                         [onboarding = onboarding] { return onboarding->IsOver(); }),
        Make<MoveState>(Agent(), patient.Cell().EscortPoint(),
                        MoveState::Options{.mode = MoveMode::Custom, .customSpeed = patient.WalkSpeed()})});
}

// ---- the room

NavigationDestinations AdmissionsBehaviour::Destination() const {
    NavigationDestinations all;
    for (const Weak<SceneObject>& point : exitWaypoints) all.push_back(NavigationExtensions::PointDestination(*point));
    if (goAwayPoint) all.push_back(NavigationExtensions::PointDestination(*goAwayPoint));
    return all;
}

QueueController& AdmissionsController::Queue() const { return *WorldObject()->Get<QueueController>(); }

bool AdmissionsController::HasSpaceForPatient() const { return Queue().HasSpaceForAgent(); }

std::vector<vec3> AdmissionsController::ExitWaypoints() const {
    std::vector<vec3> way;
    for (const Weak<SceneObject>& point : Scene().exitWaypoints) way.push_back(point->World().position);
    return way;
}
vec3 AdmissionsController::AwayPoint() const { return Scene().goAwayPoint->World().position; }

TaskInfo AdmissionsController::NextTaskInfo(IAgent& patient) {
    auto status = static_cast<PatientController&>(patient).PatientStatus().cellStatus;
    // Relies on the order of PatientCellStatus: whatever comes before SettledDown gets 1000, the
    // rest -1.
    return {status < PatientCellStatus::SettledDown ? 1000 : -1};
}

Ref<IStackState> AdmissionsController::AccomodatePatient(PatientOnboardingTask& patient) {
    patient.Agent().currentModule = *this;
    // The first gateway that is built and empty wins, in the order of the facilities; other
    // equipment fails the cast and is passed over.
    for (const Weak<IFacility>& facility : Facilities()) {
        auto* gateway = dynamic_cast<GatewayFacility*>(facility.Get());
        if (gateway && gateway->IsBuilt() && !gateway->PatientSpot().IsOccupied()) return Enter(*gateway, patient);
    }
    return Queue().EnqueueAgent(patient.Agent());
}

Ref<IStackState> AdmissionsController::Enter(GatewayFacility& gateway, PatientOnboardingTask& patient) {
    // The spot is occupied before the patient sets out, so nobody else can be sent there
    // meanwhile. The callback may come late, hence the weak references to room and gateway.
    return patient.MoveIntoGateway(gateway, gateway.PatientSpot().Occupy([room = Weak(this), gateway = Weak(gateway)] {
        if (room && gateway) room->OnGatewayFree(*gateway);
    }));
}

void AdmissionsController::OnGatewayFree(GatewayFacility& gateway) {
    // Both a returned booking and a new gateway lead here, so the spot is checked again before
    // anyone is called.
    if (!directToGateways || gateway.PatientSpot().IsOccupied()) return;
    Ref<AgentInQueue> next = Queue().DequeueAgent();
    // Whoever stands in this queue must be running a PatientOnboardingTask, as AccomodatePatient
    // sees to.
    if (next) next->ExitQueue(Enter(gateway, *next->Agent().Brain()->CurrentTask<PatientOnboardingTask>()));
}

void AdmissionsController::InnerOnFacilityUpgrade(IFacility& facility, int, const FacilityTier&, const FacilityTier&) {
    auto* gateway = dynamic_cast<GatewayFacility*>(&facility);
    // Only reaching tier 1 opens a gateway to the queue. At tier 2 or above it is already in use,
    // and its bookings call the next patient.
    if (gateway && gateway->CurrentTier() == 1) OnGatewayFree(*gateway);
}

void AdmissionsController::OnPreCenterUnload() {
    // Must come before the base class unloads: bookings released from here on would otherwise pull
    // queued patients into gateways that are going away.
    directToGateways = false;
    FacilitiesModuleController::OnPreCenterUnload();
}
