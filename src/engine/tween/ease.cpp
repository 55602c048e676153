/*
 * Turns a part of the time into a part of the way. Only the accelerating curve of each family is
 * written out; `Eased` gets the other two by mirroring or halving it, which relies on `Ease`
 * listing them in threes behind `Linear`. `Punch` stands apart and fades out a sine.
 */
#include "engine/tween/ease.h"

#include <cmath>
#include <numbers>

namespace {
constexpr float pi = std::numbers::pi_v<float>;

float Bounce(float t) {  // falls from 1, hits 0 four times
    t = 1 - t;
    auto arc = [](float t, float middle, float height) { return 7.5625f * (t - middle) * (t - middle) + height; };
    if (t < 1 / 2.75f) return 1 - arc(t, 0, 0);
    if (t < 2 / 2.75f) return 1 - arc(t, 1.5f / 2.75f, .75f);
    if (t < 2.5f / 2.75f) return 1 - arc(t, 2.25f / 2.75f, .9375f);
    return 1 - arc(t, 2.625f / 2.75f, .984375f);
}

// The "in" member of each family.
float In(Ease ease, float t, float overshoot) {
    switch (ease) {
        case Ease::InSine: return 1 - std::cos(t * pi / 2);
        case Ease::InQuad: return t * t;
        case Ease::InCubic: return t * t * t;
        case Ease::InQuart: return t * t * t * t;
        case Ease::InQuint: return t * t * t * t * t;
        case Ease::InExpo: return std::exp2(10 * (t - 1));
        case Ease::InCirc: return 1 - std::sqrt(1 - t * t);
        case Ease::InBack: return t * t * ((overshoot + 1) * t - overshoot);
        case Ease::InElastic: return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * pi / .3f);
        case Ease::InBounce: return Bounce(t);
        default: return t;
    }
}
}  // namespace

float Eased(Ease ease, float time, float overshoot) {
    // The ends are answered here, as some curves miss them: `InExpo` gives 2^-10 at 0.
    if (time <= 0 || time >= 1 || ease == Ease::Linear) return std::fmin(std::fmax(time, 0.f), 1.f);
    // `OutCubic` has place 7, and 7 % 3 is 1, so `InCubic` is mirrored: time .5 gives 1 - .125 =
    // .875.
    int place = int(ease) - int(Ease::InSine);
    Ease in = Ease(int(ease) - place % 3);
    switch (place % 3) {
        case 0: return In(in, time, overshoot);
        case 1: return 1 - In(in, 1 - time, overshoot);
        default:
            overshoot *= 1.525f;  // half as wide, so it has to reach further
            return time < .5f ? In(in, 2 * time, overshoot) / 2 : 1 - In(in, 2 - 2 * time, overshoot) / 2;
    }
}

float Punch(float time, int vibrations, float elasticity) {
    // One vibration at time .75 gives .25 * -1, which an elasticity of .5 makes -.125.
    float swing = (1 - time) * std::sin(2 * pi * float(vibrations) * time);
    return swing < 0 ? swing * elasticity : swing;
}
