/*
 * Runs a vehicle that an orderly drives away and that returns by the clock. SendToTrip finds a
 * driver, saves when the trip will finish and plays the leaving clip; AwaitReturn waits for that
 * moment, Return plays the clip back, and Arrive frees the driver and lets the derived room choose
 * the next status through OnBack. The saved status and tripFinish are enough to go on after a
 * load: PrepareModule either resumes the wait or settles the trip at once.
 */
#include "events/transport.h"

#include <algorithm>
#include <cmath>

#include "agents/agent.h"
#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/game.h"
#include "app/time/timer_states.h"
#include "core/util/world_object_extensions.h"
#include "engine/flow/loop.h"
#include "modules/room_needs.h"
#include "ui/effects_manager.h"
#include "world/animation_commands.h"
#include "world/center_controller.h"
#include "world/doors.h"
#include "world/interaction.h"

namespace {

constexpr int32_t onTheWay = NameHash("OnTheWay"), returning = NameHash("Returning");

Ref<OrderliesGuild> Orderlies() { return Game::CurrentCenter->StaffController()->GetGuild<OrderliesGuild>(); }

}  // namespace

// ---- the vehicle

// Over when the clip says so, or at its end: where nothing is animated, time alone moves it.
void TransportFacility::Move(int32_t clip, std::function<void()> then) {
    Animator& animator = *Owner().Get<Animator>();
    animator.Play(clip);
    auto end = [this, then = std::move(then)] {
        // Clearing the subscriptions destroys this closure, so what it still has to call is copied
        // out first. The clearing also drops the other ending, timer or callback, so the call is
        // made once.
        std::function<void()> call = then;
        moving.Clear();  // and this with it
        call();
    };
    const std::vector<PreparedClip>* clips = animator.clips->Find(clip);
    // A clip still under way loses its ending here, and what was to follow it is not called.
    moving.Clear();
    moving += After(clips ? clips->front().length : 0, end);
    moving += Owner().Get<AnimationsCallbackReceiver>()->OnCallback().Subscribe([end] { end(); });
}

void TransportFacility::Leave(std::function<void()> whenGone) { Move(onTheWay, std::move(whenGone)); }

void TransportFacility::StayAway() {
    Owner().Get<Animator>()->Play(onTheWay, 1);
    GoOutdoors();
}

void TransportFacility::ComeBack(std::function<void()> whenBack) {
    Move(returning, [this, whenBack = std::move(whenBack)] {
        // Comes before whenBack, so the vehicle counts as indoors when its room hears of it, even
        // if no clip has called GoIndoors.
        GoIndoors();
        whenBack();
    });
}

void TransportFacility::Disable() {
    // The pending endings hold this object, so none may stay behind once it is disabled.
    moving.Clear();
    FacilityBehaviour::Disable();
}

bool TransportFacility::IsUpgradeForbidden() const {
    // Compares by value: a trip, the return and a reward to be claimed (20, 25 and 30) all lie
    // above ReadyForTrip, which is 10.
    return Room<TransportModule>().Status() > TransportStatus::ReadyForTrip;
}

NavigationDestinations TransportFacility::Destination() const {
    return {NavigationExtensions::PointDestination(*driverExitPoint)};
}

void TransportFacility::OnPostLoadedTier() {
    Owner().Get<Animator>()->Bind();  // its rotors turn, too
    // SetOutdoors reaches the bodies that are there when it is called. A model loaded later has to
    // be told the current state here.
    WorldObjectExtensions::GetOrAddComponent<BaseOutdoorsHandler>(*Model())->SetOutdoors(isOutdoors);
    ShowStatus();
}

void TransportFacility::SetOutdoors(bool to) {
    isOutdoors = to;
    for (const Weak<BaseOutdoorsHandler>& body : transportRoot->Below<BaseOutdoorsHandler>(true)) body->SetOutdoors(to);
}

// ---- its driver

SequenceSSM::States OrderlyTransportTask::States() {
    auto getIn = [this] {
        SceneObject& body = Agent().Transform();
        // Has to be read before SetParent changes it, as OnCancel puts him back under it.
        startParent = body.Parent();
        body.SetParent(vehicle->transportRoot.Get(), Keep::World);
        body.Get<BaseOutdoorsHandler>()->SetOutdoors(vehicle->IsOutdoors());
        Agent().MovementBehaviour().PutAt(vehicle->driverInfo->WarpPoint());
    };
    // The last state has no end of its own: the driver keeps his seat until the task is cancelled,
    // which Arrive does.
    return {Make<NavMeshWarp>(Agent(), vehicle->driverExitPoint->World().position), Make<ActionState>(getIn),
            InteractionBuilder(*vehicle->driverInfo).WaitAndOnwards(0).WaitForever().Build(Agent())};
}

void OrderlyTransportTask::OnCancel() {
    if (!startParent) return;  // he had not got in yet
    SceneObject& body = Agent().Transform();
    // Comes before the check of the vehicle, so he gets his old parent back even when the vehicle
    // is gone.
    body.SetParent(startParent.Get(), Keep::World);
    if (!vehicle) return;
    Agent().MovementBehaviour().PutAt(vehicle->driverExitPoint->World());
    body.Get<BaseOutdoorsHandler>()->SetOutdoors(false);
}

// ---- the room

void TransportModule::SetEntity(const Ref<::Entity>& to) {
    FacilitiesModuleController::SetEntity(to);
    status = StatusOf(*to);
    // The fallback is Preparing, the value 0. It counts as in the room, so no trip is assumed.
    if (NameOf(Status()).empty()) status->status = {};  // by a damaged save
}

void TransportModule::PrimeInitialization() {
    std::vector<Ref<ModuleController>> alike = Game::CurrentCenter->GetModules(ModuleType());
    // Counts from 1 in the order of GetModules: the second room of its kind gets 2, which
    // ModuleInvariant puts after the type.
    number = int(std::ranges::find(alike, Ref<ModuleController>(this)) - alike.begin()) + 1;
    for (const Weak<IFacility>& facility : Facilities())
        if (auto* found = dynamic_cast<TransportFacility*>(facility.Get())) vehicle = *found;
    if (!vehicle) throw Error("{} has no vehicle among its equipment.", Entity().ToString());
}

std::string TransportModule::ModuleInvariant() const { return fmt::format("{}{}", ModuleType(), number); }

void TransportModule::DisableSendMessages() {
    // The wait for the return ends in a call to this room, so it must not outlast it.
    if (trip) trip->Cancel();
    HideSign();
    FacilitiesModuleController::DisableSendMessages();
}

void TransportModule::SetStatus(TransportStatus to) {
    status->status = to;
    Changed();
}

void TransportModule::Changed() {
    vehicle->ShowStatus();
    onChanged.Publish();
}

// What has happened since the player was here, he doesn't see.
void TransportModule::PrepareModule() {
    ShowSign();
    if (Status() == TransportStatus::InTheTrip) {
        // The start isn't saved but worked out backwards: a finish at 15:00 and a tier of 1800
        // seconds give 14:30.
        DateTime start = status->tripFinish - Seconds(TripSeconds());
        BeginByNow(start, status->tripFinish);
        if (status->tripFinish > App::Time()) {
            AwaitReturn();
            vehicle->StayAway();
            return;
        }
    }
    // Reached after a trip that ended meanwhile, and with a save made during Returning. No clip is
    // played, the vehicle simply counts as back. ReadyForClaim is in the room already and stays.
    if (!IsInTheRoom()) SetStatus(OnBack());
}

void TransportModule::InnerOnFacilityUpgrade(IFacility&, int, const FacilityTier&, const FacilityTier&) {
    Changed();
    // ShowSign does nothing while the room lacks something, so there may be no sign yet. During a
    // trip it is left to the ends of the clips.
    if (!sign && IsInTheRoom()) ShowSign();
}

void TransportModule::ShowSign() {
    if (EffectsManager::Instance() && !LackOf(*this))  // which has a sign of its own
        sign = EffectsManager::Instance()->Show(vehicle->indicator, vehicle->Owner(), Ref<ModuleController>(this));
}
void TransportModule::HideSign() {
    if (sign) sign->Stop();
}

// ---- a trip

float TransportModule::TripSeconds() const {
    constexpr float unlessSaid = 3600;
    float seconds = vehicle->CurrentTierInfo().time;
    // A tier without a time takes an hour, so no trip has length 0.
    return seconds > 0 ? seconds : unlessSaid;
}

TimeSpan TransportModule::TripTimeLeft() const {
    // Held at 0 for the moment between the finish and Return.
    return Status() == TransportStatus::InTheTrip ? std::max(status->tripFinish - App::Time(), TimeSpan()) : TimeSpan();
}

bool TransportModule::IsOrderlyReady() const {
    return Status() == TransportStatus::ReadyForTrip && Orderlies() && Orderlies()->IsAnyoneReadyForRaid();
}

bool TransportModule::SendToTrip() {
    if (Status() != TransportStatus::ReadyForTrip) return false;
    auto drive = Make<OrderlyTransportTask>(*vehicle);
    // Nothing of the room is written before a driver is found, so a refusal leaves nothing to
    // undo.
    if (!Orderlies() || !Orderlies()->TrySendToTrip(drive)) return false;
    driver = *drive;
    // Must come before AwaitReturn, which reads it to build the wait.
    status->tripFinish = App::Time() + Seconds(TripSeconds());
    AwaitReturn();
    HideSign();
    vehicle->Leave([this] { ShowSign(); });
    SetStatus(TransportStatus::InTheTrip);
    // Rounded up to whole minutes: 90 seconds are passed on as 2. The status is set by now, so the
    // derived room finds the trip under way.
    OnSent(ToInt(std::ceil(TripSeconds() / 60)));
    return true;
}

void TransportModule::AwaitReturn() {
    trip = SequenceSSM::CreateAndRun(
        {Make<WaitDateTimeState>(status->tripFinish), Make<ActionState>([this] { Return(); })}, this);
}

void TransportModule::Return() {
    // If the game is saved during the clip, PrepareModule finds the vehicle out of the room and
    // finishes the return.
    SetStatus(TransportStatus::Returning);
    HideSign();
    vehicle->ComeBack([this] { Arrive(); });
}

void TransportModule::Arrive() {
    // After a load there is no driver, as PrepareModule resumes a trip without one. Otherwise this
    // ends his wait in the seat and puts him at the exit point.
    if (driver) driver->Cancel();
    SetStatus(OnBack());
    ShowSign();
}
