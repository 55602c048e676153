#include "engine/sound/synthesizer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/math.h"
#include "engine/sound/score.h"

namespace {

// A sine close enough for the ear; phase and result in turns and -1..1.
float Sine(float phase) {
    float x = 2 * phase - 1, y = 4 * x * (std::abs(x) - 1);
    return y + 0.225f * (y * std::abs(y) - y);
}

// Rounds the jump of a wave, which would ring with false tones otherwise.
float Jump(float phase, float step) {
    if (phase < step) return phase /= step, 2 * phase - phase * phase - 1;
    if (phase > 1 - step) return phase = (phase - 1) / step, phase * phase + 2 * phase + 1;
    return 0;
}

float Later(float phase, float by) { return phase + by < 1 ? phase + by : phase + by - 1; }

class Synthesizer {
public:
    explicit Synthesizer(size_t frames) : mix(frames) {}
    void Add(const Score::Note& note, const Tone& tone);
    std::vector<vec2> mix;

private:
    float Noise() { return float(int32_t(noise = noise * 1664525 + 1013904223)) / 2147483648.0f; }
    uint32_t noise = 1;
};

void Synthesizer::Add(const Score::Note& note, const Tone& tone) {
    size_t from = size_t(note.start * sampleRate), held = size_t(note.length * sampleRate);
    size_t fading = size_t(std::max(tone.release, 0.003f) * sampleRate);
    size_t count = std::min(held + fading, mix.size() - std::min(from, mix.size()));
    float attack = 1 / (std::max(tone.attack, 0.002f) * sampleRate);
    float decay = tone.decay > 0 ? std::exp(-1.1f / (tone.decay * sampleRate)) : 1;
    double frequency = note.frequency * std::exp2(tone.tune / 12);
    // The filter opens with the pitch, so that high notes are not lost.
    double edge = frequency * std::exp2((1 - std::clamp(tone.softness, 0.0f, 1.0f)) * 5);
    float opening = tone.softness > 0 ? float(1 - std::exp(-6.283 * std::min(edge, 18000.0) / sampleRate)) : 1;
    float angle = (std::clamp(tone.side, -1.0f, 1.0f) + 1) * 0.7854f;
    vec2 sides = tone.volume * 1.4142f * vec2(std::cos(angle), std::sin(angle));

    float phase = 0, step = 0, first = 0, second = 0, level = 1, last = Noise(), next = Noise();
    for (size_t i = 0; i < count; i++) {
        if (i % 32 == 0) {
            double time = double(i) / sampleRate, way = std::min(time / note.length, 1.0);
            double bend = tone.slide * way + tone.vibrato * std::sin(time * 33) * std::min(time * 3, 1.0);
            step = float(frequency * std::exp2(bend / 12) / sampleRate);
            if (tone.wave == Wave::Noise) step = std::min(step * 8, 1.0f);
        }
        float value = 0;
        switch (tone.wave) {
            case Wave::Sine: value = Sine(phase); break;
            case Wave::Triangle: value = 1 - 4 * std::abs(Later(phase, 0.25f) - 0.5f); break;
            case Wave::Square:
                value = (phase < 0.5f ? 1.0f : -1.0f) + Jump(phase, step) - Jump(Later(phase, 0.5f), step);
                break;
            case Wave::Saw: value = 2 * phase - 1 - Jump(phase, step); break;
            case Wave::Noise: value = last + (next - last) * phase; break;
        }
        phase += step;
        if (phase >= 1) {
            phase -= 1;
            last = std::exchange(next, Noise());
        }
        first += opening * (value - first);
        second += opening * (first - second);

        level *= decay;
        float loudness = std::min(float(i) * attack, 1.0f) * level;
        if (i > held) {
            float left = 1 - float(i - held) / float(fading);
            loudness *= left * left;
        }
        mix[from + i] += second * loudness * sides;
    }
}

// A delay that feeds itself, a little darker each time.
struct Echo {
    Echo(int length, float kept) : line(size_t(length)), kept(kept) {}
    float Pass(float value) {
        float out = line[at];
        dark += 0.6f * (out - dark);
        line[at] = value + dark * kept;
        if (++at == line.size()) at = 0;
        return out;
    }
    // Spreads the echoes without colouring them.
    float Spread(float value) {
        float old = line[at], in = value + old * kept;
        line[at] = in;
        if (++at == line.size()) at = 0;
        return old - in * kept;
    }
    std::vector<float> line;
    float kept, dark = 0;
    size_t at = 0;
};

struct Room {
    explicit Room(int wider)
        : walls{{1187 + wider, 0.8f}, {1373 + wider, 0.79f}, {1559 + wider, 0.78f}, {1777 + wider, 0.77f}},
          spread{{241 + wider, 0.5f}, {613 + wider, 0.5f}} {}
    float Pass(float value) {
        float out = 0;
        for (Echo& wall : walls) out += wall.Pass(value);
        for (Echo& one : spread) out = one.Spread(out);
        return out * 0.25f;
    }
    Echo walls[4], spread[2];
};

void AddRoom(std::vector<vec2>& mix, float amount) {
    Room left(0), right(37);
    for (vec2& frame : mix) {
        float middle = (frame.x + frame.y) * 0.5f;
        frame += amount * vec2(left.Pass(middle), right.Pass(middle));
    }
}

}  // namespace

std::vector<int16_t> Synthesize(const Score& score) {
    size_t frames = size_t(score.length * sampleRate);
    size_t ringing = score.loop ? size_t((roomTail + 4) * sampleRate) : 0;
    Synthesizer synthesizer(frames + ringing);
    for (const Score::Note& note : score.notes) synthesizer.Add(note, score.tones[size_t(note.tone)]);
    if (score.room > 0) AddRoom(synthesizer.mix, score.room);

    std::vector<vec2>& mix = synthesizer.mix;
    for (size_t i = frames; i < mix.size() && frames > 0; i++) mix[i % frames] += mix[i];
    std::vector<int16_t> samples(frames * 2);
    for (size_t i = 0; i < samples.size(); i++)
        samples[i] = int16_t(std::clamp(mix[i / 2][int(i % 2)], -1.0f, 1.0f) * 32767);
    return samples;
}
