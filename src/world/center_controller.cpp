/*
 * Runs one center from the loading of its scene to its unloading. Load() claims the rooms, pairs
 * them with places in the scene and fills the lists of modules, sectors and mechanics. Wake()
 * wakes these and drops what stays asleep, Activate() and Deactivate() pass the player's coming
 * and going on to the parts that take part in it, and Unload() empties the lists. The room queries
 * read the same lists, so they find nothing before Load() or after Unload(). The count of cured
 * patients lives on in the status and opens the next center.
 */
#include "world/center_controller.h"

#include <algorithm>
#include <ranges>

#include "agents/labor.h"
#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/cycle/controller_states.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "app/saves/config_values.h"
#include "collection/zero_cured.h"
#include "core/ecs/dimension.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/ecs/entity_references.h"
#include "core/ecs/entity_streams.h"
#include "core/ecs/listed_controller.h"
#include "core/shell.h"
#include "economy/income.h"
#include "economy/money.h"
#include "economy/vip_campaign.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"
#include "modules/rails.h"
#include "modules/resource_modules.h"
#include "modules/sector.h"
#include "patients/patients_fellowship.h"
#include "progression/tutorial.h"
#include "world/center_life.h"
#include "world/center_offline.h"
#include "world/center_time.h"
#include "world/day_night.h"

std::string CenterExtensions::ContentLabel(CenterType type) {
    if (type == CenterType::Center1) return "";
    return RemoteHelper::CenterSuffix(type);
}

// A place fits when its name is part of the blueprint's name: `Kitchen` takes `BigKitchen`. Two
// that fit, such as `Block` and `BlockA` for `BlockA`, are an error, since the order in the scene
// must not decide.
SceneObject& CenterBehaviour::PlaceOf(std::string_view blueprint) const {
    SceneObject* place = nullptr;
    for (const Weak<SceneObject>& module : modules) {
        if (blueprint.find(module->Name()) == blueprint.npos) continue;
        if (place)
            throw Error("In '{}' both '{}' and '{}' may be the place of {}.", Owner().Name(), place->Name(),
                        module->Name(), blueprint);
        place = module.Get();
    }
    if (!place)
        throw Error("'{}' has no place for {}: name one like it, or like a part of its name.", Owner().Name(),
                    blueprint);
    return *place;
}

void CenterController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    settings = to->GetComponent<CenterSettings>();
    modulesSettings = to->GetComponent<CenterModulesSettings>();
    if (!settings || !modulesSettings)
        throw Error("{} is no center: its blueprint needs CenterSettings and CenterModulesSettings.", to->ToString());
    centerStatus = to->GetOrAddComponent<CenterStatusComponent>();
    curedTarget = RemoteHelper::CuredTarget(CenterType());
}

void CenterController::PrimeInitialization() {
    time = ListedController<::CenterTimeController>(Entity());
    money = ListedController<::MoneyController>(Entity());
    offline = ListedController<BaseOfflineController>(Entity());
    staff = ListedController<::StaffController>(Entity());
    patients = ListedController<::PatientsFellowship>(Entity());
    vipCampaign = ListedController<::VipCampaignController>(Entity());
    incomeAndExpenses = ListedController<::IncomeAndExpensesController>(Entity());
    zeroCured = GetExistingController<::ZeroCuredMechanic>(Entity());
    UpdateProgressRate();
}

void CenterController::FinishInitialization() { PublishInitialized(*this); }

// ---- from center to center

Weak<CenterController> CenterController::Neighbour(int distance) const {
    ::CenterType type = ::CenterType(int(CenterType()) + distance);
    // Both ends of the step must be regular centers; from or to any other there is no neighbour.
    bool isRegular = CenterExtensions::IsRegular(CenterType()) && CenterExtensions::IsRegular(type);
    return isRegular ? Game::GetCenter(type) : nullptr;
}
Weak<CenterController> CenterController::Next() const { return Neighbour(1); }
Weak<CenterController> CenterController::Previous() const { return Neighbour(-1); }

bool CenterController::TryUnlock() {
    // Only a locked center opens, so calling again changes nothing and publishes no second
    // message.
    if (Status() != CenterStatus::Locked) return false;
    SetStatus(CenterStatus::NotActive);
    Game::MessageBroker.Publish(CenterUnlockedMessage{CenterType()});
    return true;
}

void CenterController::AddCuredPoints(int points) {
    // Added as doubles, because the sum of two ints could overflow before ToInt() sees it.
    centerStatus->curedPoints = ToInt(double(Cured().Value()) + points);
    OpenNextIfCured();
    UpdateProgressRate();
}

void CenterController::OpenNextIfCured() {
    if (Cured().Value() < curedTarget) return;
    if (Weak<CenterController> next = Next()) next->TryUnlock();
}

void CenterController::UpdateProgressRate() {
    // 50 of 200 give 0.25, and 300 of 200 stay at 1. Without a target the center counts as done,
    // and nothing is divided by zero.
    centerProgressRate = curedTarget > 0 ? std::min(float(Cured().Value()) / float(curedTarget), 1.f) : 1;
}

// ---- while the player is here

Task<> CenterController::Load() {
    priceOperator.CacheRemoteValues(CenterType());
    Weak<SceneObject> scene = co_await Content::LoadScene(std::string(NameOf(CenterType())));
    TakeScene(*scene);
    // Comes last: if the scene can't be taken, the exception passes by and the status stays as it
    // was.
    SetStatus(CenterStatus::Active);
}

void CenterController::TakeScene(SceneObject& scene) {
    LinkWorldObject(Entity(), scene);
    try {
        // Before the rooms are loaded, and only for a center that was loaded before: on the first
        // visit there is no absence to measure.
        if (EverLoaded()) offline->CalculateAwayInterval();
        LoadModules(*scene.Get<CenterBehaviour>());
        if (auto lessons = Entity().GetComponent<ScenariosComponent>(); lessons && Tutorial::Instance)
            Tutorial::Instance->CreateScenariosEntities(*Shell::GetDimension(BoundedDimension()), *lessons,
                                                        !EverLoaded());
    } catch (...) {
        DisableWorldObject();
        throw;
    }
    // Set at the end, because LoadModule() and the lessons ask whether this is the first time. A
    // first load that fails is repeated as a first one.
    centerStatus->everLoaded = true;
}

void CenterController::LoadModules(const CenterBehaviour& scene) {
    if (scene.modules.size() != modulesSettings->modules.size())
        throw Error("{}: its scene has {} rooms, its settings {}.", CenterType(), scene.modules.size(),
                    modulesSettings->modules.size());
    Ref<Dimension> dimension = Shell::GetDimension(BoundedDimension());
    dimension->FollowBlueprints();
    // A load that threw halfway has left entries here, which would otherwise appear twice.
    modules.clear();
    sectors.clear();
    mechanics.clear();
    for (size_t index = 0; index < modulesSettings->modules.size(); index++) {
        const ModuleInfo& info = modulesSettings->modules[index];
        // Outside the guard: a room without its place means that scene and settings don't match,
        // which stops the load. A room that only fails to load is hidden, and the rest goes on.
        SceneObject& object = scene.PlaceOf(Content::NameOf(info.config.ID()));
        bool isThere = Guard("loading a room", std::source_location::current(), [&] { LoadModule(info, object); });
        if (!isThere) object.SetActive(false);
    }
    // A failure in the guarded loop may have left one of them out, but the labor below
    // dereferences both.
    if (!energy || !water) throw Error("{} needs a room for energy and one for water.", CenterType());
    for (const auto& mechanic : modulesSettings->mechanics)
        Guard("making one of a center's mechanics", std::source_location::current(),
              [&] { mechanics.push_back(MainControllerOf(*dimension->ClaimEntity(mechanic.ID()))); });
    std::vector<Weak<LaborSource>> work{*water, *energy};
    for (const Ref<MainController>& mechanic : mechanics)
        if (auto* source = dynamic_cast<LaborSource*>(mechanic.Get())) work.push_back(*source);
    labor = Make<::LaborController>(std::move(work));
}

void CenterController::LoadModule(const ModuleInfo& info, SceneObject& object) {
    Ref<::Entity> entity = Shell::GetDimension(BoundedDimension())->ClaimEntity(info.config.ID());
    Ref<ModuleController> module = MainControllerOf<ModuleController>(*entity);
    // What new hospitals begin with stands in the older ones, too; so do headquarters, which came later.
    bool isNew = module->FirstTimeInitialization();
    bool isGift = isNew && EverLoaded() && module->ModuleType() == ModuleType::Headquarters;
    ModuleState state = isGift ? ModuleState::Built : info.state;
    // A room that is known already keeps its state, except that Built in the settings is applied
    // on each load.
    if (isNew || state == ModuleState::Built) module->SetInitialState(state);
    if (std::optional<RefContext> context = FromName<RefContext>(NameOf(module->ModuleType())))
        AddRef(Entity(), entity, *context);
    module->InjectWorldObject(object);
    Ref<SectorController> sector = As<SectorController>(module);
    if (sector) {
        sector->SetId(int(sectors.size()));
        sector->LoadInnerModules();
        sectors.push_back(sector);
    }
    modules.push_back(module);
    // Inner rooms follow right after their sector; GetModule() and the filters see them in this
    // order.
    if (sector) std::ranges::copy(sector->InnerModules(), std::back_inserter(modules));
    if (Ref<EnergyModuleController> one = As<EnergyModuleController>(module)) energy = one;
    if (Ref<WaterModuleController> one = As<WaterModuleController>(module)) water = one;
}

// Asks the dimension rather than `modules`, so it can also find rooms that are not in that list.
std::vector<Ref<MainController>> CenterController::AllModules() const {
    std::vector<Ref<MainController>> all = Shell::GetDimension(BoundedDimension())->Bindings()->GetAllMainControllers();
    std::erase_if(all, [](const Ref<MainController>& one) { return !As<ModuleController>(one); });
    return all;
}

Task<> CenterController::Wake() {
    // Noted before anything wakes, index by index with `modules`: the place of a room that stays
    // asleep has to be hidden below.
    std::vector<Weak<SceneObject>> places;
    for (const Ref<ModuleController>& module : modules) places.push_back(module->WorldObject());
    std::vector<Ref<MainController>> known, next = AllModules();
    // Waking a room may bring new ones. Each round wakes only those not known before, and the loop
    // ends when a round brings none.
    while (!next.empty()) {
        known.insert(known.end(), next.begin(), next.end());
        co_await ::Wake(std::move(next));
        next = AllModules();
        std::erase_if(next, [&](const Ref<MainController>& one) { return std::ranges::count(known, one) > 0; });
    }
    co_await ::Wake(mechanics);

    // Asleep means that the entity doesn't answer with this very controller.
    auto sleeps = [](const auto& one) { return ExistingMainController(one->Entity()).Get() != one.Get(); };
    for (size_t index = 0; index < modules.size(); index++)
        if (sleeps(modules[index])) places[index]->SetActive(false);  // nobody would answer there
    // After the loop above, which needs the indexes of `modules` and `places` to agree.
    std::erase_if(modules, sleeps);
    std::erase_if(mechanics, sleeps);
    if (sleeps(energy) || sleeps(water)) throw Error("{} can't do without its energy and its water.", CenterType());
    for (const Ref<::Entity>& entity : Shell::GetDimension(BoundedDimension())->GetAllEntities())
        if (entity->GetComponent<ModuleStateComponent>() && !ExistingMainController(*entity))
            Log::Warning("{} sleeps: {} has no such room.", entity->ToString(), CenterType());
}

void CenterController::PutToSleep() {
    // Wake() backwards: first the mechanics, which woke last, then the rooms from last to first.
    for (const Ref<MainController>& mechanic : mechanics) EntityDisableUtility::DisableMain(*mechanic);
    std::vector<Ref<MainController>> rooms = AllModules();
    for (const Ref<MainController>& room : rooms | std::views::reverse) EntityDisableUtility::DisableMain(*room);
}

// Gathered anew at each call, the center's own controllers first, then the mechanics. Activate()
// goes through them in this order and Deactivate() in reverse, so that what began last ends first.
std::vector<Weak<ICenterLife>> CenterController::Life() const {
    std::vector<Weak<ICenterLife>> life;
    auto add = [&](const auto& controller) {
        if (auto* one = dynamic_cast<ICenterLife*>(controller.Get())) life.emplace_back(*one);
    };
    std::ranges::for_each(GetAllControllersExceptMain(Entity()), add);
    std::ranges::for_each(mechanics, add);
    return life;
}

void CenterController::Activate() {
    OpenNextIfCured();  // there may have been more to cure when the game was saved
    // Guarded one by one, so a part that throws doesn't keep the others from starting.
    for (const Weak<ICenterLife>& one : Life())
        Guard("activating a part of a center", std::source_location::current(), [&] { one->Activate(); });
}

void CenterController::Deactivate() {
    offline->SetLastSeen(GameCycleController::PlayerWasHere());
    time->PauseTime();
    time->Deactivate();
    for (const Weak<ICenterLife>& one : Life() | std::views::reverse)
        Guard("deactivating a part of a center", std::source_location::current(), [&] { one->Deactivate(); });
    // Needs the world object, so Deactivate() must run before Unload() lets go of it.
    WorldObject()->Get<DayNightMaterialsController>()->Deactivate();
}

void CenterController::Unload() {
    modules.clear();
    sectors.clear();
    mechanics.clear();
    labor = nullptr;
    energy = nullptr;
    water = nullptr;
    // What is saved with the status, everLoaded and the cured points, remains; only what Load()
    // builds anew is dropped.
    SetStatus(CenterStatus::NotActive);
    DisableWorldObject();
}

void CenterController::RestartConstruction(TimeSpan away) {
    for (const Ref<ModuleController>& module : modules) module->RestartConstruction(away);
}

// ---- its rooms

Ref<ModuleController> CenterController::GetModule(const ModuleEntry& entry) const {
    auto found = std::ranges::find_if(modules, [&](const auto& one) { return entry.Names(*one); });
    return found == modules.end() ? nullptr : *found;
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
        // Admissions are listed even while unbuilt, and at both ends, which makes the walk a
        // round. One admissions room, a built kitchen and a built yard give four entries.
        std::vector<Ref<ModuleController>> next = type == Admissions ? GetModules(type) : GetBuiltModules(type);
        walk.insert(walk.end(), next.begin(), next.end());
    }
    return walk;
}

std::vector<Ref<ModuleController>> CenterController::GetBuiltModulesForModulesList() const {
    std::vector<Ref<ModuleController>> list = GetBuiltModulesExceptCells(true);
    // Drops the second Admissions that closes the walk. Without one in front, the last entry is a
    // room of its own and stays.
    if (!list.empty() && list.front()->ModuleType() == ModuleType::Admissions) list.pop_back();
    return list;
}
