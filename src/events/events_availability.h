#pragma once
#include "core/ecs/component.h"
#include "core/ecs/entity_controller.h"
#include "engine/flow/observable.h"

class EventsAvailabilityComponent : public Component {
public:
    TYPE_ALIAS(EventsAvailabilityComponent);
    SAVED(contractCheck, playtimeCheck, sessionsCheck);
    bool contractCheck = false, playtimeCheck = false, sessionsCheck = false;
};

// When a player sees events at all: he has reached the third hospital, or the second contract of the second one, and
// has played for some sessions and hours. They run whether he sees them or not.
class EventsAvailabilityController : public EntityController {
public:
    TYPE_ALIAS(EventsAvailabilityController);
    void SetEntity(const Ref<::Entity>& to) override;
    void Disable() override;
    bool IsEventsStuffUnlocked() const;
    Observable<> OnEventsStuffUnlocked() const;  // once; at once if it is
    void EvaluateEventsAvailability();           // after each load and each journey

private:
    bool KnowsEvents() const;
    Ref<EventsAvailabilityComponent> checks;
    Subject<> eventsStuffUnlocked;
    Subscription untilContract;
};
