#include "engine/world/motion.h"

#include "engine/content/register.h"
#include "engine/flow/loop.h"
#include "engine/world/animator.h"
#include "engine/world/click_area.h"
#include "engine/world/nav_agent.h"
#include "engine/world/trigger_volume.h"

namespace {
Subscription moving, ending;
bool seen = true;
}  // namespace

void Motion::Start(bool isSeen) {
    seen = isSeen;
    ending = Loop::OnEnd().Subscribe([] { seen = true; });  // whoever comes next says for himself who looks
    moving = Loop::On(Phase::Motion).Subscribe([](float seconds) {
        Animator::AdvanceAll(seconds);
        NavAgent::AdvanceAll(seconds);
        TriggerVolume::AdvanceAll();
    });
}

bool Motion::IsSeen() { return seen; }

void Motion::RegisterTypes() {
    Register<Clips>();
    Register<Animator>();
    Register<NavFloor>();
    Register<NavObstacle>();
    Register<NavAgent>();
    Register<ClickArea>();
    Register<TriggerBody>();
    Register<TriggerVolume>();
}
