/*
 * Takes a room from available through construction to built, and tells what it costs and consumes.
 * StartConstruction spends the price and then either starts a timer or builds at once. The timer's
 * end, a paid speed-up, a forced build and the return after an absence all come together in
 * OnBuilt, which tidies up and spreads the news. State, timer and settings live in components that
 * SetEntity fetches, so it has to run before the rest.
 */
#include "modules/module_controller.h"

#include "agents/builders.h"
#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "economy/currency_flow.h"
#include "economy/money.h"
#include "engine/world/box_area.h"
#include "modules/module_scene.h"
#include "modules/resource_modules.h"
#include "modules/room_events.h"
#include "services/dev_to_dev.h"
#include "ui/click_triggers.h"
#include "ui/ui_element.h"
#include "world/camera_controller.h"
#include "world/center_controller.h"

void ModuleController::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    stateComponent = to->GetOrAddComponent<ModuleStateComponent>();
    constructing = to->GetOrAddComponent<::ConstructingComponent>();
    constructionSettings = to->GetComponent<::ConstructionSettings>();
    basicSettings = to->GetComponent<BasicModuleSettings>();
    if (!constructionSettings || !basicSettings)
        throw Error("{} is no room: its blueprint needs ConstructionSettings and BasicModuleSettings.", to->ToString());
    // Zero is allowed: such a room needs no timer.
    if (float seconds = constructionSettings->constructionTimeSeconds; seconds < 0)
        throw Error("{} can't be built in {} seconds.", to->ToString(), seconds);
}

std::string ModuleController::ModuleName() const {
    // Number 0 means that the room has none: 3 is put after the name, 0 leaves the name alone.
    return Number() ? fmt::format("{} {}", BaseModuleName(), Number()) : BaseModuleName();
}

std::string ModuleController::ModuleDetailedDescription() const {
    std::string detailed = basicSettings->moduleDetailedDescription.Localize();
    return detailed.empty() ? ModuleDescription() : detailed;
}

// ---- state

void ModuleController::SetState(ModuleState to) {
    // The scene changes first, so whoever watches the state finds it up to date. Without a model
    // the state is simply stored.
    if (Weak<SceneObject> object = WorldObject())
        if (Weak<ConstructionBehaviour> scene = object->Get<ConstructionBehaviour>()) scene->ChangeState(to);
    stateComponent->moduleState = to;
}

void ModuleController::SetInitialStateAfterParentModuleBuilt(ModuleState to) {
    if (to == CurrentState()) return;
    // SetState alone would leave out InnerOnBuilt and the message that a room was built.
    if (to == ModuleState::Built) OnBuilt();
    else SetState(to);
}

void ModuleController::SetBlockingModule(const Ref<ModuleController>& to) {
    blockingModule = to.Get();
    // The old subscription has to go first, or the former blocking room would still unblock this
    // one when it is built. With null nothing blocks.
    blocking.End();
    isBlocked = to && !to->IsBuilt();
    if (isBlocked.Value())
        blocking = to->State().Subscribe([this](ModuleState state) {
            if (state == ModuleState::Built) isBlocked = false;
        });
}

// ---- its screen

std::function<void(UIElement*)> SelectEquipment(int index) {
    return [index](UIElement* opened) {
        if (auto* screen = dynamic_cast<IEquipmentScreen*>(opened)) screen->Select(index);
    };
}

void ModuleController::OpenModuleScreen(std::function<void(UIElement*)> callback) {
    if (Weak<SceneObject> object = WorldObject())
        if (Weak<ModuleInputHandler> handler = object->Get<ModuleInputHandler>())
            handler->OpenModuleScreen(std::move(callback));
}

void ModuleController::FocusOnModule() {
    Weak<SceneObject> object = WorldObject();
    if (!object) return;
    Weak<BoxArea> box = ClickedBox(*object);
    CameraController::SetPositionSpeedBased(box ? box->WorldBounds().center : object->World().position, 500,
                                            Ease::OutQuad);
}

// ---- construction

int ModuleController::SelfConsumption(int ::ConstructionSettings::*resource) const {
    int sum = (*constructionSettings).*resource;
    // Until it is built, a room also answers for those that come with it; afterwards it names its
    // own share only. One that uses 5 and brings two of 2 each gives 9 before and 5 after.
    if (IsBuilt()) return sum;
    for (const Ref<ModuleController>& module : ModulesBuiltWithIt()) sum += module->SelfConsumption(resource);
    return sum;
}

CostInfo ModuleController::ConstructionCostInfo() const {
    int cost = constructionSettings->constructionCost;
    if (constructionSettings->currency == Currency::Gems) return CostInfo::Gems(cost);
    return CostInfo::Cash(Game::CurrentCenter->priceOperator.Operate(cost, constructionSettings->useK2M2));
}

bool ModuleController::CanStartConstruction() const {
    const CenterController& center = *Game::CurrentCenter;
    return CurrentState() == ModuleState::Available && !isBlocked.Value() && center.Energy()->CanConstruct(*this) &&
           center.Water()->CanConstruct(*this);
}

bool ModuleController::StartConstruction() {
    if (!CanStartConstruction()) return false;
    // The last step that may refuse: the price is gone after it, so every other check has to come
    // before.
    if (!PlayerResources::TrySpendCost(ConstructionCostInfo())) return false;
    if (ConstructionSettings().currency == Currency::Gems)
        QelAnalytics::Log(CurrencySpentEvent(ConstructionCostInfo(), PremiumModuleItem(*this)));
    // Under a second there is no timer and the state never becomes Constructing, so OnBuilt logs
    // no finished construction for such a room.
    if (ConstructionTime() >= 1) BeginConstruction();
    else OnBuilt();
    QelAnalytics::Log(ConstructionEvent(*this, ConstructionEventType::Started));
    // Saved only now, so that the price paid and the room it paid for get into the same save.
    if (App::GameCycleController) App::GameCycleController->GameSaver().TryCreateAutoSave(true);
    return true;
}

void ModuleController::BeginConstruction() {
    constructing->timer = Make<ManagedTimer>(ConstructionTime(), 0.f, [this](ITimer&) { OnBuilt(); });
    // The timer is in place before the state changes, because whoever hears of Constructing may
    // ask for SpeedUpCost, which is -1 without a timer.
    constructing->timer->Start();
    SetState(ModuleState::Constructing);
    ModuleConstructingMessage message{Ref(this)};
    Game::MessageBroker.Publish(message);
    App::MessageBroker.Publish(message);
}

void ModuleController::SetBuilders(int amount) {
    // Remembered even without a timer; only the speed needs one.
    constructing->buildersAmount = amount;
    if (!constructing->timer) return;
    Ref<BuildersRoomController> room = Game::CurrentCenter->GetModule<BuildersRoomController>();
    constructing->timer->SetTimeScale(room->BuildersGuild()->ConstructionSpeed(amount));
}

// After `OnPreCenterUnload` nobody is here: the time goes on as fast as he left it.
void ModuleController::RemoveBuilder() {
    if (constructing->buildersAmount > 0) SetBuilders(constructing->buildersAmount - 1);
}

int ModuleController::SpeedUpCost() const {
    // -1 says that there is nothing to speed up, which is not the same as a price of 0.
    if (CurrentState() != ModuleState::Constructing || !constructing->timer) return -1;
    float minutes = float(TotalSeconds(constructing->timer->EstimatedTimeLeft()) / 60);
    return BuildersRoomController::SpeedUpCost(minutes, constructionSettings->speedUpPerMinuteCost);
}

void ModuleController::ForceCompleteConstruction() {
    int gems = SpeedUpCost();
    OneAct sale;
    // The test for -1 comes first, so that no negative price is ever spent.
    if (gems < 0 || !Game::GemsController->TrySpendGems(gems)) return sale.Drop();
    int center = CenterExtensions::OrdinalNumber(Game::CurrentCenter->CenterType());  // of events: 11 and 12
    DevToDevManager::VirtualCurrencyPayment(fmt::format("Center{}_{}", center, ModuleInvariant()),
                                            "SpeedUpConstruction", 1, gems, "Gems");
    QelAnalytics::Log(CurrencySpentEvent(CostInfo::Gems(gems), BuildingSkipItem(*this)));
    // Comes last, because the timer's callback is OnBuilt, which takes the timer away and changes
    // the state; the price and the events above belong to a room still under construction.
    constructing->timer->FastForward();
}

void ModuleController::ForceBuild() {
    if (!IsBuilt()) OnBuilt();
}

void ModuleController::RestartConstruction(TimeSpan away) {
    if (CurrentState() != ModuleState::Constructing) return;
    if (!constructing->timer || constructing->timer->IsExpired()) return OnBuilt();  // no room waits for ever
    constructing->timer->Restart(away, [this](ITimer&) { OnBuilt(); });
    // Restart may have called OnBuilt already, which removes the timer: with 100 seconds left at
    // normal speed, an absence of 300 finishes the room. So the timer is looked at again.
    if (constructing->timer) SetBuilders(0);  // they come back with the rest of the staff
}

void ModuleController::OnPreCenterUnload() {
    constructing->buildersAmount = 0;
    // Cancelled but not dropped: RestartConstruction goes on with the same timer, and would take a
    // missing one for a finished room.
    if (constructing->timer) constructing->timer->Cancel();
}

void ModuleController::OnBuilt() {
    // Held until the end of this method, as the callback that runs it belongs to the timer. The
    // component loses it first, so nobody who hears of the new state finds a timer.
    Ref<ManagedTimer> finished = std::exchange(constructing->timer, nullptr);  // it may be calling us
    if (finished && !finished->IsExpired()) finished->Cancel();                // or still run, when built by force
    constructing->buildersAmount = 0;
    // Asked before SetState overwrites it: a room that was built by force or at once logs no
    // finished construction.
    bool wasConstructing = CurrentState() == ModuleState::Constructing;
    SetState(ModuleState::Built);
    // Between the state and the message: it already finds the room built, and those who get the
    // message find its work done.
    InnerOnBuilt();
    Game::MessageBroker.Publish(ModuleBuiltMessage{Ref(this)});
    if (wasConstructing) QelAnalytics::Log(ConstructionEvent(*this, ConstructionEventType::Finished));
}
