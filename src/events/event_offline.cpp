/*
 * Ties a hospital's offline calculation to the event that owns it, found by the hospital's center
 * type, and takes the limit of paid hours from that event.
 */
#include "events/event_offline.h"

#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "events/event_helper.h"
#include "world/center_controller.h"

void EventOfflineController::SetEntity(const Ref<::Entity>& to) {
    BaseOfflineController::SetEntity(to);
    CenterType hospital = to->GetComponent<CenterModulesSettings>()->centerType;
    event = EventHelper::GetEventController(hospital);
    if (!event) throw Error("{} belongs to no event: this game has no controller for it.", hospital);
}

float EventOfflineController::OfflineHoursLimit() const {
    auto doctor = Game::Cards->GetCard<DoctorStrangeScientistCard>(CardId::DoctorStrange);
    // The base is 1 hour, or 12 with the wheel by default; the card then modifies it.
    return doctor->ModifiedOfflineTimeInHours(event->HasWheel() ? float(event->Settings().wheelOfflineHoursLimit) : 1,
                                              true);
}
