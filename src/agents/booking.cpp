#include "agents/booking.h"

#include "engine/base/log.h"

void Booking::GiveBack() {
    if (std::exchange(over, true)) return;
    if (auto call = std::exchange(whenFree, {})) Guard("what follows a place that is free again", {}, call);
}
