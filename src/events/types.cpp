#include "events/types.h"

#include "core/register_type.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "events/event_1.h"
#include "events/event_hospital_card.h"
#include "events/events_availability.h"
#include "events/garage.h"
#include "events/garage_lesson.h"
#include "events/shuttle_stop.h"
#include "events/transport_screens.h"
#include "screens/quest_panel.h"
#include "ui/progress_bars.h"

void RegisterEventTypes() {
    // ---- all events
    RegisterType<Event_1SettingsComponent>();
    RegisterType<EventInstanceComponent>();
    RegisterType<EventStatisticsComponent>();
    RegisterType<EventsAvailabilityComponent>();
    RegisterType<EventsAvailabilityController>();

    // ---- their screens
    Register<Event_1CenterPanel>();

    // ---- Rusty Wastelands
    RegisterType<GarageController>();
    RegisterType<GarageStatusComponent>();
    RegisterType<GaragesMechanicController>();
    RegisterAll<RaidersCarFacility, GarageToolFacility, TransportIndicator, TransportPanel>();
    RegisterAll<GarageRepairTrigger, ForceRepairStep, EnsureOrderlyReadyForRaid,
                EnsureNoOutbreakActiveOrWaitForOutbreakFinish>();
    RegisterType<Event_1Controller>();
    RegisterType<Event_1OfflineSettings>();
    RegisterType<RustyWastelandsOfflineController>();

    // ---- Dark Mesa
    RegisterType<ShuttleStopController>();
    RegisterType<ShuttleStopStatusComponent>();
    Register<ShuttleFacility>();
}
