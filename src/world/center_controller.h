#pragma once
#include "core/ecs/main_controller.h"
#include "engine/flow/observable.h"
#include "world/center_components.h"
#include "world/price_operator.h"

class EnergyModuleController;
class ModuleController;
class WaterModuleController;

// A location of the hospital with its rooms.
class CenterController : public MainController {
public:
    TYPE_ALIAS(CenterController);
    void SetEntity(const Ref<::Entity>& to) override;

    ::CenterType CenterType() const { return modulesSettings->centerType; }
    DimensionName BoundedDimension() const { return DimensionName(CenterType()); }  // where its rooms live
    CenterStatus Status() const { return centerStatus->centerStatus; }
    void SetStatus(CenterStatus to) { centerStatus->centerStatus = to; }
    bool EverLoaded() const { return centerStatus->everLoaded; }
    void SetEverLoaded() { centerStatus->everLoaded = true; }
    const Reactive<int>& Cured() const { return centerStatus->curedPoints; }
    bool TryUnlock();  // false: it was open already

    Weak<SceneObject> scene;  // while the player is here

    Ref<EnergyModuleController> energy;
    Ref<WaterModuleController> water;
    PriceOperator priceOperator;
    Reactive<float> centerProgressRate;  // of the patients to cure here: 0 to 1

    std::vector<Ref<ModuleController>> modules;  // in the order of all lists

private:
    void PrimeInitialization() override;
    void FinishInitialization() override;

    Ref<CenterModulesSettings> modulesSettings;
    Ref<CenterStatusComponent> centerStatus;
};

// On the game's broker: a center can be reached from now on.
struct CenterUnlockedMessage {
    CenterType center;
};
// On both brokers: the player has moved.
struct RelocationMessage {
    CenterType centerType;
    bool isFirstLoad;
};
