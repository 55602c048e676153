/*
 * Produces a repeatable sequence from one 64-bit state, which Next advances for both Int and
 * Float.
 */
#include "engine/base/random.h"

#include <random>

// SplitMix64: a counter whose bits are stirred.
uint32_t Random::Next() {
    uint64_t bits = state += 0x9E3779B97F4A7C15;
    bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EB;
    return uint32_t((bits ^ (bits >> 31)) >> 32);
}

int Random::Int(int min, int end) {
    if (end <= min) return min;
    // Widened first, since the distance between two ints can exceed an int.
    uint64_t count = uint64_t(int64_t(end) - min);
    // Scales 32 random bits to the range: with a count of 6, a draw of 2^31 gives 3.
    return int(min + int64_t(Next() * count >> 32));
}

float Random::Float(float min, float max) {
    double part = double(Next()) / UINT32_MAX;
    return float(min + (double(max) - min) * part);
}

Random& Chance() {
    static Random random(std::random_device{}());
    return random;
}
