#pragma once
#include "engine/base/enum.h"

// How a tween spreads its way over its time.
ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart,
     OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc,
     InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce);

// The part of the way done after a part of the time, both 0..1; back and elastic leave that range for a while.
float Eased(Ease ease, float time, float overshoot = 1.70158f);

// A blow that swings out: 0 at both ends of 0..1. Its swing to the other side is `elasticity` times as wide.
float Punch(float time, int vibrations, float elasticity);
