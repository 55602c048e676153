#include "modules/module_controller.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "economy/money.h"
#include "modules/module_scene.h"
#include "modules/resource_modules.h"
#include "modules/room_events.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

namespace {
// Every construction counts one builder until builders exist; then they come and go by themselves.
constexpr int buildersWithoutGuild = 1;
}  // namespace

void ModuleController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    stateComponent = to->GetOrAddComponent<ModuleStateComponent>();
    constructing = to->GetOrAddComponent<::ConstructingComponent>();
    constructionSettings = to->GetComponent<::ConstructionSettings>();
    basicSettings = to->GetComponent<BasicModuleSettings>();
    if (!constructionSettings || !basicSettings)
        throw Error("{} is no room: its blueprint needs ConstructionSettings and BasicModuleSettings.", to->ToString());
}

std::string ModuleController::ModuleDetailedDescription() const {
    std::string detailed = basicSettings->moduleDetailedDescription.Localize();
    return detailed.empty() ? ModuleDescription() : detailed;
}

// ---- state

void ModuleController::SetState(ModuleState to) {
    if (Weak<SceneObject> object = WorldObject())
        if (Weak<ConstructionBehaviour> scene = object->Get<ConstructionBehaviour>()) scene->ChangeState(to);
    stateComponent->moduleState = to;
}

void ModuleController::SetInitialStateAfterParentModuleBuilt(ModuleState to) {
    if (to == CurrentState()) return;
    if (to == ModuleState::Built) OnBuilt();
    else SetState(to);
}

void ModuleController::SetBlockingModule(const Ref<ModuleController>& to) {
    blockingModule = to.Get();
    blocking.End();
    isBlocked = to && !to->IsBuilt();
    if (isBlocked.Value())
        blocking = to->State().Subscribe([this](ModuleState state) {
            if (state == ModuleState::Built) isBlocked = false;
        });
}

// ---- its screen

void ModuleController::OpenModuleScreen(std::function<void(UIElement*)> callback) {
    if (Weak<SceneObject> object = WorldObject())
        if (Weak<ModuleInputHandler> handler = object->Get<ModuleInputHandler>())
            handler->OpenModuleScreen(std::move(callback));
}

void ModuleController::FocusOnModule() {
    if (Weak<SceneObject> object = WorldObject())
        CameraController::SetPositionSpeedBased(object->World().position, 500, Ease::OutQuad);
}

// ---- construction

CostInfo ModuleController::ConstructionCostInfo() const {
    int cost = constructionSettings->constructionCost;
    if (constructionSettings->currency == Currency::Gems) return CostInfo::Gems(cost);
    return CostInfo::Cash(Game::CurrentCenter->priceOperator.Operate(cost, constructionSettings->useK2M2));
}

bool ModuleController::CanStartConstruction() const {
    const CenterController& center = *Game::CurrentCenter;
    return CurrentState() == ModuleState::Available && center.Energy()->CanConstruct(*this) &&
           center.Water()->CanConstruct(*this);
}

bool ModuleController::StartConstruction() {
    if (!CanStartConstruction()) return false;
    if (!PlayerResources::TrySpendCost(ConstructionCostInfo())) return false;
    if (ConstructionTime() >= 1) {
        StartTimer();
        SetState(ModuleState::Constructing);
        Game::MessageBroker.Publish(ModuleConstructingMessage{Ref(this)});
    } else {
        OnBuilt();
    }
    QelAnalytics::Log(ConstructionEvent(*this, ConstructionEventType::Started));
    if (App::GameCycleController) App::GameCycleController->GameSaver().TryCreateAutoSave(true);
    return true;
}

void ModuleController::StartTimer() {
    constructing->buildersAmount = buildersWithoutGuild;
    constructing->timer = Make<ManagedTimer>(ConstructionTime(), 1.f, [this](ITimer&) { OnBuilt(); });
    constructing->timer->Start();
}

int ModuleController::SpeedUpCost() const {
    if (CurrentState() != ModuleState::Constructing || !constructing->timer) return -1;
    double minutes = TotalSeconds(constructing->timer->EstimatedTimeLeft()) / 60;
    return std::max(ToInt(minutes * constructionSettings->speedUpPerMinuteCost), 1);
}

void ModuleController::ForceCompleteConstruction() {
    int gems = SpeedUpCost();
    if (gems < 0 || !Game::GemsController->TrySpendGems(gems)) return;
    constructing->timer->FastForward();
}

void ModuleController::ForceBuild() {
    if (!IsBuilt()) OnBuilt();
}

void ModuleController::RestartConstruction(TimeSpan away) {
    if (CurrentState() != ModuleState::Constructing || !constructing->timer) return;
    constructing->buildersAmount = buildersWithoutGuild;
    constructing->timer->Restart(away, [this](ITimer&) { OnBuilt(); });
}

void ModuleController::OnPreCenterUnload() {
    constructing->buildersAmount = 0;
    if (constructing->timer) constructing->timer->Cancel();
}

void ModuleController::OnBuilt() {
    Ref<ManagedTimer> finished = std::exchange(constructing->timer, nullptr);  // it may be calling us
    constructing->buildersAmount = 0;
    bool wasConstructing = CurrentState() == ModuleState::Constructing;
    SetState(ModuleState::Built);
    InnerOnBuilt();
    Game::MessageBroker.Publish(ModuleBuiltMessage{Ref(this)});
    if (wasConstructing) QelAnalytics::Log(ConstructionEvent(*this, ConstructionEventType::Finished));
}
