#pragma once
#include "core/ecs/entity_builder.h"
#include "core/ecs/main_controller.h"
#include "core/library/object_database_reference.h"
#include "core/localization/localizable_text.h"
#include "engine/draw/sprite.h"
#include "engine/flow/observable.h"
#include "modules/inner_modules.h"
#include "world/center_components.h"
#include "world/price_operator.h"

class BaseOfflineController;
class CenterTimeController;
class EnergyModuleController;
class ICenterLife;
class IncomeAndExpensesController;
class LaborController;
class ModuleController;
class MoneyController;
class PatientsFellowship;
class SectorController;
class StaffController;
class VipCampaignController;
struct ModuleEntry;
class WaterModuleController;
class ZeroCuredMechanic;

// What a center is to the player.
class CenterSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(CenterSettings);
    FIELDS(title, description, picture, plate, subsidy);
    LocalizableText title, description;
    Address<Sprite> picture;
    Color plate = White;  // behind the picture
    float subsidy = 0;    // cash an hour, whoever lives there
};

class CenterModulesSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(CenterModulesSettings);
    FIELDS(centerType, modules, mechanics);
    ::CenterType centerType{};
    std::vector<ModuleInfo> modules;
    // Whatever stands here is made with its rooms, also for an older game, and wakes after them.
    std::vector<Utilities::ObjectDatabaseReference<EntityBuilder>> mechanics;
};

// The root of a center's scene.
class CenterBehaviour : public Behaviour {
public:
    std::vector<Weak<SceneObject>> modules;  // "Kitchen" is the place of the rooms "Kitchen" and "Center2Kitchen"
    SceneObject& PlaceOf(std::string_view blueprint) const;
    Weak<SceneObject> entrance;  // what one sees first, while there are no admissions
    Weak<SceneObject> cameraLeftBottomBound, cameraRightTopBound;
    Weak<SceneObject> staff, patients;  // they hang here
    Weak<SceneObject> arrivals;         // the stop of the truck with new patients, if they come by one
    FIELDS(modules, entrance, cameraLeftBottomBound, cameraRightTopBound, staff, patients, arrivals);
};

// A location of the hospital: owns its rooms, its clock and its money. It lives as long as the game; its rooms are
// there while the player is.
class CenterController : public MainController {
public:
    TYPE_ALIAS(CenterController);
    void SetEntity(const Ref<::Entity>& to) override;
    ::CenterType CenterType() const { return modulesSettings->centerType; }
    DimensionName BoundedDimension() const { return DimensionName(CenterType()); }  // where its rooms live
    const CenterSettings& Settings() const { return *settings; }

    CenterStatus Status() const { return centerStatus->centerStatus; }
    void SetStatus(CenterStatus to) { centerStatus->centerStatus = to; }
    bool EverLoaded() const { return centerStatus->everLoaded; }
    Weak<CenterController> Next() const;  // of the regular ones; none after the last, and none in events
    Weak<CenterController> Previous() const;
    bool TryUnlock();  // false: it was open already

    // Cured patients. As many as the target open the next center.
    const Reactive<int>& Cured() const { return centerStatus->curedPoints; }
    void AddCuredPoints(int points);  // whatever they are given for, also while the player is elsewhere

    // Brings its rooms into their scene: new ones, or those of the save. They still sleep.
    Task<> Load();
    void TakeScene(SceneObject& scene);
    void RestartConstruction(TimeSpan away);
    Task<> Wake();      // its rooms, then those that came with them, then its mechanics
    void Activate();    // whatever lives in it: see ICenterLife
    void Deactivate();  // and its clock
    void PutToSleep();
    void Unload();

    const Ref<::MoneyController>& MoneyController() const { return money; }
    const Ref<::CenterTimeController>& CenterTimeController() const { return time; }
    const Ref<::IncomeAndExpensesController>& IncomeAndExpensesController() const { return incomeAndExpenses; }
    const Ref<::VipCampaignController>& VipCampaignController() const { return vipCampaign; }
    const Ref<BaseOfflineController>& OfflineController() const { return offline; }
    const Ref<::StaffController>& StaffController() const { return staff; }
    const Ref<::PatientsFellowship>& PatientsFellowship() const { return patients; }
    const Ref<::ZeroCuredMechanic>& ZeroCuredMechanic() const { return zeroCured; }  // none in events
    const Ref<::LaborController>& LaborController() const { return labor; }
    const Ref<EnergyModuleController>& Energy() const { return energy; }
    const Ref<WaterModuleController>& Water() const { return water; }
    const std::vector<Ref<SectorController>>& Sectors() const { return sectors; }

    template <class T>
    Ref<T> GetMechanic() const;  // none when it has no such one
    template <class T>
    Ref<T> MechanicSettings() const;  // of the first mechanic that has some, or else the defaults

    // Its rooms, in the order of the settings, each followed by those inside. They are there while the player is.
    const std::vector<Ref<ModuleController>>& InnerModules() const { return modules; }
    Ref<ModuleController> GetModule(const ModuleEntry& entry) const;  // none when there is none
    template <class T>
    Ref<T> GetModule() const;  // the first of that class, or none
    std::vector<Ref<ModuleController>> GetModules(ModuleType type) const;
    std::vector<Ref<ModuleController>> GetBuiltModules(ModuleType type) const;
    std::vector<Ref<ModuleController>> GetAvailableModules() const;
    // As one walks through them. Admissions come first, and last again, so that the walk goes round.
    std::vector<Ref<ModuleController>> GetBuiltModulesExceptCells(bool includeBlocks) const;
    std::vector<Ref<ModuleController>> GetBuiltModulesForModulesList() const;  // each of them once

    PriceOperator priceOperator;
    Reactive<float> centerProgressRate;  // of the patients to cure here: 0 to 1

private:
    void PrimeInitialization() override;
    void FinishInitialization() override;
    void OnAfterCreated() override { SetStatus(CenterStatus::Locked); }
    void OpenNextIfCured();
    void UpdateProgressRate();
    Weak<CenterController> Neighbour(int distance) const;
    std::vector<Weak<ICenterLife>> Life() const;
    void LoadModules(const CenterBehaviour& scene);
    void LoadModule(const ModuleInfo& info, SceneObject& object);
    std::vector<Ref<MainController>> AllModules() const;  // also those inside others, in the order they were made

    Ref<CenterSettings> settings;
    Ref<CenterModulesSettings> modulesSettings;
    Ref<CenterStatusComponent> centerStatus;
    int curedTarget = 0;
    Ref<::MoneyController> money;
    Ref<::CenterTimeController> time;
    Ref<::IncomeAndExpensesController> incomeAndExpenses;
    Ref<::VipCampaignController> vipCampaign;
    Ref<BaseOfflineController> offline;
    Ref<::StaffController> staff;
    Ref<::PatientsFellowship> patients;
    Ref<::ZeroCuredMechanic> zeroCured;
    std::vector<Ref<ModuleController>> modules;
    std::vector<Ref<SectorController>> sectors;
    std::vector<Ref<MainController>> mechanics;
    Ref<::LaborController> labor;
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

// ---- details

template <class T>
Ref<T> CenterController::GetModule() const {
    for (const Ref<ModuleController>& module : modules)
        if (Ref<T> found = As<T>(module)) return found;
    return nullptr;
}

template <class T>
Ref<T> CenterController::GetMechanic() const {
    for (const Ref<MainController>& mechanic : mechanics)
        if (Ref<T> found = As<T>(mechanic)) return found;
    return nullptr;
}

template <class T>
Ref<T> CenterController::MechanicSettings() const {
    for (const Ref<MainController>& mechanic : mechanics)
        if (Ref<T> found = mechanic->Entity().GetComponent<T>()) return found;
    return Make<T>();
}
