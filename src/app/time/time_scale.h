#pragma once

// How many times faster than real the game is simulated. Only the autopilot changes it.
struct TimeScale {
    static inline float Scale = 1;
    static void SetTimeScale(float to);
    static double Passed();  // simulated seconds; two readings tell what passed between them

private:
    static inline double passed = 0, since = 0;  // until the last change, and when that was
};
