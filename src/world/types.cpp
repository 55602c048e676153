#include "world/types.h"

#include "engine/content/register.h"
#include "world/click_triggers.h"
#include "world/input_controller.h"
#include "world/input_object.h"

void RegisterWorldTypes() {
    Register<InputController>();
    Register<ButtonInputObject>();
    Register<PointerClickTrigger>();
    Register<ObservablePointerClickWithinThresholdTrigger>();
    Register<ObservableStickClickTrigger>();
    Register<ClickWithinThresholdDispatcher>();
}
