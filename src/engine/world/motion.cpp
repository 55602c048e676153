#include "engine/world/motion.h"

#include "engine/content/register.h"
#include "engine/flow/loop.h"
#include "engine/world/animator.h"

namespace {
Subscription moving;
}

void Motion::Start() {
    moving = Loop::On(Phase::Motion).Subscribe([](float seconds) { Animator::AdvanceAll(seconds); });
}

void Motion::RegisterTypes() {
    Register<Clips>();
    Register<Animator>();
}
