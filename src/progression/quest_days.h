#pragma once
#include "app/time/time_values.h"
#include "core/ecs/entity_controller.h"
#include "progression/periodic_quests.h"

// Runs the quests of the day and the week and the pass of the month, and knows on which day the player was last here.
class PeriodicQuestsOfflineController : public EntityController {
public:
    TYPE_ALIAS(PeriodicQuestsOfflineController);
    void SetEntity(const Ref<::Entity>& to) override;
    DateTime LastSeen() const { return lastSeen->dateTime; }

    // With each hospital that wakes and goes to sleep. In between the pass runs, and quests if the player knows of
    // them.
    void Load();
    void Unload();
    void Activate();  // from now on he does; may be called again at any time, and opens what can be done by now

private:
    Ref<DateTimeComponent> lastSeen;
    Subscription lessonsEnd, eventsBegin;
    Subscriptions windowsEnd;
};

// ---- what analytics hear

// Each quest whose reward was taken.
class PeriodicQuestsAnalyticsHandler : public Utilities::IAnalyticsQuestHandler {
public:
    std::string ID;
    FIELDS(ID);
    void OnQuestStateUpdated(const Utilities::QuestsController& list,
                             const Utilities::IntQuestController& quest) const override;
};

// Rewards of the ladders, with how many of the same window were taken so far.
class DailyQuestsItemSource : public Object, public IAnalyticsItemSource {
public:
    std::string id;
    FIELDS(id);
    std::string ID() const override { return id; }
    std::vector<int> IntParams() const override;
};
class WeeklyQuestsItemSource : public Object, public IAnalyticsItemSource {
public:
    std::string id;
    FIELDS(id);
    std::string ID() const override { return id; }
    std::vector<int> IntParams() const override;
};
