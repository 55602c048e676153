#include "world/types.h"

#include "core/register_type.h"
#include "world/center_controller.h"
#include "world/click_triggers.h"
#include "world/input_controller.h"
#include "world/input_object.h"

void RegisterWorldTypes() {
    RegisterType<CenterController>();
    RegisterType<CenterModulesSettings>();
    RegisterType<CenterStatusComponent>();
    Register<CenterBehaviour>();

    Register<InputController>();
    Register<ButtonInputObject>();
    Register<PointerClickTrigger>();
    Register<ObservablePointerClickWithinThresholdTrigger>();
    Register<ObservableStickClickTrigger>();
    Register<ClickWithinThresholdDispatcher>();
}
