#include "engine/sound/sound.h"

#include <atomic>
#include <thread>

#include "engine/sound/synthesizer.h"

struct Sound::Rendering {
    std::vector<int16_t> samples;
    std::atomic<bool> done = false;
};

const std::vector<int16_t>* Sound::Samples() const {
    if (!rendering) {
        rendering = std::make_shared<Rendering>();
        auto render = [result = rendering, score = score] {
            result->samples = Synthesize(score);
            result->done = true;
        };
        if (score.length < 3) render();  // takes some milliseconds at most
        else std::thread(render).detach();
    }
    return rendering->done ? &rendering->samples : nullptr;
}
