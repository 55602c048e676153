/*
 * Gives a place back once: `over` is set before the callback runs, so calling again from inside it
 * does nothing.
 */
#include "agents/booking.h"

#include "engine/base/log.h"
#include "engine/flow/loop.h"

void Booking::GiveBack() {
    if (std::exchange(over, true)) return;
    auto call = std::exchange(whenFree, {});
    if (call && !Loop::Ended()) Guard("what follows a place that is free again", {}, call);
}
