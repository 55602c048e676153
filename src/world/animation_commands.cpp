/*
 * Gathers the movements asked for during a frame and starts them together in the late phase. The
 * first wish subscribes Apply, a later one for the same animator overwrites the earlier, and Apply
 * ends the subscription so that the next wish opens a new round.
 */
#include "world/animation_commands.h"

#include "engine/base/random.h"
#include "engine/flow/loop.h"

namespace {
struct AnimInfo {
    Weak<Animator> animator;
    int32_t state;
    AnimationStart start;
};
std::vector<AnimInfo> commands;  // of this frame, one for each animator
Subscription untilApplied;
}  // namespace

void AnimationCommandBuffer::PlayState(Weak<Animator> animator, int32_t state, AnimationStart start) {
    if (!animator) return;
    if (untilApplied.Over()) {
        commands.clear();
        untilApplied = Loop::On(Phase::Late).Subscribe([] { Apply(); });
    }
    auto pending = std::ranges::find(commands, animator, &AnimInfo::animator);
    if (pending == commands.end()) commands.push_back({animator, state, start});
    else *pending = {animator, state, start};
}

void AnimationCommandBuffer::Apply() {
    untilApplied.End();
    // Taken out of the list first: a wish made while these start opens a new round and leaves this
    // loop alone.
    for (const AnimInfo& info : std::exchange(commands, {})) {
        // The animator may have gone since it was asked.
        if (!info.animator) continue;
        float share = info.start.randomizeTime ? Chance().Float(0, 1) : 0;
        if (info.start.fadeTime < 0) info.animator->Play(info.state, share);
        else info.animator->CrossFade(info.state, info.start.fadeTime, share);
    }
}

void SetAnimationsState::Enter(SequenceSSM& machine) {
    AnimationCommandBuffer::PlayState(animator, state, start);
    // The sequence goes on at once and does not wait for the movement.
    machine.StateCompleted(*this);
}
