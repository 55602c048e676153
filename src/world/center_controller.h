#pragma once
#include "core/ecs/main_controller.h"
#include "engine/flow/observable.h"
#include "world/center_type.h"
#include "world/price_operator.h"

class EnergyModuleController;
class ModuleController;
class WaterModuleController;

// A location of the hospital with its rooms.
class CenterController : public MainController {
public:
    TYPE_ALIAS(CenterController);

    Ref<EnergyModuleController> energy;
    Ref<WaterModuleController> water;
    PriceOperator priceOperator;
    Reactive<float> centerProgressRate;  // of the patients to cure here: 0 to 1

    std::vector<Ref<ModuleController>> modules;  // in the order of all lists
};
