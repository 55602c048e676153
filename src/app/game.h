#pragma once
#include "engine/base/object.h"

class GemsController;
class MoneyController;
class TimeSystem;

// The door to the one running game.
struct Game {
    static inline Weak<::TimeSystem> TimeSystem;
    static inline Weak<::GemsController> GemsController;
    static inline Weak<::MoneyController> MoneyController;  // of the center the player is in
};
