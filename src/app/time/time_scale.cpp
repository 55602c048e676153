/*
 * Counts simulated seconds, adding up those passed at the old speed before a new one applies;
 * speeds below 0.01 are ignored.
 */
#include "app/time/time_scale.h"

#include "engine/flow/loop.h"

void TimeScale::SetTimeScale(float to) {
    if (to < 0.01f) return;
    passed = Passed();
    since = Loop::RealTime();
    Scale = to;
}

double TimeScale::Passed() { return passed + (Loop::RealTime() - since) * Scale; }
