/*
 * Synthesises the samples at the first request and hands out the kept vector afterwards.
 */
#include "engine/sound/sound.h"

#include "engine/sound/synthesizer.h"

const std::vector<int16_t>& Sound::Samples() const {
    if (samples.empty()) samples = Synthesize(score);
    return samples;
}
