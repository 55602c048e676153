/*
 * Plays a center by itself at a raised time scale. Loading starts two subscriptions: a timer that
 * offers each tick to the actions in order until one succeeds, and a watcher that closes popups in
 * the way. Unloading ends both and restores normal speed.
 */
#include "progression/autopilot.h"

#include <algorithm>

#include "collection/gift_popups.h"
#include "engine/flow/loop.h"
#include "progression/time_scale.h"
#include "screens/welcome_back.h"

AutopilotActionResult ActionConfig::Perform() {
    // With an interval of 3, two calls fail and the third acts. The count starts over even if Act
    // fails, and calls that never come because an earlier action succeeded don't count.
    if (++ticksCounter < ticksInterval) return AutopilotActionResult::Fail;
    ticksCounter = 0;
    return Act();
}

void MorlowAutopilot::OnCenterLoad() {
    TimeScale::SetTimeScale(config->timeScale);
    for (const Ref<ActionConfig>& action : config->actions) action->Init();
    screenSub = UiManager::Instance()->OnAfterShow().Subscribe([this](const auto& element) { CloseSoon(element); });
    // The defaults, 2 at a scale of 10, give 0.2; the scale must not be 0.
    actionSub = Every(config->tickTime / config->timeScale, [this] { PerformAction(); });
}

void MorlowAutopilot::OnCenterUnload() {
    TimeScale::SetTimeScale(1);
    for (const Ref<ActionConfig>& action : config->actions) action->Stop();
    actionSub.End();
    screenSub.End();
    closing.Clear();
}

// Nobody looks at what was won.
void MorlowAutopilot::CloseSoon(const Ref<UIElement>& element) {
    auto greeting = As<WelcomeBackScreen>(element);
    using enum UiElementType;
    const auto news = {ChestOpening, OutbreakResult, GenericOfferPopup};
    bool isNews = std::ranges::count(news, element->UiElementType()) || As<FreeCardAdsPopup>(element);
    if (!isNews && !greeting) return;
    // Held weakly, as the element may be gone or hidden before the frames have passed.
    closing += AfterFrames(10, [shown = Weak<UIElement>(element), greeting = Weak<WelcomeBackScreen>(greeting)] {
        if (!shown || !shown->IsShowing()) return;
        if (greeting) greeting->Continue();
        else shown->Hide();
    });
}

void MorlowAutopilot::PerformAction() {
    for (const Ref<ActionConfig>& action : config->actions)
        if (action->Perform() == AutopilotActionResult::Success) return;
}
