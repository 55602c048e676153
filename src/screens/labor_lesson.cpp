/*
 * Fires a lesson's trigger by a tap on the labor button or by the clock. A scheduled time doesn't
 * fire at once: it starts a check on each frame that waits until the game view is seen and the
 * player's hands are free. The tap needs no such wait.
 */
#include "screens/labor_lesson.h"

#include "app/game.h"
#include "engine/flow/loop.h"
#include "screens/game_view.h"
#include "screens/labor_screen.h"
#include "screens/scenario_steps.h"
#include "ui/player_hands.h"
#include "world/center_controller.h"
#include "world/center_time.h"

void LaborTutorialTrigger::Enable(Entity& activator) {
    SuppliesTutorialTrigger::Enable(activator);
    for (IntradayTime time : timers)
        intradayTimestamps += Subscription(Game::CurrentCenter->CenterTimeController()->Schedule(
            time.ToTimeSpan(), false, [this](IntradayTimestamp&) { TriggerInPeace(); }));
}

// Nobody has tapped for it: whoever buys something may finish.
void LaborTutorialTrigger::TriggerInPeace() {
    waiting += EveryFrames(1, [this] {
        if (WaitForGameView::IsSeen() && PlayerHands::Instance()->AreFree()) Triggered();
    });
}

void LaborTutorialTrigger::WatchGameView(GameViewScreen& view) {
    SuppliesTutorialTrigger::WatchGameView(view);
    auto invokers = view.Owner().Below<LaborScreenInvoker>(true);
    if (invokers.empty()) return;
    laborScreenInvoker = invokers.front();
    laborScreenInvoker->SetTutorialMode(true);
    waiting += laborScreenInvoker->ButtonClick().Subscribe([this] { Triggered(); });
}

// The button belongs to the game view, not to this trigger. Unless its tutorial mode is taken back
// here, a later tap would still open nothing.
void LaborTutorialTrigger::Purge() {
    SuppliesTutorialTrigger::Purge();
    intradayTimestamps.Clear();
    if (laborScreenInvoker) laborScreenInvoker->SetTutorialMode(false);
    laborScreenInvoker = nullptr;
}
