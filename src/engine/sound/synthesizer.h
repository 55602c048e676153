#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/math.h"
#include "engine/sound/score.h"

constexpr int sampleRate = 44100;

// Plays a score bit by bit, as somebody hears it: minutes of music are there at once and fill no memory. The score has
// to stay where it is meanwhile.
class Performance {
public:
    Performance(const Score& score, bool loops);
    ~Performance();
    std::span<vec2> Play(size_t frames);  // the next ones, left and right; good until it plays on

private:
    class Voice;
    struct Room;
    const Score& score;
    const size_t round;  // frames until a loop begins again
    const bool loops;
    size_t time = 0, coming = 0;  // frames of this round; the next note
    std::vector<Voice> voices;    // those that still sound
    std::unique_ptr<Room> left, right;
    std::vector<vec2> mix;
};

// As the sound card wants them.
void WriteSamples(std::span<const vec2> frames, int16_t* to);
std::vector<int16_t> Synthesize(const Score& score);  // all of it
