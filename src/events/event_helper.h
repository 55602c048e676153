#pragma once
#include "collection/chest_config.h"
#include "core/ecs/dimension_name.h"
#include "engine/flow/observable.h"
#include "world/center_type.h"

class BaseEventController;

// Questions about all events. Store, offers, quests and screens ask here, never for "the first" or "the second".
namespace EventHelper {

// A new game names the blueprints of all events. Each of them says which class runs it and where its hospital lies.
std::vector<TypeAlias> ControllerTypes();
std::vector<DimensionName> Dimensions();  // of their hospitals

std::vector<Weak<BaseEventController>> Events();  // that there are in this game

Weak<BaseEventController> GetEventController(CenterType hospital);  // none for those that stay
Weak<BaseEventController> GetEventController(ChestType chest);  // that runs, if several share it; none for other chests

bool IsOver(CenterType hospital);  // it was an event's: nothing more is won there

bool IsAnyEventActive();
Weak<BaseEventController> LongestActive();  // of those that run, the one with more time left; or none
Observable<> OnAnyEventStatusChanged();     // also at once

constexpr int EventOrdinalNumber(CenterType hospital) {  // 1 for the first event; -1 for none
    return CenterExtensions::IsEvent(hospital) ? int(hospital) - 49 : -1;
}

// Steps of every load, new game and journey
void ResolveEventStatus();  // before a center is chosen
void ApplyEventState();     // when it is there

}  // namespace EventHelper
