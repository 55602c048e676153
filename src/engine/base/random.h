#pragma once
#include <cstdint>

// Numbers that look like chance and come the same way again from the same seed, on every machine.
class Random {
public:
    explicit Random(uint64_t seed) : state(seed) {}
    int Int(int min, int end);          // from `min` up to, not including, `end`; `min` when there is none
    float Float(float min, float max);  // both ends included

private:
    uint32_t Next();
    uint64_t state;
};

// The game's one generator, different at each start. Tests give it a seed of their own.
Random& Chance();
