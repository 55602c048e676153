#pragma once
#include "engine/world/navigation.h"

// Walks its object along paths of the navigation mesh. Agents do not avoid each other, so each arrives in time.
class NavAgent : public Behaviour {
public:
    float speed = 10;               // units a second
    float angularSpeed = 720;       // degrees a second
    float stoppingDistance = 0.3f;  // for whoever compares it with `Remaining`; the agent itself walks to the end
    uint16_t areaMask = 0xFFFF;
    FIELDS(speed, angularSpeed, stoppingDistance, areaMask);

    bool OnMesh() const;
    bool Warp(vec3 point);  // to the mesh there; false, and nothing changes, when there is none
    NavPath PathTo(vec3 target) const;
    void Follow(NavPath path);
    void Stop();
    float Remaining() const;  // the way left; 0 without a path

    // Off: the object can be placed freely, on a bed or in a car. On again: it stands on the mesh, where it walked last
    // or else nearby.
    void SetDriving(bool on);

    static void AdvanceAll(float seconds);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Advance(float seconds);
    void StepOnMesh();
    void Place(vec3 at);

    NavPath path;
    size_t next = 0;     // corner
    int plannedFor = 0;  // version of the mesh
    std::optional<vec3> lastWalked;
    bool driving = true;
};
