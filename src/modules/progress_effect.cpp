#include "modules/progress_effect.h"

#include "agents/agent.h"
#include "engine/flow/loop.h"
#include "progression/time_scale.h"
#include "ui/effects_manager.h"
#include "ui/progress_bars.h"
#include "world/interaction.h"

void ProgressEffect::OnPlay(const UiContext& context) {
    float seconds = 0;
    if (!context.Get(seconds)) return Stop();
    progress->SetValue(0);
    refresh = Every(0.05, [this, seconds, start = Loop::FrameTime()] {
        float share = float(Loop::FrameTime() - start) / seconds;
        if (share >= 1) Stop();
        else progress->SetValue(share);
    });
}

void ShowProgress(IAgent& agent, InteractionInfo& spot) {
    constexpr float shortestShown = 0.5f;
    if (spot.seconds < shortestShown || !EffectsManager::Instance()) return;
    EffectTarget above(agent.EffectsRoot().World().position);
    if (auto effect =
            EffectsManager::Instance()->ShowIfVisible("ProgressEffect", above, spot.seconds / TimeScale::Scale))
        spot.effects.emplace_back(*effect);
}
