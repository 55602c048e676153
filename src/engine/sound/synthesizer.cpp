/*
 * Synthesises a Score into stereo frames. Performance::Play goes through the sorted notes, makes a
 * Voice for each one that falls due and lets the sounding voices add themselves to a shared mix,
 * which then passes through the echoes of the room. Voices, echoes and the place in the score live
 * on between calls, so calls must follow one another in order. Synthesize plays a whole score at
 * once, while a long sound is played in pieces; WriteSamples turns either into 16-bit samples.
 */
#include "engine/sound/synthesizer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/math.h"
#include "engine/sound/score.h"

namespace {

// A sine close enough for the ear; phase and result in turns and -1..1.
float Sine(float phase) {
    // A parabola, bent towards the sine: at phase 0.125 it gives 0.75, corrected to 0.708, where
    // the sine has 0.707.
    float x = 2 * phase - 1, y = 4 * x * (std::abs(x) - 1);
    return y + 0.225f * (y * std::abs(y) - y);
}

// Rounds the jump of a wave, which would ring with false tones otherwise.
float Jump(float phase, float step) {
    // The correction runs from -1 to 0 in the step after the jump, and from 0 to 1 in the step
    // before it. Subtracted from a saw, it leads the fall from 1 to -1 through 0.
    if (phase < step) return phase /= step, 2 * phase - phase * phase - 1;
    if (phase > 1 - step) return phase = (phase - 1) / step, phase * phase + 2 * phase + 1;
    return 0;
}

float Later(float phase, float by) { return phase + by < 1 ? phase + by : phase + by - 1; }

size_t Frames(double seconds) { return size_t(seconds * sampleRate); }

}  // namespace

// A note from its first sample to the last of its fading.
class Performance::Voice {
public:
    Voice(const Score::Note& note, const Tone& tone, uint32_t seed);
    void AddTo(std::span<vec2> mix);
    bool IsOver() const { return at == count; }

private:
    struct Oscillator {
        float Noise() { return float(int32_t(noise = noise * 1664525 + 1013904223)) / 2147483648.0f; }
        uint32_t noise;
        // `noise` has to be declared before these, since `last` and `next` draw from it while they
        // are initialised.
        float phase = 0, step = 0, first = 0, second = 0, level = 1, last = Noise(), next = Noise();
    };
    // Pointers and not references, so that voices can be assigned when std::erase_if closes the
    // gaps in their vector.
    const Score::Note* note;
    const Tone* tone;
    Oscillator oscillator;
    double frequency;
    size_t at = 0, held, fading, count;
    float attack, decay, opening;
    vec2 sides;
};

Performance::Voice::Voice(const Score::Note& note, const Tone& tone, uint32_t seed)
    : note(&note), tone(&tone), oscillator{seed} {
    held = Frames(note.length);
    // The lower limits here and at the attack avoid divisions by 0 and the click of a sudden edge.
    fading = Frames(std::max(tone.release, 0.003f));
    count = held + fading;
    attack = 1 / (std::max(tone.attack, 0.002f) * sampleRate);
    // A factor for each sample: after `tone.decay` seconds the level is exp(-1.1), a third.
    decay = tone.decay > 0 ? std::exp(-1.1f / (tone.decay * sampleRate)) : 1;
    frequency = note.frequency * std::exp2(tone.tune / 12);
    // The filter opens with the pitch, so that high notes are not lost.
    double edge = frequency * std::exp2((1 - std::clamp(tone.softness, 0.0f, 1.0f)) * 5);
    opening = tone.softness > 0 ? float(1 - std::exp(-6.283 * std::min(edge, 18000.0) / sampleRate)) : 1;
    // Side 0 gives 45 degrees and so the plain volume on both sides; -1 gives 1.41 times the
    // volume on the left and nothing on the right, which keeps the power equal.
    float angle = (std::clamp(tone.side, -1.0f, 1.0f) + 1) * 0.7854f;
    sides = tone.volume * 1.4142f * vec2(std::cos(angle), std::sin(angle));
}

void Performance::Voice::AddTo(std::span<vec2> mix) {
    Oscillator now = oscillator;  // a copy of its own stays in the processor's registers
    // A note longer than the span goes on at the next call, from the kept `at` and oscillator.
    for (vec2& frame : mix.first(std::min(mix.size(), count - at))) {
        // The pitch is worked out only every 32 frames, about 1378 times a second, to spare the
        // exponentials.
        if (at % 32 == 0) {
            double time = double(at) / sampleRate, way = std::min(time / note->length, 1.0);
            // The slide stays at its end while the note fades, and the vibrato takes a third of a
            // second to grow to its full width.
            double bend = tone->slide * way + tone->vibrato * std::sin(time * 33) * std::min(time * 3, 1.0);
            now.step = float(frequency * std::exp2(bend / 12) / sampleRate);
            // Noise glides between random values and draws a new one at each turn of the phase:
            // 3520 a second for A4.
            if (tone->wave == Wave::Noise) now.step = std::min(now.step * 8, 1.0f);
        }
        float value = 0, phase = now.phase;
        switch (tone->wave) {
            case Wave::Sine: value = Sine(phase); break;
            case Wave::Triangle: value = 1 - 4 * std::abs(Later(phase, 0.25f) - 0.5f); break;
            case Wave::Square:
                value = (phase < 0.5f ? 1.0f : -1.0f) + Jump(phase, now.step) - Jump(Later(phase, 0.5f), now.step);
                break;
            case Wave::Saw: value = 2 * phase - 1 - Jump(phase, now.step); break;
            case Wave::Noise: value = now.last + (now.next - now.last) * phase; break;
        }
        now.phase += now.step;
        if (now.phase >= 1) {
            now.phase -= 1;
            now.last = std::exchange(now.next, now.Noise());
        }
        // Two filters in a row cut the overtones more steeply than one would.
        now.first += opening * (value - now.first);
        now.second += opening * (now.first - now.second);

        now.level *= decay;
        float loudness = std::min(float(at) * attack, 1.0f) * now.level;
        if (at > held) {
            // Squared, so that half-way through the fading a quarter of the loudness is left.
            float left = 1 - float(at - held) / float(fading);
            loudness *= left * left;
        }
        frame += now.second * loudness * sides;
        at++;
    }
    oscillator = now;
}

namespace {

// A delay that feeds itself, a little darker each time.
struct Echo {
    Echo(int length, float kept) : line(size_t(length)), kept(kept) {}
    float Pass(float value) {
        float out = line[at];
        // Each round loses height through this filter and strength through `kept`, which has to
        // stay below 1 for the echo to die away.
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

}  // namespace

struct Performance::Room {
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

Performance::Performance(const Score& score, bool loops) : score(score), round(Frames(score.length)), loops(loops) {
    if (score.room <= 0) return;
    left = std::make_unique<Room>(0);
    right = std::make_unique<Room>(37);
}

// Defined here because Voice and Room are incomplete types in the header, and the members can't be
// destroyed there.
Performance::~Performance() = default;

std::span<vec2> Performance::Play(size_t frames) {
    mix.assign(frames, vec2(0));
    for (std::span<vec2> rest = mix; !rest.empty();) {
        // A part ends where the loop does. A looping score therefore needs a length above 0, or
        // the part would stay empty and this would never end; the Mixer makes looping performances
        // only from 3 seconds on.
        std::span<vec2> part = rest.first(loops ? std::min(rest.size(), round - time) : rest.size());
        for (Voice& voice : voices) voice.AddTo(part);
        for (; coming < score.notes.size(); coming++) {
            const Score::Note& note = score.notes[coming];
            if (Frames(note.start) >= time + part.size()) break;
            // Seeded with the note's index, so that a score sounds the same each time it is
            // played.
            voices.emplace_back(note, score.tones[size_t(note.tone)], uint32_t(coming));
            // Earlier parts took all earlier notes, so the difference isn't negative. A note at 1
            // s begins at frame 44100, which is 68 frames into a part that starts at 44032.
            voices.back().AddTo(part.subspan(Frames(note.start) - time));
        }
        std::erase_if(voices, [](const Voice& voice) { return voice.IsOver(); });
        time += part.size();
        // The voices are not cleared: what still sounds rings on into the new round.
        if (loops && time == round) time = coming = 0;
        rest = rest.subspan(part.size());
    }
    if (left)
        for (vec2& frame : mix) {
            float middle = (frame.x + frame.y) * 0.5f;
            frame += score.room * vec2(left->Pass(middle), right->Pass(middle));
        }
    return mix;
}

void WriteSamples(std::span<const vec2> frames, int16_t* to) {
    // Without the clamp, loud mixes would overflow the 16 bits. `to` needs room for two samples
    // per frame.
    for (const vec2& frame : frames)
        for (int side : {0, 1}) *to++ = int16_t(std::clamp(frame[side], -1.0f, 1.0f) * 32767);
}

std::vector<int16_t> Synthesize(const Score& score) {
    size_t frames = Frames(score.length), ringing = score.loop ? Frames(roomTail + 4) : 0;
    Performance performance(score, false);
    std::span<vec2> mix = performance.Play(frames + ringing);
    // The ringing after the end is laid over the start: in a loop of 2 s, 88200 frames, frame
    // 90000 is added to frame 1800. An empty score skips this, as the remainder by 0 is undefined.
    for (size_t i = frames; i < mix.size() && frames > 0; i++) mix[i % frames] += mix[i];
    std::vector<int16_t> samples(frames * 2);
    WriteSamples(mix.first(frames), samples.data());
    return samples;
}
