#pragma once
#include "engine/base/enum.h"

// When a center wakes what lives in it: each turn once the one before is awake. To sleep it goes the other way round.
ENUM(CenterTurn,
     Rooms,     // and sectors
     Halls,     // blocks and what belongs to a whole sector
     Offices,   // and cells
     Generic,   // rooms without rules of their own
     Mechanics  // what has no room
);

// A main controller that wakes and sleeps with its center. Others, people among them, are up to whoever made them.
class ICenterResident {
public:
    virtual CenterTurn Turn() const = 0;

protected:
    ~ICenterResident() = default;
};
