#pragma once
#include "engine/base/object.h"
#include "engine/flow/message_broker.h"

class CenterController;
class GemsController;
class MoneyController;
class TimeSystem;

// The door to the one running game.
struct Game {
    static inline ::MessageBroker MessageBroker;
    static inline Weak<::TimeSystem> TimeSystem;
    static inline Weak<::CenterController> CurrentCenter;
    static inline Weak<::GemsController> GemsController;
    static inline Weak<::MoneyController> MoneyController;  // of the center the player is in
};
