#pragma once
#include "agents/agent.h"
#include "core/state_machines/states.h"
#include "engine/base/name_hash.h"
#include "ui/lesson_tags.h"

// What lessons do with those who arrive.

class StartTruckStep : public InstantState {  // now, with so many
public:
    int patientsAmount = 8;
    FIELDS(patientsAmount);
    void Enter(SequenceSSM& machine) override;
};

// Follows the truck from where it passes a tagged place on, until its patients get off.
class WaitForTruckArriving : public InterruptibleState {
public:
    LessonTag interceptionPointTag, truckTag;
    vec2 offset{0};                  // along x and z
    vec3 truckOppositeDirection{0};  // against its way
    float delay = 2;                 // seconds, once it stands
    FIELDS(interceptionPointTag, truckTag, offset, truckOppositeDirection, delay);

private:
    void PerformState() override;
    void InterruptAndComplete() override { Fail(); }
};

bool HasRoomFor(Gender gender);  // a bed, or a cell to build for him

// Somebody special lives here from now on, and the view follows him. Without a free bed the next cell is built for him.
class PrepareSpecialPatientStep : public InstantState {
public:
    NameId config;
    Gender gender{};
    vec2 offset{0};  // along x and z
    float zoom = 0;  // half the height that is seen; 0: as before
    FIELDS(config, gender, offset, zoom);
    void Enter(SequenceSSM& machine) override;
};
