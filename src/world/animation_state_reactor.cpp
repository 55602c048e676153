/*
 * While enabled, fires one wired event when the animator enters a listed state and another when it
 * leaves one.
 */
#include "world/animation_state_reactor.h"

#include <algorithm>

#include "engine/base/name_hash.h"
#include "engine/world/animator.h"

void AnimationStateReactor::OnEnable() {
    Weak<Animator> moving = animator ? animator : Owner().Get<Animator>();
    auto call = [this](const WiredEvent& event) {
        return [this, &event](int32_t state) {
            // States arrive as hashes, so the names are hashed to compare. A name listed twice
            // still fires once.
            if (std::ranges::count(states, state, NameHash)) event();
        };
    };
    untilDisabled += moving->OnEnter().Subscribe(call(onEnter));
    untilDisabled += moving->OnExit().Subscribe(call(onExit));
}
