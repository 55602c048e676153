#pragma once
#include "core/ecs/main_controller.h"
#include "modules/module_components.h"

class UIElement;

// The screen of a built room, as rules see it.
struct IEquipmentScreen {
    virtual ~IEquipmentScreen() = default;
    virtual void Select(int index) = 0;  // of the room's equipment
};
std::function<void(UIElement*)> SelectEquipment(int index);  // for `OpenModuleScreen`

// A room of a center: first a plot, then a building site, then built.
class ModuleController : public MainController {
public:
    void SetEntity(const Ref<::Entity>& to) override;

    virtual ::ModuleType ModuleType() const = 0;
    std::string ModuleName() const;  // with its number
    // For analytics
    virtual std::string ModuleInvariant() const { return std::string(NameOf(ModuleType())); }
    virtual int Number() const { return 0; }  // among its like; 0: the only one
    std::string BaseModuleName() const { return basicSettings->moduleName.Localize(); }
    std::string ModuleDescription() const { return basicSettings->moduleDescription.Localize(); }
    std::string ModuleDetailedDescription() const;
    const BasicModuleSettings& Settings() const { return *basicSettings; }

    const Weak<ModuleController>& Parent() const { return parent; }  // the room that it is a part of, or none
    void SetParent(ModuleController& to) { parent = to; }

    // State
    const Reactive<ModuleState>& State() const { return stateComponent->moduleState; }
    virtual ModuleState CurrentState() const { return State().Value(); }
    bool IsBuilt() const { return CurrentState() == ModuleState::Built; }
    bool IsBuiltOrConstructing() const { return IsBuilt() || CurrentState() == ModuleState::Constructing; }
    void SetInitialState(ModuleState to) { stateComponent->moduleState = to; }  // of a new room, before it appears
    void SetInitialStateAfterParentModuleBuilt(ModuleState to);

    // What it takes
    virtual CostInfo ConstructionCostInfo() const;
    virtual float ConstructionTime() const { return constructionSettings->constructionTimeSeconds; }
    // In any state; until it stands, with that of the rooms that come with it.
    int SelfEnergyConsumption() const { return SelfConsumption(&::ConstructionSettings::energyConsumption); }
    int SelfWaterConsumption() const { return SelfConsumption(&::ConstructionSettings::waterConsumption); }
    virtual int TotalEnergyConsumption() const { return IsBuiltOrConstructing() ? SelfEnergyConsumption() : 0; }
    virtual int TotalWaterConsumption() const { return IsBuiltOrConstructing() ? SelfWaterConsumption() : 0; }
    virtual float BaseIncome() const { return 0; }  // an hour

    // Construction
    [[nodiscard]] bool CanStartConstruction() const;  // whatever it costs
    bool StartConstruction();                         // false: nothing happened, and nothing was paid
    int SpeedUpCost() const;                          // gems to finish now; -1 while nothing is being built
    void ForceCompleteConstruction();                 // for that price
    void ForceBuild();                                // for nothing
    void AddBuilder() { SetBuilders(constructing->buildersAmount + 1); }  // without one nothing advances
    void RemoveBuilder();
    void RestartConstruction(TimeSpan away);  // after a load
    virtual void OnPreCenterUnload();         // call the base, too
    const Ref<::ConstructingComponent>& ConstructingComponent() const { return constructing; }

    // Not before another room. The latest one asked for counts.
    void SetBlockingModule(const Ref<ModuleController>& to);
    const Reactive<bool>& IsBlocked() const { return isBlocked; }
    Ref<ModuleController> BlockingModule() const { return Ref(blockingModule.Get()); }

    void OpenModuleScreen(std::function<void(UIElement*)> callback = {});  // of a built room: an `IEquipmentScreen`
    void FocusOnModule();

protected:
    bool CustomWorldObjectDisabling(SceneObject&) override { return true; }  // it belongs to the center's scene
    virtual void InnerOnBuilt() {}
    virtual std::vector<Ref<ModuleController>> ModulesBuiltWithIt() const { return {}; }
    const ::ConstructionSettings& ConstructionSettings() const { return *constructionSettings; }

private:
    int SelfConsumption(int ::ConstructionSettings::*resource) const;
    void SetState(ModuleState to);
    void BeginConstruction();
    void SetBuilders(int amount);
    void OnBuilt();

    Weak<ModuleController> parent;
    Ref<ModuleStateComponent> stateComponent;
    Ref<::ConstructingComponent> constructing;
    Ref<::ConstructionSettings> constructionSettings;
    Ref<BasicModuleSettings> basicSettings;
    Weak<ModuleController> blockingModule;
    Reactive<bool> isBlocked;
    Subscription blocking;
};

// On the game's broker, then on the application's.
struct ModuleConstructingMessage {
    Ref<ModuleController> module;
};
// On the game's broker.
struct ModuleBuiltMessage {
    Ref<ModuleController> module;
};
