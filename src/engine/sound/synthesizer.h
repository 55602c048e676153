#pragma once
#include <cstdint>
#include <vector>

struct Score;

constexpr int sampleRate = 44100;
std::vector<int16_t> Synthesize(const Score& score);  // left and right in turn
