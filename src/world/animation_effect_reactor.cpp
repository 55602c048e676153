/*
 * While enabled, shows its effect on its owner whenever the receiver calls out exactly its text;
 * without a receiver it does nothing.
 */
#include "world/animation_effect_reactor.h"

#include "world/animation_commands.h"

void AnimationEffectReactor::OnEnable() {
    Weak<AnimationsCallbackReceiver> from = receiver ? receiver : Owner().Above<AnimationsCallbackReceiver>();
    if (!from) return;
    untilDisabled += from->OnCallback().Subscribe([this](const std::string& text) {
        if (text == context) effectInfo.Show(Owner());
    });
}
