/*
 * Moves a body over the navigation mesh and keeps a register of the place that each one stands at
 * or is heading for, so that people keep clear of each other. `MoveTo` drops the former movement,
 * claims the target and hops back to the mesh if the agent is not driving. Then `Go` follows a
 * path, tries once more after a moment, and at last climbs out or gives up. `whenOver` is both the
 * caller's callback and the sign that a movement is under way. `MoveState` and `NavMeshWarp` offer
 * all this as steps of a task.
 */
#include "world/movement.h"

#include <algorithm>

#include "agents/agent.h"
#include "app/time/time_scale.h"
#include "core/util/world_object_extensions.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/flow/loop.h"
#include "engine/world/squares.h"
#include "world/animation_commands.h"

namespace {
constexpr float leastSecondsToNextTry = 0.5f, mostSecondsToNextTry = 1.5f;
constexpr float stopFade = 0.2f;
constexpr float elbowRoom = 1.45f;       // between people who stand: as wide as a head
// Must stay above `elbowRoom`: in the first ring two neighbours, 60 degrees apart, also stand just
// 1.5 from each other.
constexpr float ringWidth = 1.5f;        // between those who gather around one place
constexpr float fastestWalkedScale = 5;  // of time; beyond it people are simply there

Squares<Weak<MovementBehaviour>, 2> everybody;  // by the place that each has taken

// Around somebody, the nearest first: rings of 6, 12, 18 and 24 places, each with its elbow room.
std::vector<vec3> RingsOfPlaces() {
    constexpr int rings = 4;
    std::vector<vec3> places;
    for (int ring = 1; ring <= rings; ring++)
        for (int side = 0; side < 6 * ring; side++)
            places.push_back(Turn({0, 60.f / float(ring) * float(side), 0}) * vec3(0, 0, ringWidth * float(ring)));
    return places;
}

// The nearest point of the mesh, however far.
std::optional<vec3> NearestOnMesh(vec3 point, uint16_t areaMask) {
    // Tries 5, 20, 80 and 320 units, the smallest first.
    for (float radius = 5; radius < 1000; radius *= 4)
        if (std::optional<vec3> found = SampleNavMesh(point, radius, areaMask)) return found;
    return {};
}
}  // namespace

bool NavMeshSystem::PointIsOnNavMesh(vec3 point, uint16_t areaMask) {
    return SampleNavMesh(point, 0.2f, areaMask).has_value();
}

// ---- a body

void MovementBehaviour::OnAwake() {
    animator = Owner().Get<::Animator>();
    navMeshAgent = Owner().Get<::NavAgent>();
    // Before `BindHead`, which hangs it onto the head; without a head it stays on the owner.
    effectsRoot = SceneObject::New("Above", &Owner());
    BindHead(Owner());
}

void MovementBehaviour::BindHead(SceneObject& look) {
    if (Weak<SceneObject> head = WorldObjectExtensions::FindGrandChild(look, "head"))
        effectsRoot->SetParent(&*head, Keep::Local);
}

void MovementBehaviour::OnEnable() { TakePlace(); }
void MovementBehaviour::OnDisable() {
    LeavePlace();  // first: whatever fails below, nobody finds him there any more
    InterruptMovement();
}

// ---- a place for everybody

void MovementBehaviour::TakePlace(vec3 at) {
    // The old entry goes first, so that each has one at most; whoever is not running is left
    // without.
    LeavePlace();
    if (!Running()) return;
    everybody.Add(at, *this);
    place = at;
}

void MovementBehaviour::LeavePlace() {
    // Looked up by the place it was added under, so `place` may change only together with
    // `everybody`.
    if (place) everybody.Remove(*place, [this](const Weak<MovementBehaviour>& one) { return one.Get() == this; });
    place.reset();
}

bool MovementBehaviour::IsFree(vec3 at) const {
    return !everybody.AnyBetween(at - elbowRoom, at + elbowRoom, [&](const Weak<MovementBehaviour>& other) {
        if (other.Get() == this || glm::distance(*other->place, at) >= elbowRoom) return false;
        // A target counts while its owner is still on his way; otherwise a place counts only if
        // his body is really there.
        return other->PerformingMovement() ||  // else a car may have taken him along
               glm::distance(other->Owner().World().position, at) < elbowRoom;
    });
}

vec3 MovementBehaviour::FreePlaceAt(vec3 wanted) const {
    if (IsFree(wanted)) return wanted;
    static const std::vector<vec3> around = RingsOfPlaces();
    uint16_t mask = navMeshAgent->areaMask;
    for (vec3 way : around) {
        vec3 at = wanted + way;
        // The straight way from `wanted` keeps him from being sent behind a wall. If none of the
        // 60 places will do, he gets `wanted` after all.
        if (IsFree(at) && NavMeshSystem::PointIsOnNavMesh(at, mask) && NavMesh::IsStraight(wanted, at, mask)) return at;
    }
    return wanted;
}

// ---- on his way

void MovementBehaviour::MoveTo(const Way& to, std::function<void(bool)> call) {
    InterruptMovement();
    way = to;
    if (!way.arriveDistance) way.target = FreePlaceAt(way.target);
    whenOver = std::move(call);
    TakePlace(way.target);
    navMeshAgent->speed = way.speed * TimeScale::Scale;
    std::optional<vec3> floor = navMeshAgent->IsDriving() ? std::nullopt : navMeshAgent->PlaceToStand();
    if (floor)
        Hop({*floor, Owner().World().rotation}, [this] {
            // An interruption completes the hop and so gets here too, but it has emptied
            // `whenOver` by then, and nothing may start.
            if (whenOver) Start();
        });
    else Start();
}

void MovementBehaviour::Start() {
    navMeshAgent->SetDriving(true);
    Go(false);
}

void MovementBehaviour::Go(bool lastTry) {
    if (!navMeshAgent->OnMesh())
        if (auto nearest = NearestOnMesh(Owner().World().position, navMeshAgent->areaMask))
            navMeshAgent->Warp(*nearest);
    float enough = way.arriveDistance.value_or(navMeshAgent->stoppingDistance);
    if (glm::distance(Owner().World().position, way.target) < enough) return End(true);
    // The first failure waits and goes again with `lastTry` set; the next one climbs out or ends
    // with false.
    auto tryAgain = [this, lastTry] {
        if (lastTry) return TryClimbOut() ? void() : End(false);
        StandStill(stopFade);
        // Never two at once: they would climb over the wall between them, each to where the other one was, for ever.
        nextTry = After(Chance().Float(leastSecondsToNextTry, mostSecondsToNextTry), [this] { Go(true); });
    };
    NavPath path = navMeshAgent->PathTo(way.target);
    if (path.status == PathStatus::Invalid) return tryAgain();
    animator->groundSpeed = navMeshAgent->speed;
    AnimationCommandBuffer::PlayState(animator, way.animation, {true, way.fadeTime});
    // `tryAgain` is copied, as the walk outlasts this call.
    navMeshAgent->Follow(std::move(path), enough, [this, tryAgain](bool reached) { reached ? End(true) : tryAgain(); });
}

// Somebody has put up equipment around him.
bool MovementBehaviour::TryClimbOut() {
    constexpr float farthest = 8;
    vec3 here = Owner().World().position;
    std::optional<vec3> beyond = NavMesh::WayOut(here, way.target, navMeshAgent->areaMask);
    if (!beyond || glm::distance(*beyond, here) > farthest) return false;
    Hop({*beyond, Owner().World().rotation}, [this, beyond] {
        if (whenOver) navMeshAgent->Warp(*beyond) ? Go(true) : End(false);
    });
    // Says only that a hop has begun: the outcome comes after it, from `Go` or `End`.
    return true;
}

void MovementBehaviour::StandStill(float fadeTime) {
    animator->groundSpeed = 0;
    AnimationCommandBuffer::PlayState(animator, AnimHashes::Idle, {true, fadeTime});
}

void MovementBehaviour::End(bool arrived) {
    navMeshAgent->Stop();
    StandStill(way.fadeTime);
    if (vec3 from = Owner().World().position; !arrived)
        Log::Warning("{} finds no way from {:.1f}, {:.1f}, {:.1f} to {:.1f}, {:.1f}, {:.1f}.", Owner().Name(), from.x,
                     from.y, from.z, way.target.x, way.target.y, way.target.z);
    // From now on he holds the spot where he stands, no longer the target.
    TakePlace();
    // Emptied before the call, since the callback may begin the next `MoveTo`, whose own
    // `whenOver` must remain.
    if (auto call = std::exchange(whenOver, nullptr)) call(arrived);
}

void MovementBehaviour::InterruptMovement() {
    // Emptied before the hop is completed, or the callback of the hop would start the very walk
    // that is being stopped.
    bool wasMoving = bool(std::exchange(whenOver, nullptr));
    if (hop) hop->Complete();
    // Whoever was put on a chair keeps the place that `PutAt` took for him.
    if (!wasMoving) return;
    TakePlace();
    nextTry.End();
    if (!animator || !navMeshAgent) return;  // his body falls apart
    navMeshAgent->Stop();
    StandStill(stopFade);
}

void MovementBehaviour::PutAt(const Pose& pose) {
    InterruptMovement();
    // After the interruption, which may itself take the place where he stands now.
    TakePlace(pose.position);
    constexpr float aStep = 0.5f;
    if (glm::distance(pose.position, Owner().World().position) < aStep) {
        Owner().SetWorld({pose.position, Owner().World().rotation});
        return navMeshAgent->TurnTo(pose.rotation);
    }
    // The next `MoveTo` sees by this that he has to hop back to the mesh first.
    navMeshAgent->SetDriving(false);
    Hop(pose);
}

bool MovementBehaviour::WarpTo(vec3 point) {
    InterruptMovement();
    navMeshAgent->SetDriving(true);
    bool isThere = navMeshAgent->Warp(point);
    TakePlace();
    return isThere;
}

void MovementBehaviour::Hop(const Pose& to, std::function<void()> then) {
    constexpr float seconds = 0.2f, height = 0.6f;
    Pose from = Owner().Local();
    // Only for a moment, to learn the goal in the parent's space; `show(0)` takes him back before
    // the hop begins.
    Owner().SetWorld(to);
    auto show = [this, from, there = Owner().Local()](float share) {  // what he hops onto may move
        vec3 at = glm::mix(from.position, there.position, share);
        // A parabola: 0.45 up at a quarter of the way, 0.6 at half, nothing at both ends.
        at.y += height * 4 * share * (1 - share);
        Owner().SetLocal({at, glm::slerp(from.rotation, there.rotation, share)});
    };
    show(0);
    hop = TweenTo<float>(
        Owner(), [] { return 0.f; }, show, 1, seconds / TimeScale::Scale);
    hop->SetEase(Ease::Linear)->OnComplete([this, then = std::move(then)] {
        // Taken out first, as `then` may begin another hop; `over` keeps the tween alive while its
        // own callback runs.
        Ref<Tween> over = std::exchange(hop, nullptr);
        if (then) then();
    });
    hop->Play();
}

// ---- steps

MoveState::MoveState(IAgent& agent, vec3 destination, Options options)
    : agent(agent), destination(destination), options(options) {}

void MoveState::PerformState() {
    MovementBehaviour::Way way{.target = destination,
                               .speed = options.customSpeed,
                               .animation = options.animation,
                               .fadeTime = options.fadeTime,
                               .arriveDistance = options.arriveDistance};
    if (options.mode == MoveMode::Walk) way.speed = agent->WalkSpeed(), way.animation = AnimHashes::Walk;
    if (options.mode == MoveMode::Run) way.speed = agent->RunSpeed(), way.animation = AnimHashes::Run;
    if (!way.animation) way.animation = way.speed > agent->WalkSpeed() ? AnimHashes::Run : AnimHashes::Walk;

    // With a time set, arrival completes nothing and the clock decides: 6 seconds at scale 2 are
    // over after 3. Finding no way still fails.
    if (options.completeTime)
        work += After(*options.completeTime / TimeScale::Scale, [this] { InterruptAndComplete(); });
    auto whenOver = [this](bool arrived) {
        if (!arrived) Fail();
        else if (!options.completeTime) Complete();
    };
    if (TimeScale::Scale > fastestWalkedScale) {
        whenOver(agent->MovementBehaviour().WarpTo(destination));
    } else {
        agent->MovementBehaviour().MoveTo(way, whenOver);
    }
}

void MoveState::InterruptAndComplete() {
    // First, so that the movement can no longer report an end of its own.
    agent->MovementBehaviour().InterruptMovement();
    Complete();
}

void MoveState::Cancel() {
    if (agent) agent->MovementBehaviour().InterruptMovement();
    Fail();
}

void NavMeshWarp::Enter(SequenceSSM& machine) {
    // The step completes whether or not the warp succeeds.
    agent->MovementBehaviour().WarpTo(point);
    machine.StateCompleted(*this);
}
