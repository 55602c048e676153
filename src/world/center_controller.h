#pragma once
#include "app/time/time_values.h"
#include "core/ecs/entity_builder.h"
#include "core/ecs/main_controller.h"
#include "core/library/object_database_reference.h"
#include "engine/flow/observable.h"
#include "modules/module_type.h"
#include "world/center_components.h"
#include "world/price_operator.h"

class CenterTimeController;
class EnergyModuleController;
class ModuleController;
class MoneyController;
struct ModuleEntry;
class WaterModuleController;

// A room of a center, and how it is when the center is new.
struct ModuleInfo {
    Utilities::ObjectDatabaseReference<EntityBuilder> config;
    ModuleState state{};
    FIELDS(config, state);
};

class CenterModulesSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(CenterModulesSettings);
    FIELDS(centerType, modules);
    ::CenterType centerType{};
    std::vector<ModuleInfo> modules;
};

// The root of a center's scene.
class CenterBehaviour : public Behaviour {
public:
    std::vector<Weak<SceneObject>> modules;  // in the order of the settings
    Weak<SceneObject> entrance;              // what one sees first, while there are no admissions
    Weak<SceneObject> cameraLeftBottomBound, cameraRightTopBound;
    FIELDS(modules, entrance, cameraLeftBottomBound, cameraRightTopBound);
};

// A location of the hospital with its rooms.
class CenterController : public MainController {
public:
    TYPE_ALIAS(CenterController);
    void SetEntity(const Ref<::Entity>& to) override;
    ::CenterType CenterType() const { return settings->centerType; }
    DimensionName BoundedDimension() const { return DimensionName(CenterType()); }  // where its rooms live

    CenterStatus Status() const { return centerStatus->centerStatus; }
    void SetStatus(CenterStatus to) { centerStatus->centerStatus = to; }
    bool EverLoaded() const { return centerStatus->everLoaded; }
    DateTime LastSeen() const { return lastSeen->dateTime; }  // when the player was here
    void SetLastSeen(DateTime to) { lastSeen->dateTime = to; }
    bool TryUnlock();  // false: it was open already

    // Brings it into play with its scene, and takes it out again.
    Task<> Load();
    void Unload();

    // Its rooms come to life in its scene: new ones, or those of the save.
    Task<> LoadModules(const CenterBehaviour& scene);
    void RestartConstruction(TimeSpan away);

    Ref<::MoneyController> MoneyController() const { return money; }
    Ref<::CenterTimeController> CenterTimeController() const { return time; }
    const Ref<EnergyModuleController>& Energy() const { return energy; }
    const Ref<WaterModuleController>& Water() const { return water; }

    // Its rooms, in the order of the settings. They are there while the player is.
    const std::vector<Ref<ModuleController>>& InnerModules() const { return modules; }
    Ref<ModuleController> GetModule(const ModuleEntry& entry) const;  // none when there is none
    std::vector<Ref<ModuleController>> GetModules(ModuleType type) const;
    std::vector<Ref<ModuleController>> GetBuiltModules(ModuleType type) const;
    std::vector<Ref<ModuleController>> GetAvailableModules() const;
    // As one walks through them. Admissions come first, and last again, so that the walk goes round.
    std::vector<Ref<ModuleController>> GetBuiltModulesExceptCells(bool includeBlocks) const;
    std::vector<Ref<ModuleController>> GetBuiltModulesForModulesList() const;  // each of them once

    PriceOperator priceOperator;
    Reactive<float> centerProgressRate;  // of the patients to cure here: 0 to 1

private:
    void FinishInitialization() override;

    Ref<CenterModulesSettings> settings;
    Ref<CenterStatusComponent> centerStatus;
    Ref<DateTimeComponent> lastSeen;
    Weak<SceneObject> scene;  // while the player is here
    Ref<::MoneyController> money;
    Ref<::CenterTimeController> time;
    std::vector<Ref<ModuleController>> modules;
    Ref<EnergyModuleController> energy;
    Ref<WaterModuleController> water;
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
