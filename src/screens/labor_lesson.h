#pragma once
#include "app/time/time_values.h"
#include "screens/first_lessons.h"

class LaborScreenInvoker;

// He asks for energy, water or workers, or it is one of these times of day.
class LaborTutorialTrigger : public SuppliesTutorialTrigger {
public:
    std::vector<IntradayTime> timers;
    FIELDS(timers);
    void Enable(Entity& activator) override;

private:
    void WatchGameView(GameViewScreen& view) override;
    void TriggerInPeace();
    void Purge() override;
    Subscriptions intradayTimestamps;
    Weak<LaborScreenInvoker> laborScreenInvoker;
};
