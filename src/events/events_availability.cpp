/*
 * Keeps three saved checks, which are only ever set here, and opens the events when all are true.
 * Sessions and playtime are looked at only in EvaluateEventsAvailability; the contract can also be
 * met in between, through a subscription to reward messages.
 */
#include "events/events_availability.h"

#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "events/event_controller.h"
#include "events/event_helper.h"

void EventsAvailabilityController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    checks = to->GetOrAddComponent<EventsAvailabilityComponent>();
}

void EventsAvailabilityController::Disable() { untilContract.End(); }

bool EventsAvailabilityController::IsEventsStuffUnlocked() const {
    return checks->contractCheck && checks->playtimeCheck && checks->sessionsCheck;
}

Observable<> EventsAvailabilityController::OnEventsStuffUnlocked() const {
    Observable<> later = eventsStuffUnlocked;
    // If all is open already, an immediate value comes first and Take(1) ends it there; otherwise
    // it waits for the first publish.
    return (IsEventsStuffUnlocked() ? later.StartWith({}) : later).Take(1);
}

// Whoever has been there, or has come so far that nothing is new to him.
bool EventsAvailabilityController::KnowsEvents() const {
    auto wasThere = [](const Weak<BaseEventController>& event) { return event->Statistics().everLoaded; };
    return Game::GameInstanceController->MaxRegularCenterType() > CenterType::Center2 ||
           std::ranges::any_of(EventHelper::Events(), wasThere);
}

static bool IsSecondContractOfCenter2(const RewardTakenMessage& message) {
    if (message.centerType != CenterType::Center2) return message.centerType > CenterType::Center2;
    // In the second hospital, index 1 counts only for the contract itself; from index 2 on each
    // reward does. Earlier hospitals never count, later ones do at once.
    return message.contractIndex > 1 || (message.contractIndex == 1 && message.isContract);
}

void EventsAvailabilityController::EvaluateEventsAvailability() {
    // Each call starts afresh, so an earlier wait is ended first.
    untilContract.End();
    if (IsEventsStuffUnlocked()) return;
    if (KnowsEvents()) checks->contractCheck = checks->playtimeCheck = checks->sessionsCheck = true;
    const GameInstanceController& game = *Game::GameInstanceController;
    if (game.SessionsCount() > 2) checks->sessionsCheck = true;
    if (App::Time() - game.GameStart() > std::chrono::hours(12)) checks->playtimeCheck = true;
    // Reached only if something was still closed above, so a call that finds events open already
    // does not publish again.
    if (IsEventsStuffUnlocked()) return eventsStuffUnlocked.Publish();
    if (checks->contractCheck) return;
    // The filter stands before Take(1), or the first unrelated reward would use up the
    // subscription.
    untilContract =
        App::MessageBroker.Receive<RewardTakenMessage>().Filter(IsSecondContractOfCenter2).Take(1).Subscribe([this] {
            checks->contractCheck = true;
            if (IsEventsStuffUnlocked()) eventsStuffUnlocked.Publish();
        });
}
