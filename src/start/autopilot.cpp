/*
 * Plays the game through a list of actions while a center is loaded. Timers started in
 * OnCenterLoad ask the actions in their order until one succeeds, and answer what came up by
 * itself. For a viewer, messages about new rooms and equipment gather in `news`, from which
 * VisitNews picks what to show. OnCenterUnload ends all of it.
 */
#include "start/autopilot.h"

#include <algorithm>

#include "app/game.h"
#include "app/time/time_scale.h"
#include "engine/flow/loop.h"
#include "modules/facilities_module.h"
#include "screens/module_built.h"
#include "ui/input_controller.h"
#include "ui/ui_manager.h"

AutopilotActionResult ActionConfig::Perform() {
    // With ticksInterval 3 the first two calls fail and the third acts. The count starts over even
    // if Act fails, and stands still while an earlier action ends the tick.
    if (++ticksCounter < ticksInterval) return AutopilotActionResult::Fail;
    ticksCounter = 0;
    return Act();
}

void MorlowAutopilot::OnCenterLoad() {
    TimeScale::SetTimeScale(config->timeScale);
    for (const Ref<ActionConfig>& action : config->actions) action->Init();
    constexpr float hurry = 0.5f;  // seconds
    answering = Every(config->visitTime > 0 ? config->visitTime : hurry, [] {
        if (!InputController::Instance()->RestrictedMode()) UiManager::Instance()->AnswerWhatCameByItself();
    });
    // With the defaults, 2 / 10 gives a turn every 0.2 seconds.
    actionSub = Every(config->tickTime / config->timeScale, [this] { PerformAction(); });
    if (config->visitTime > 0) Watch();
}

void MorlowAutopilot::OnCenterUnload() {
    TimeScale::SetTimeScale(1);
    for (const Ref<ActionConfig>& action : config->actions) action->Stop();
    actionSub.End();
    answering.End();
    watching.Clear();
    news.clear();
    visited = nullptr;
}

// ---- for somebody who watches

void MorlowAutopilot::Watch() {
    watching += Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe(
        [this](const ModuleBuiltMessage& message) { news.push_back({*message.module}); });
    watching +=
        Game::MessageBroker.Receive<FacilityUpgradeMessage>().Subscribe([this](const FacilityUpgradeMessage& message) {
            news.push_back({*message.module, message.index});
        });
    watching += Every(config->visitTime, [this] { VisitNews(); });
}

// New rooms first, each of them. There is more new equipment than anybody could look at: the latest will do.
void MorlowAutopilot::VisitNews() {
    // A screen left open by the last visit is just closed this time; a later visit opens the next.
    if (Weak<UIElement> left = std::exchange(visited, nullptr); left && left->IsShowing()) return left->Hide();
    if (news.empty() || !UiManager::Instance()->IsNothingRead()) return;
    auto next = std::ranges::find(news, -1, &News::equipment);
    // No room is new, so the last entry, the latest equipment, is taken; the list isn't empty
    // here.
    if (next == news.end()) --next;
    News seen = *next;
    std::erase_if(news, [&](const News& one) { return one.equipment >= 0 || one.room == seen.room; });
    if (!seen.room) return;
    seen.room->OpenModuleScreen([self = Ref(this), seen](UIElement* opened) {
        self->visited = opened;
        auto* screen = dynamic_cast<ModuleBuiltScreen*>(opened);
        if (screen && seen.equipment >= 0) screen->Select(seen.equipment);
    });
}

// ---- what it does

void MorlowAutopilot::PerformAction() {
    for (const Ref<ActionConfig>& action : config->actions)
        if (action->Perform() == AutopilotActionResult::Success) return;
}
