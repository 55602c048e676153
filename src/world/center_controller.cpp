#include "world/center_controller.h"

#include <algorithm>

#include "app/app.h"
#include "app/game.h"
#include "app/saves/config_values.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_streams.h"
#include "core/shell.h"
#include "economy/money.h"
#include "engine/flow/task.h"
#include "modules/rails.h"
#include "modules/resource_modules.h"
#include "world/center_time.h"

std::string CenterExtensions::ContentLabel(CenterType type) {
    if (type == CenterType::Center1) return "";
    return RemoteHelper::CenterSuffix(type);
}

void CenterController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    settings = to->GetComponent<CenterModulesSettings>();
    centerStatus = to->GetOrAddComponent<CenterStatusComponent>();
    lastSeen = to->GetOrAddComponent<DateTimeComponent>();
    money = GetOrCreateController<::MoneyController>(*to);
    time = GetOrCreateController<::CenterTimeController>(*to);
}

void CenterController::FinishInitialization() { PublishInitialized(*this); }

bool CenterController::TryUnlock() {
    if (Status() != CenterStatus::Locked) return false;
    SetStatus(CenterStatus::NotActive);
    Game::MessageBroker.Publish(CenterUnlockedMessage{CenterType()});
    return true;
}

Task<> CenterController::Load() {
    priceOperator = {RemoteHelper::K1(CenterType()), RemoteHelper::M1(CenterType()), RemoteHelper::K2(CenterType()),
                     RemoteHelper::M2(CenterType())};
    scene = co_await Content::LoadScene(std::string(NameOf(CenterType())));
    co_await LoadModules(*scene->Get<CenterBehaviour>());
    centerStatus->everLoaded = true;
    SetStatus(CenterStatus::Active);
}

void CenterController::Unload() {
    SetLastSeen(App::Time());
    time->PauseTime();
    time->Deactivate();
    for (const Ref<ModuleController>& module : modules) module->OnPreCenterUnload();
    for (const Ref<ModuleController>& module : std::exchange(modules, {})) module->Disable();
    energy = nullptr;
    water = nullptr;
    SetStatus(CenterStatus::NotActive);
    if (scene) Destroy(*scene);
}

Task<> CenterController::LoadModules(const CenterBehaviour& scene) {
    if (scene.modules.size() != settings->modules.size())
        throw Error("{}: its scene has {} rooms, its settings {}.", CenterType(), scene.modules.size(),
                    settings->modules.size());
    Ref<Dimension> dimension = Shell::GetDimension(DimensionName(CenterType()));
    modules.clear();
    std::vector<Task<>> initializing;
    for (size_t index = 0; index < settings->modules.size(); index++) {
        const ModuleInfo& info = settings->modules[index];
        Ref<::Entity> entity = dimension->GetEntityByBlueprint(info.config.ID());
        bool isNew = !entity;
        if (isNew) entity = dimension->CreateEntity(info.config.ID());
        Ref<ModuleController> module = MainControllerOf<ModuleController>(*entity);
        if (isNew) module->SetInitialState(info.state);
        module->InjectWorldObject(*scene.modules[index]);
        modules.push_back(module);
        if (Ref<EnergyModuleController> one = As<EnergyModuleController>(module)) energy = one;
        if (Ref<WaterModuleController> one = As<WaterModuleController>(module)) water = one;
    }
    for (const Ref<ModuleController>& module : modules) initializing.push_back(module->Initialize());
    co_await All(std::move(initializing));
    if (!energy || !water) throw Error("{} needs a room for energy and one for water.", CenterType());
    energy->CalculateBudget();
    water->CalculateBudget();
}

void CenterController::RestartConstruction(TimeSpan away) {
    for (const Ref<ModuleController>& module : modules) module->RestartConstruction(away);
}

// ---- its rooms

Ref<ModuleController> CenterController::GetModule(const ModuleEntry& entry) const {
    if (entry.moduleType == ModuleType::Generic || entry.moduleType == ModuleType::ShuttleStop) return nullptr;
    for (const Ref<ModuleController>& module : modules)
        if (module->ModuleType() == entry.moduleType && (!module->Number() || module->Number() == entry.number))
            return module;
    return nullptr;
}

static std::vector<Ref<ModuleController>> Filter(const std::vector<Ref<ModuleController>>& modules, auto wanted) {
    std::vector<Ref<ModuleController>> found;
    std::copy_if(modules.begin(), modules.end(), std::back_inserter(found), [&](auto& one) { return wanted(*one); });
    return found;
}

std::vector<Ref<ModuleController>> CenterController::GetModules(ModuleType type) const {
    return Filter(modules, [type](const ModuleController& one) { return one.ModuleType() == type; });
}

std::vector<Ref<ModuleController>> CenterController::GetBuiltModules(ModuleType type) const {
    return Filter(modules, [type](const ModuleController& one) { return one.ModuleType() == type && one.IsBuilt(); });
}

std::vector<Ref<ModuleController>> CenterController::GetAvailableModules() const {
    return Filter(modules, [](const ModuleController& one) { return one.CurrentState() == ModuleState::Available; });
}

std::vector<Ref<ModuleController>> CenterController::GetBuiltModulesExceptCells(bool includeBlocks) const {
    using enum ModuleType;
    std::vector<Ref<ModuleController>> walk;
    for (ModuleType type :
         {Admissions,   MedicalOffice, DiningHall,      Block,         Kitchen,  Yard,      Laboratory,    GeneticsLab,
          Biomaterials, Injection,     ShuttleStop,     OrderliesRoom, Workshop, Garage,    Psychotherapy, Infirmary,
          Energy,       Water,         MaintenanceRoom, Headquarters,  Generic,  Admissions}) {
        if (type == Block && !includeBlocks) continue;
        std::vector<Ref<ModuleController>> next = type == Admissions ? GetModules(type) : GetBuiltModules(type);
        walk.insert(walk.end(), next.begin(), next.end());
    }
    return walk;
}

std::vector<Ref<ModuleController>> CenterController::GetBuiltModulesForModulesList() const {
    std::vector<Ref<ModuleController>> list = GetBuiltModulesExceptCells(true);
    if (!list.empty() && list.front()->ModuleType() == ModuleType::Admissions) list.pop_back();
    return list;
}
