#include "screens/labor_lesson.h"

#include "app/game.h"
#include "screens/game_view.h"
#include "screens/labor_screen.h"
#include "world/center_controller.h"
#include "world/center_time.h"

void LaborTutorialTrigger::Enable(Entity& activator) {
    SuppliesTutorialTrigger::Enable(activator);
    for (IntradayTime time : timers)
        intradayTimestamps += Subscription(Game::CurrentCenter->CenterTimeController()->Schedule(
            time.ToTimeSpan(), false, [this](IntradayTimestamp&) { Triggered(); }));
}

void LaborTutorialTrigger::WatchGameView(GameViewScreen& view) {
    SuppliesTutorialTrigger::WatchGameView(view);
    auto invokers = view.Owner().Below<LaborScreenInvoker>(true);
    if (invokers.empty()) return;
    laborScreenInvoker = invokers.front();
    laborScreenInvoker->SetTutorialMode(true);
    waiting += laborScreenInvoker->ButtonClick().Subscribe([this] { Triggered(); });
}

void LaborTutorialTrigger::Purge() {
    SuppliesTutorialTrigger::Purge();
    intradayTimestamps.Clear();
    if (laborScreenInvoker) laborScreenInvoker->SetTutorialMode(false);
    laborScreenInvoker = nullptr;
}
