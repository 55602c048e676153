#include "engine/world/nav_agent.h"

#include <glm/gtc/constants.hpp>

#include "engine/world/running_list.h"

namespace {
constexpr float onMeshReach = 0.5f;
constexpr float stepOnReach = 5;
constexpr int plansPerFrame = 10;  // after a change of the mesh; the others walk on for some frames

RunningList<NavAgent> running;
int meshVersion = 0, plansLeft = 0;
}  // namespace

void NavAgent::AdvanceAll(float seconds) {
    if (running.Empty()) return;
    meshVersion = NavMesh::Version();
    plansLeft = plansPerFrame;
    running.Each([seconds](NavAgent& agent) {
        if (agent.next < agent.path.corners.size()) agent.Advance(seconds);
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
    Place(*there);
    return true;
}

NavPath NavAgent::PathTo(vec3 target) const { return NavMesh::FindPath(Owner().World().position, target, areaMask); }

void NavAgent::Follow(NavPath to) {
    if (!Running() || !driving || to.status == PathStatus::Invalid) return Stop();
    path = std::move(to);
    next = 0;
    plannedFor = NavMesh::Version();
}

void NavAgent::Stop() {
    path.corners.clear();
    next = 0;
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

void NavAgent::StepOnMesh() {
    vec3 at = Owner().World().position;
    std::optional<vec3> there;
    if (lastWalked && glm::distance(*lastWalked, at) <= stepOnReach)
        there = SampleNavMesh(*lastWalked, onMeshReach, areaMask);
    if (!there) there = SampleNavMesh(at, stepOnReach, areaMask);
    if (there) Place(*there);
}

void NavAgent::Place(vec3 at) {
    lastWalked = at;
    Owner().SetWorld({at, Owner().World().rotation});
}

void NavAgent::Advance(float seconds) {
    if (plannedFor != meshVersion && plansLeft > 0) {
        plansLeft--;
        plannedFor = meshVersion;
        if (NavPath anew = PathTo(path.target); anew.status != PathStatus::Invalid) {
            path = std::move(anew);
            next = 0;
        }
    }
    Pose pose = Owner().World();
    float way = speed * seconds;
    vec3 ahead(0);
    while (next < path.corners.size()) {
        vec3 left = path.corners[next] - pose.position;
        float distance = glm::length(left);
        if (distance > 0.001f) ahead = left;
        if (distance > way) {
            pose.position += left * (way / distance);
            break;
        }
        way -= distance;
        pose.position = path.corners[next++];
    }
    lastWalked = pose.position;

    if (vec2 flat(ahead.x, ahead.z); glm::dot(flat, flat) > 1e-6f) {
        vec3 faces = pose.rotation * vec3(0, 0, 1);
        float yaw = std::atan2(faces.x, faces.z), turn = std::atan2(flat.x, flat.y) - yaw;
        turn = std::remainder(turn, glm::two_pi<float>());
        float most = glm::radians(angularSpeed) * seconds;
        pose.rotation = glm::angleAxis(yaw + std::clamp(turn, -most, most), vec3(0, 1, 0));
    }
    Owner().SetWorld(pose);
}
