#include "events/types.h"

#include "core/register_type.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "events/garage.h"
#include "events/garage_lesson.h"
#include "events/shuttle_stop.h"
#include "events/transport_screens.h"
#include "screens/quest_panel.h"
#include "ui/progress_bars.h"

void RegisterEventTypes() {
    // ---- all events

    // ---- their screens

    // ---- Rusty Wastelands
    RegisterType<GarageController>();
    RegisterType<GarageStatusComponent>();
    RegisterType<GaragesMechanicController>();
    RegisterAll<RaidersCarFacility, GarageToolFacility, TransportIndicator, TransportPanel>();
    RegisterAll<GarageRepairTrigger, ForceRepairStep, EnsureOrderlyReadyForRaid,
                EnsureNoOutbreakActiveOrWaitForOutbreakFinish>();

    // ---- Dark Mesa
    RegisterType<ShuttleStopController>();
    RegisterType<ShuttleStopStatusComponent>();
    Register<ShuttleFacility>();
}
