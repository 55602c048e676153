#pragma once
#include <functional>

#include "engine/world/navigation.h"

// Walks its object along paths of the navigation mesh: first it turns, then it goes. Agents do not avoid each other, so
// each arrives in time.
class NavAgent : public Behaviour {
public:
    float speed = 10;               // units a second
    float angularSpeed = 720;       // degrees a second
    float stoppingDistance = 0.3f;  // for whoever is content with being near; the agent itself walks to the end
    uint16_t areaMask = 0xFFFF;
    FIELDS(speed, angularSpeed, stoppingDistance, areaMask);

    bool OnMesh() const;
    bool Warp(vec3 point);  // to the mesh there; false, and nothing changes, when there is none
    NavPath PathTo(vec3 target) const;
    // `whenThere` is called once, when not more than `within` of the way is left, and hears whether that is the target:
    // a partial path ends elsewhere. The agent has stopped then.
    void Follow(NavPath path, float within = 0, std::function<void(bool)> whenThere = {});
    void TurnTo(quat rotation);  // on the spot
    void Stop();
    float Remaining() const;  // the way left; 0 without a path

    // Off: the object can be placed freely, on a bed or in a car. On again: it stands on the mesh, where it walked last
    // or else nearby.
    void SetDriving(bool on);
    bool IsDriving() const { return driving; }
    std::optional<vec3> PlaceToStand() const;  // where it will stand then

    static void AdvanceAll(float seconds);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    bool IsMoving() const { return next < path.corners.size() || facing; }
    void Advance(float seconds);
    void End();
    float Turn(quat& rotation, float yaw, float seconds) const;
    void StepOnMesh();
    void Place(const Pose& pose);

    NavPath path;
    size_t next = 0;     // corner
    int plannedFor = 0;  // version of the mesh
    float within = 0;
    std::function<void(bool)> whenThere;
    std::optional<float> facing;  // turns there, in radians
    std::optional<vec3> lastWalked;
    bool driving = true;
};
