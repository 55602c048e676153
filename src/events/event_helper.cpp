/*
 * Answers questions about events from two sources. What a new game needs to know, the controller
 * types and the dimensions, is read from the blueprints in GameConfig, so it is there before any
 * event lives. Everything else goes through Events(), which collects the living controllers from
 * the General dimension anew at each call and keeps no list. Find and LongestActive pick from that
 * list, and the two steps at the end walk it to bring each event up to date.
 */
#include "events/event_helper.h"

#include "app/cycle/game_config.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/shell.h"
#include "events/event_controller.h"
#include "world/center_controller.h"

using Event = Weak<BaseEventController>;

// ---- which there are

static void EachBlueprint(auto visit) {
    // A blueprint counts as an event's by its Event_1SettingsComponent alone; those without one
    // are passed over.
    for (const EntityCreationInfo& info : Content::Only<GameConfig>()->entityCreationInfos) {
        const EntityBuilder& blueprint = *info.config.Config();
        if (auto settings = As<Event_1SettingsComponent>(blueprint.GetComponent(Event_1SettingsComponent::ClassAlias)))
            visit(blueprint, *settings);
    }
}

std::vector<TypeAlias> EventHelper::ControllerTypes() {
    std::vector<TypeAlias> types;
    EachBlueprint([&](const EntityBuilder& event, const Event_1SettingsComponent&) {
        types.push_back(CastTo<TypeComponent>(event.GetComponent(TypeComponent::ClassAlias))->Alias());
    });
    return types;
}

std::vector<DimensionName> EventHelper::Dimensions() {
    std::vector<DimensionName> dimensions;
    EachBlueprint([&](const EntityBuilder&, const Event_1SettingsComponent& settings) {
        // The way leads from the event's settings to the blueprint of its hospital, whose
        // centerType also names the dimension.
        Ref<Component> rooms = settings.centerConfig.Config()->GetComponent(CenterModulesSettings::ClassAlias);
        dimensions.push_back(DimensionName(CastTo<CenterModulesSettings>(rooms)->centerType));
    });
    return dimensions;
}

std::vector<Event> EventHelper::Events() {
    std::vector<Event> events;
    Ref<Dimension> general = Shell::GetDimension ? Shell::GetDimension(DimensionName::General) : nullptr;
    // Without a shell or a General dimension the list is empty, so the lookups below find none
    // instead of failing.
    if (!general) return events;
    for (const Ref<Entity>& entity : general->GetAllEntities())
        if (auto event = As<BaseEventController>(ExistingMainController(*entity))) events.push_back(event);
    return events;
}

static Event Find(auto isWanted) {
    for (const Event& event : EventHelper::Events())
        if (isWanted(*event)) return event;
    return nullptr;
}

Event EventHelper::GetEventController(CenterType hospital) {
    return Find([=](const BaseEventController& event) { return event.EventCenterType() == hospital; });
}
Event EventHelper::GetEventController(ChestType chest) {
    auto has = [=](const BaseEventController& event) { return event.ChestType() == chest; };
    // Two passes, because several events may share a chest: one that runs wins, and only if none
    // does is the first in the list taken.
    Event now = Find([=](const BaseEventController& event) { return has(event) && event.IsActive(); });
    return now ? now : Find(has);
}

bool EventHelper::IsOver(CenterType hospital) {
    Event event = GetEventController(hospital);
    return event && event->IsOver();
}

bool EventHelper::IsAnyEventActive() { return bool(LongestActive()); }

Event EventHelper::LongestActive() {
    // With equal time left the later one in the list wins, because of the >=: of two with 3 hours
    // each, the second is returned.
    Event longest;
    for (const Event& event : Events())
        if (event->IsActive() && (!longest || event->TimeLeft() >= longest->TimeLeft())) longest = event;
    return longest;
}

Observable<> EventHelper::OnAnyEventStatusChanged() {
    std::vector<Observable<>> changes;
    // The events are gathered once, at the call: one that comes into being afterwards is not
    // followed by this observable.
    for (const Event& event : Events()) changes.push_back(event->Status().Map([](EventStatus) { return Unit(); }));
    return Merge<Unit>(changes);
}

// One that has a mistake must not keep the player out of the game.
static void Each(void (*act)(BaseEventController&)) {
    for (const Event& event : EventHelper::Events())
        Guard("bringing an event up to date", std::source_location::current(), [&] { act(*event); });
}
void EventHelper::ResolveEventStatus() {
    Each([](BaseEventController& event) { event.ResolveStatus(); });
}
void EventHelper::ApplyEventState() {
    // The status is handed back to the event as it stands, so ResolveStatus must have settled it
    // before.
    Each([](BaseEventController& event) { event.ApplyStatus(event.Status().Value()); });
}
