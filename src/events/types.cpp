#include "events/types.h"

#include "core/register_type.h"

void RegisterEventTypes() {
    // ---- all events

    // ---- their screens

    // ---- Rusty Wastelands

    // ---- Dark Mesa
}
