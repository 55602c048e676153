#pragma once
#include "engine/base/object.h"

class TimeSystem;

// The door to the one running game.
struct Game {
    static inline Weak<::TimeSystem> TimeSystem;
};
