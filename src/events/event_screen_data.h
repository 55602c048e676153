#pragma once
#include "collection/card.h"
#include "economy/store_show_context.h"
#include "events/event_controller.h"

// What every screen of an event is shown with:
//   UiCommand::FromInfo(event.Settings().chestPreviewElement, EventScreenData(event, ItemSourceID::EventUI))
struct EventScreenData {
    EventScreenData() = default;
    explicit EventScreenData(BaseEventController& event, ItemSourceID source = {});
    int SkinIndex() const { return CenterExtensions::EventSkinIndex(eventCenterType); }

    CenterType eventCenterType{};
    Weak<BaseEventController> eventController;
    Ref<Card> card;  // whose shards are on the road
    ItemSourceID source{};
};
