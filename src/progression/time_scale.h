#pragma once

// How many times faster than real the game is simulated. Only the autopilot changes it.
struct TimeScale {
    static inline float Scale = 1;
    static void SetTimeScale(float to) {
        if (to >= 0.01f) Scale = to;
    }
};
