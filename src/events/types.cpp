/*
 * Registers the rooms, saved components, vehicles, phase creators and lesson steps of both events,
 * in one call that keeps no state of its own and returns nothing. The groups follow the events,
 * with the shared types first, so a new class belongs in the group of its event.
 */
#include "events/types.h"

#include "core/register_type.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/particles.h"
#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "events/event_1.h"
#include "events/event_2.h"
#include "events/events_availability.h"
#include "events/garage.h"
#include "events/garage_lesson.h"
#include "events/genetics_lessons.h"
#include "events/genetics_patients.h"
#include "events/shuttle_stop.h"
#include "modules/stat_widgets.h"
#include "ui/progress_bars.h"
#include "ui/skin_switcher.h"
#include "ui/timer_text.h"

void RegisterEventTypes() {
    // ---- all events
    RegisterType<Event_1SettingsComponent>();
    RegisterType<EventInstanceComponent>();
    RegisterType<EventStatisticsComponent>();
    RegisterType<EventsAvailabilityComponent>();
    RegisterType<EventsAvailabilityController>();

    // ---- Rusty Wastelands
    RegisterType<GarageController>();
    RegisterType<GarageStatusComponent>();
    RegisterType<GaragesMechanicController>();
    RegisterAll<RaidersCarFacility, GarageToolFacility>();
    RegisterAll<GarageRepairTrigger, ForceRepairStep, OnceCarHasLeftStep, EnsureOrderlyReadyForRaid,
                EnsureNoOutbreakActiveOrWaitForOutbreakFinish>();
    RegisterType<Event_1Controller>();
    RegisterType<Event_1OfflineSettings>();
    RegisterType<RustyWastelandsOfflineController>();

    // ---- Dark Mesa
    RegisterType<ShuttleStopController>();
    RegisterType<ShuttleStopStatusComponent>();
    // Has fields but no TYPE_ALIAS, unlike the two above. It names TransportFacility in
    // MORE_FIELDS, and the base has no line here.
    Register<ShuttleFacility>();
    RegisterType<GeneticsLabModuleController>();
    RegisterType<GeneticsLabStatusComponent>();
    // GeneticsRoomController, the base of this room and the injection room, is abstract, so the
    // two derived rooms are listed instead.
    RegisterType<BiomaterialsModuleController>();
    RegisterType<BiomaterialsStatusComponent>();
    RegisterType<InjectionModuleController>();
    RegisterType<InjectionModuleStatus>();
    // The patients' tasks are not among these: their constructors take a room.
    RegisterAll<CraftDosesPhaseCreator, GeneticsTreatmentPhaseCreator, PatientGeneticsPhaseCreator>();
    RegisterAll<GeneticsLabIndicatorRequester, GeneticsLabTankRequester, BiomaterialsModuleBehaviour,
                InjectionModuleBehaviour, GeneticsBed>();
    RegisterAll<PrepareEvent2Welcome, BiomaterialsGatheringStep, GeneticsCraftStep, InjectionStep,
                CompleteGeneticsScriptStep, ShuttleStopBuiltTrigger>();
    RegisterType<Event_2Controller>();
    RegisterType<Event_2OfflineSettings>();
    RegisterType<Event2OfflineController>();
}
