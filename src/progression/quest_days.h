#pragma once
#include "app/time/time_values.h"
#include "core/ecs/entity_controller.h"
#include "progression/periodic_quests.h"

// Runs the quests of the day and the week, and knows on which day the player was last here.
class PeriodicQuestsOfflineController : public EntityController {
public:
    TYPE_ALIAS(PeriodicQuestsOfflineController);
    void SetEntity(const Ref<::Entity>& to) override;
    DateTime LastSeen() const { return lastSeen->dateTime; }

    // In a hospital, once the player knows of quests. May be called again at any time: what can be done now opens.
    void Activate();
    void Deactivate();

private:
    Ref<DateTimeComponent> lastSeen;
    Subscriptions untilDeactivated;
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
