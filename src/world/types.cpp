/*
 * Registers the classes of this folder in one plain run of calls, without conditions or state of
 * its own. Each class is a template argument, so its header has to be included above. A new class
 * that saves or content shall name needs its line here as well as its header.
 */
#include "world/types.h"

#include "core/register_type.h"
#include "engine/canvas/label.h"
#include "engine/controls/slider.h"
#include "world/action_view_camera.h"
#include "world/animation_commands.h"
#include "world/animation_effect_reactor.h"
#include "world/animation_state_reactor.h"
#include "world/camera_controller.h"
#include "world/camera_handlers.h"
#include "world/camera_movement.h"
#include "world/camera_states.h"
#include "world/center_controller.h"
#include "world/center_offline.h"
#include "world/center_time.h"
#include "world/center_time_steps.h"
#include "world/day_night.h"
#include "world/doors.h"
#include "world/equipment.h"
#include "world/interaction.h"
#include "world/landscape.h"
#include "world/movement.h"

void RegisterWorldTypes() {
    RegisterType<CenterController>();
    RegisterType<CenterSettings>();
    RegisterType<CenterModulesSettings>();
    RegisterType<CenterStatusComponent>();
    Register<CenterBehaviour>();
    RegisterType<CenterTimeController>();
    RegisterType<CenterTimeSettings>();
    RegisterType<CenterTimeStatus>();
    RegisterType<RegularOfflineController>();
    RegisterType<OfflineSettingsComponent>();
    Register<PauseTimeStep>();
    Register<RunTimeStep>();
    Register<SetTimeStep>();
    Register<WaitIntradayTime>();
    Register<TimeOfDayHandler>();
    Register<TechTimeScaler>();

    RegisterAll<AnimationsCallbackReceiver, AnimationEffectReactor, AnimationStateReactor>();
    // `MoveState` and `NavMeshWarp` from the same header are not listed: they are steps that code
    // makes with an agent and a place, and they have no constructor without arguments.
    Register<MovementBehaviour>();
    Register<EquipmentController>();
    Register<Item>();
    Register<InteractionInfo>();
    Register<HingedDoor>();
    Register<Gates>();
    Register<SlidingDoor>();
    Register<OutdoorsTrigger>();

    Register<CameraTarget>();
    Register<CameraToggleShowHideHandler>();
    Register<RestoreZoomHideHandler>();
    Register<CameraMovementController>();
    Register<CameraZoomController>();
    Register<UiActionViewCamera>();
    Register<DayNightMaterialsController>();
    Register<DayNightPresetsConfig>();
    Register<FogPresetConfig>();

    // The behaviours of the landscape. `IClearing` is a mere interface and has no line, and
    // neither has `Ribbon::Strip`, which is described by its own `FIELDS` inside the ribbon.
    Register<Clearing>();
    Register<Ribbon>();
    Register<Row>();
    Register<Woods>();

    RegisterAll<FocusCamera, StopFocusCamera, ReturnToHospital>();
}
