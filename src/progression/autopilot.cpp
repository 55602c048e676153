#include "progression/autopilot.h"

#include "engine/flow/loop.h"
#include "progression/time_scale.h"

AutopilotActionResult ActionConfig::Perform() {
    if (++ticksCounter < ticksInterval) return AutopilotActionResult::Fail;
    ticksCounter = 0;
    return Act();
}

void MorlowAutopilot::OnCenterLoad() {
    TimeScale::SetTimeScale(config->timeScale);
    for (const Ref<ActionConfig>& action : config->actions) action->Init();
    actionSub = Every(config->tickTime / config->timeScale, [this] { PerformAction(); });
}

void MorlowAutopilot::OnCenterUnload() {
    TimeScale::SetTimeScale(1);
    for (const Ref<ActionConfig>& action : config->actions) action->Stop();
    actionSub.End();
}

void MorlowAutopilot::PerformAction() {
    for (const Ref<ActionConfig>& action : config->actions)
        if (action->Perform() == AutopilotActionResult::Success) return;
}
