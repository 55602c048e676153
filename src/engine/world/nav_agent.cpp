#include "engine/world/nav_agent.h"

#include <glm/gtc/constants.hpp>

#include "engine/base/log.h"
#include "engine/world/running_list.h"

namespace {
constexpr float onMeshReach = 0.5f;
constexpr float stepOnReach = 5;
constexpr int plansPerFrame = 10;         // after a change of the mesh; the others walk on for some frames
constexpr float mostTurnOnTheWay = 0.5f;  // radians; who must turn further stands still for it

RunningList<NavAgent> running;
int meshVersion = 0, plansLeft = 0;
}  // namespace

void NavAgent::AdvanceAll(float seconds) {
    if (running.Empty()) return;
    meshVersion = NavMesh::Version();
    plansLeft = plansPerFrame;
    running.Each([seconds](NavAgent& agent) {
        if (agent.IsMoving()) agent.Advance(seconds);
    });
}

void NavAgent::OnEnable() {
    running.Add(*this);
    if (driving) StepOnMesh();
}

void NavAgent::OnDisable() {
    running.Remove(*this);
    Stop();
    lastWalked.reset();
}

bool NavAgent::OnMesh() const {
    return Running() && driving && SampleNavMesh(Owner().World().position, onMeshReach, areaMask);
}

bool NavAgent::Warp(vec3 point) {
    std::optional<vec3> there = SampleNavMesh(point, 2, areaMask);
    if (!there) return false;
    Stop();
    Place({*there, Owner().World().rotation});
    return true;
}

NavPath NavAgent::PathTo(vec3 target) const { return NavMesh::FindPath(Owner().World().position, target, areaMask); }

void NavAgent::Follow(NavPath to, float endsWithin, std::function<void(bool)> call) {
    Stop();
    if (!Running() || !driving || to.status == PathStatus::Invalid) return;
    path = std::move(to);
    plannedFor = NavMesh::Version();
    within = endsWithin;
    whenThere = std::move(call);
}

void NavAgent::TurnTo(quat rotation) {
    vec3 ahead = rotation * vec3(0, 0, 1);
    facing = std::atan2(ahead.x, ahead.z);
}

void NavAgent::Stop() {
    path.corners.clear();
    next = 0;
    whenThere = nullptr;
    facing.reset();
}

float NavAgent::Remaining() const {
    float way = 0;
    vec3 at = next < path.corners.size() ? Owner().World().position : vec3(0);
    for (size_t i = next; i < path.corners.size(); at = path.corners[i++]) way += glm::distance(at, path.corners[i]);
    return way;
}

void NavAgent::SetDriving(bool on) {
    if (driving == on) return;
    driving = on;
    if (on && Running()) StepOnMesh();
    else Stop();
}

std::optional<vec3> NavAgent::PlaceToStand() const {
    vec3 at = Owner().World().position;
    if (lastWalked && glm::distance(*lastWalked, at) <= stepOnReach)
        if (auto there = SampleNavMesh(*lastWalked, onMeshReach, areaMask)) return there;
    return SampleNavMesh(at, stepOnReach, areaMask);
}

void NavAgent::StepOnMesh() {
    if (std::optional<vec3> there = PlaceToStand()) Place({*there, Owner().World().rotation});
}

void NavAgent::Place(const Pose& pose) {
    lastWalked = pose.position;
    Owner().SetWorld(pose);
}

void NavAgent::Advance(float seconds) {
    Pose pose = Owner().World();
    if (next == path.corners.size()) {
        if (std::abs(Turn(pose.rotation, *facing, seconds)) < 0.01f) facing.reset();
        return Owner().SetWorld(pose);
    }
    if (plannedFor != meshVersion && plansLeft > 0) {
        plansLeft--;
        plannedFor = meshVersion;
        path = PathTo(path.target);
        next = 0;
        if (path.status == PathStatus::Invalid) return End();  // a new wall stands where he goes
    }
    vec3 &at = pose.position, ahead(0);
    for (size_t i = next; i < path.corners.size() && glm::dot(ahead, ahead) < 1e-6f; i++) {
        ahead = path.corners[i] - at;
        ahead.y = 0;
    }
    if (glm::dot(ahead, ahead) > 1e-6f &&
        std::abs(Turn(pose.rotation, std::atan2(ahead.x, ahead.z), seconds)) > mostTurnOnTheWay)
        return Owner().SetWorld(pose);

    float way = speed * seconds;
    bool arrives = false;  // the whole way is measured only near its end
    if (glm::distance(at, path.corners.back()) <= within + way) {
        float left = std::max(Remaining() - within, 0.f);
        arrives = left <= way;
        way = std::min(way, left);
    }
    while (next < path.corners.size()) {
        vec3 left = path.corners[next] - at;
        float distance = glm::length(left);
        if (distance > way) {
            at += left * (way / distance);
            break;
        }
        way -= distance;
        at = path.corners[next++];
    }
    Place(pose);
    if (arrives) End();
}

void NavAgent::End() {
    bool reached = path.status == PathStatus::Complete;
    auto call = std::exchange(whenThere, nullptr);
    Stop();
    if (call) Guard("an arrival", {}, [&] { call(reached); });
}

// Gives what is left to turn, in radians.
float NavAgent::Turn(quat& rotation, float yaw, float seconds) const {
    vec3 faces = rotation * vec3(0, 0, 1);
    float now = std::atan2(faces.x, faces.z), left = std::remainder(yaw - now, glm::two_pi<float>());
    float most = glm::radians(angularSpeed) * seconds, turn = std::clamp(left, -most, most);
    if (turn != 0) rotation = glm::angleAxis(now + turn, vec3(0, 1, 0));
    return left - turn;
}
