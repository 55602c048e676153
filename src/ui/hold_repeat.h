#pragma once
#include <algorithm>

#include "engine/base/fields.h"

// The rhythm of clicks while something is held: every `maxInterval`, ever faster down to `minInterval`.
struct HoldRepeat {
    float maxInterval = 0.3f, minInterval = 0.06f;  // seconds
    FIELDS(maxInterval, minInterval);

    void Start() {
        timePassed = 0;
        count = 0;
        currentInterval = maxInterval;
    }
    bool Advance(float seconds) {  // true: click now
        timePassed += seconds;
        if (timePassed <= currentInterval) return false;
        timePassed = 0;
        currentInterval = std::clamp(1.0f / float(++count), minInterval, maxInterval);
        return true;
    }

private:
    float currentInterval = 0, timePassed = 0;
    int count = 0;
};
