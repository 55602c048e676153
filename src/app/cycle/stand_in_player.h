#pragma once
#include "engine/base/object.h"

// Somebody plays in the player's place, as an autopilot does: then no lesson teaches, and nobody waits to be seen.
// The registry of services has him, or nobody.
class IStandInPlayer : public Object {
public:
    virtual void OnCenterLoad() = 0;
    virtual void OnCenterUnload() = 0;
};
