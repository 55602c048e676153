/*
 * A guild brings its workers into a center, dresses them, hires and fires them, and lets them go
 * when the visit ends. Activate waits for the room if need be, then Begin loads the clothes,
 * creates the special workers and after them the regular ones, and opens the guild for hiring.
 * Creation and hiring meet in CreateStaff, which adds a worker to staff once he is ready. Much of
 * this waits for loading, so isOver is checked after the waits: Deactivate may have run in
 * between.
 */
#include "agents/guild_controller.h"

#include <algorithm>
#include <limits>

#include "agents/booking.h"
#include "agents/brain.h"
#include "agents/clothes.h"
#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_state.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/skins.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_disable_utility.h"
#include "core/shell.h"
#include "core/util/collections.h"
#include "economy/cash_transport.h"
#include "economy/money.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"
#include "modules/module_controller.h"
#include "world/center_controller.h"
#include "world/doors.h"

namespace {

Ref<Entity> NewSpecialWorker(const ISpecialWorkerCard& card) {
    return Shell::GetDimension(DimensionName::GameTemp)->CreateEntity(card.ConfigId());  // never saved
}

// He may be carrying cash to another center.
bool IsHere(const ISpecialWorkerCard& card) {
    // Without the transport mechanic every worker counts as here.
    Ref<CashTransportMechanic> transport = ControllerOfGame<CashTransportMechanic>();
    return !transport || transport->IsInCenter(card.CardId(), Game::CurrentCenter->CenterType());
}

}  // namespace

void GuildController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<BasicGuildSettings>();
    if (!settings) throw Error("{} houses no guild: its blueprint needs BasicGuildSettings.", to->ToString());
    status = to->GetOrAddComponent<GuildStatusComponent>();
    // Not every guild has a schedule. It stays null without ScheduleSettings, so each use checks
    // it.
    if (to->GetComponent<ScheduleSettings>()) schedule = GetOrCreateController<ScheduleController>(*to);
}

ModuleController* GuildController::Module() const {
    return dynamic_cast<ModuleController*>(ExistingMainController(Entity()).Get());
}

// ---- a visit

Task<> GuildController::Activate() {
    if (isActive) co_return;
    if (HasRoom()) co_return co_await Begin(false);
    // The message comes for any module, so each time the guild looks whether its own room is there
    // now.
    untilRoomIsBuilt = Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe([this] {
        if (HasRoom()) Begin(true).Forget();
    });
}

bool GuildController::HasRoom() const {
    ModuleController* room = Module();
    return !room || room->IsBuilt();
}

Task<> GuildController::Begin(bool duringVisit) {
    // Ends the wait first, so that the next module built does not begin the guild again.
    untilRoomIsBuilt.End();
    InnerActivate();
    if (schedule) schedule->Activate(*this);
    // Subscribed before the first clothes are loaded, so a look chosen during the loading is not
    // missed.
    lookChanges =
        Game::MessageBroker.Receive<SkinDressedMessage>().Subscribe([this](const SkinDressedMessage& message) {
            if (message.agentType == AgentType()) ChangeClothes().Forget();
        });
    // The clothes come before the workers, because CreateStaff dresses each one with what is
    // loaded by then.
    co_await ChangeClothes();
    if (isOver) co_return;
    co_await CreateAgents();
    if (isOver) co_return;
    // Hiring and respawning are refused until this is set, so they can't mix with the first
    // creation.
    isActive = true;
    Game::MessageBroker.Publish(GuildIsActiveMessage{Ref(this)});
    // When the room is built during a visit, the brains start here. Otherwise they wait for a call
    // of StartAgentBrains.
    if (duringVisit) StartAgentBrains();
}

Ref<StaffSkinInstance> GuildController::Look() const {
    Ref<GuildDefaultSkinComponent> usual = Entity().GetComponent<GuildDefaultSkinComponent>();
    return ControllerOfGame<SkinsMechanicController>()->LookOf(AgentType(),
                                                               usual ? usual->defaultSkin : StaffSkin::Default);
}

// All change together, once the clothes are there. Another look may have been put on meanwhile: then it is that one.
Task<> GuildController::ChangeClothes() {
    // Once the look is worn, or there is none, the loop ends. So a message about the look they
    // already have costs nothing.
    for (Ref<StaffSkinInstance> look = Look(); look && look != worn; look = Look()) {
        std::vector<Ref<Loading>> loads;
        // All loads are started before the first is awaited, so they run side by side.
        for (const Address<Template>& source : look->Config().sources) loads.push_back(Content::Load(source));
        for (const Ref<Loading>& load : loads) co_await load->Wait();
        if (isOver) co_return;
        // If B is chosen while A loads, A is dropped here and the loop goes on with B, or ends if
        // another call has put B on already.
        if (look != Look()) continue;
        worn = look;
        clothes.clear();
        for (const Ref<Loading>& load : loads) clothes.push_back(load->Result<Template>());
        for (const Worker& worker : staff) Dress(*worker);
    }
}

// By his number, so that he keeps his face.
void GuildController::Dress(BaseAgentController& worker) const {
    constexpr size_t faces = 4;  // some clothes hide a few of them
    // Number 7 gives face 3. With four clothes he wears the one at index 3, and with three the one
    // at index 0. Special workers keep their own look.
    if (worker.IsRegular() && !clothes.empty())
        PutOn(*clothes[size_t(worker.Entity().Guid()) % faces % clothes.size()], worker);
}

// Special workers first: all lists show them first.
Task<> GuildController::CreateAgents() {
    std::vector<Task<Worker>> creating;
    for (const Ref<ISpecialWorkerCard>& card : Game::Cards->GetSpecialWorkers(AgentType()))
        if (card->IsUnlocked() && IsHere(*card))
            creating.push_back(CreateStaff(NewSpecialWorker(*card), card->CardId()));
    co_await All(std::move(creating));
    if (isOver) co_return;

    std::vector<Ref<::Entity>> regular = Home().GetEntitiesByType(AgentAlias());  // of the save
    // The starting workers come once. The mark is set on the first activation, so a guild that has
    // fired everybody does not get them again.
    if (!std::exchange(status->everActivated, true))
        for (int number = 0; number < StaffInfo().startAmount; number++) regular.push_back(NewRegularWorker());
    std::vector<Task<>> waking;
    for (const Ref<::Entity>& entity : regular) waking.push_back(CreateRegular(entity));
    co_await All(std::move(waking));
}

// Nobody loses whom he has paid for: for a worker who is damaged, or whose blueprint is gone, another one comes.
Task<> GuildController::CreateRegular(Ref<::Entity> entity) {
    // Two tries at most: the worker himself, then one new worker in his place. If that one fails
    // as well, the loop ends without a worker rather than trying for ever.
    for (bool isNew = false;; isNew = true) {
        try {
            if (!entity->Blueprint()) throw Error("{} has no blueprint any more.", entity->ToString());
            co_await CreateStaff(entity);
            co_return;
        } catch (const Cancelled&) {
            // Leaving is no damage. Were this caught below, a healthy worker would be destroyed
            // and replaced just because the player went away.
            throw;
        } catch (const std::exception& error) {
            Log::Warning("A worker of {} can't wake. {}", Entity().ToString(), error.what());
        }
        // He may have failed after he was added to staff, in OnWorkerCreated. He has to leave the
        // list while his entity still exists.
        std::erase_if(staff, [&](const Worker& worker) { return &worker->Entity() == entity.Get(); });
        if (Ref<MainController> half = ExistingMainController(*entity)) EntityDisableUtility::DisableMain(*half);
        EntityDisableUtility::DestroyEntity(*entity);
        if (isNew) co_return;
        entity = NewRegularWorker();
    }
}

Ref<::Entity> GuildController::NewRegularWorker() const {
    return Home().CreateEntity(RandomElement(StaffInfo().configs).ID());
}

Dimension& GuildController::Home() const { return *Shell::GetDimension(Entity().DimensionName()); }

std::vector<PointInfo> GuildController::InstantiationPoints() const {
    Weak<SpawnPoints> points = WorldObject()->Get<SpawnPoints>();
    if (!points) throw Error("New workers of {} appear nowhere: give its scene SpawnPoints.", Entity().ToString());
    return points->Points();
}

Task<GuildController::Worker> GuildController::CreateStaff(Ref<::Entity> entity, std::optional<CardId> card) {
    if (entity->Type() != AgentAlias())
        throw Error("{} is a {} and can't work among the {}s.", entity->ToString(), entity->Type(), AgentType());
    Worker worker = MainControllerOf<BaseAgentController>(*entity);
    // Before Initialize, so that he already knows his card while he is set up.
    if (card) worker->SetAsSpecial(*card);
    Weak<SceneObject> staffRoot = Game::CurrentCenter->WorldObject()->Get<CenterBehaviour>()->staff;
    PointInfo place = RandomElement(InstantiationPoints());
    worker->SetInstantiationInfo({Pose{place.position}, staffRoot});
    co_await worker->Initialize();
    // He is not in staff yet, so Deactivate could not release him. That has to be done here.
    if (isOver) {  // the player has left meanwhile
        Release(*worker);
        throw Cancelled();
    }
    // ChangeClothes reaches just those in staff. Dressing him now, after the wait, gives him the
    // clothes that are current at this moment.
    Dress(*worker);
    worker->Transform().Get<BaseOutdoorsHandler>()->SetOutdoors(place.outdoors);
    staff.insert(card ? staff.begin() : staff.end(), worker);
    OnWorkerCreated(*worker);
    co_return worker;
}

void GuildController::StartAgentBrains() {
    if (schedule) schedule->StartActivePhase();
    // Goes over a copy, so that staff may change while the brains start.
    for (const Worker& worker : std::vector(staff)) worker->Brain()->StartBrain();
}

void GuildController::Deactivate() {
    isOver = true;
    untilRoomIsBuilt.End();
    lookChanges.End();
    // The list is emptied before anybody is released, so nothing called on the way finds a worker
    // who is half gone. The last in the list goes first.
    for (const Worker& worker : std::exchange(staff, {}) | std::views::reverse) Release(*worker);
}

// Regular workers stay in the save.
void GuildController::Release(BaseAgentController& worker) {
    // Special workers are made anew from their cards at each visit, so their entities are
    // destroyed.
    if (worker.IsRegular()) worker.Disable();
    else EntityDisableUtility::DisableAndDestroy(worker);
}

// ---- workers

int GuildController::CurrentRegular() const {
    return int(std::ranges::count_if(staff, [](const Worker& one) { return one->IsRegular(); }));
}

GuildController::Worker GuildController::Nearest(vec3 position) const {
    return SelectMin(
        staff, [position](const Worker& one) { return glm::distance(one->Transform().World().position, position); });
}

GuildController::Worker GuildController::GetSpecialAgent(CardId card) const {
    for (const Worker& worker : staff)
        if (worker->IsSpecial() && worker->CardId() == card) return worker;
    return nullptr;
}

// ---- hiring

int GuildController::HireCost() const {
    return Game::CurrentCenter->priceOperator.Operate(StaffInfo().hireCost, false);
}

float GuildController::Expenses() const {
    // Special workers cost nothing here. Ten regular ones at a salary of 5, with a factor of 0.9,
    // make 45.
    return float(CurrentRegular()) * Salary() * Game::Cards->GetCard<ValueCard>(CardId::TemperedWorkers)->Factor();
}

bool GuildController::CanHire(bool forFree) const {
    // Those still loading count as well. With a cap of 10, eight workers and two on their way
    // leave no place, though staff shows eight.
    return isActive && !isOver && CurrentRegular() + onTheirWay < Cap() &&
           (forFree || Game::MoneyController->CanSpend(float(HireCost())));
}

Task<bool> GuildController::Hire(bool forFree) {
    if (!CanHire(forFree)) co_return false;
    // Paid before the first wait, so several quick hires can't count on the same money.
    if (!forFree && !Game::MoneyController->TrySpendMoney(float(HireCost()))) co_return false;
    onTheirWay++;
    // The place is given back when this leaves the scope, also if Join throws.
    Booking place([this] { onTheirWay--; });
    co_await Join(NewRegularWorker());
    co_return true;
}

Task<> GuildController::RespawnSpecialWorker(Ref<ISpecialWorkerCard> card) {
    // No cap is checked for him, but a guild that is not active does not take him in.
    if (isActive && !isOver) co_await Join(NewSpecialWorker(*card), card->CardId());
}

Task<> GuildController::Join(Ref<::Entity> entity, std::optional<CardId> card) {
    Worker worker = co_await CreateStaff(entity, card);
    // The running phase takes him in before OnWorkerHired starts his brain, so its work is there
    // when he first looks for some.
    if (schedule && schedule->ActivePhase()) schedule->ActivePhase()->OperateNewAgent(*worker);
    OnWorkerHired(*worker);
    Game::MessageBroker.Publish(StaffHiredMessage{worker});
}

void GuildController::OnWorkerHired(BaseAgentController& worker) { worker.Brain()->StartBrain(); }

// ---- firing

GuildController::Worker GuildController::WorkerToFire() const {
    Worker chosen;
    int least = std::numeric_limits<int>::max();
    for (const Worker& worker : staff) {
        if (worker->IsSpecial()) continue;
        const Ref<AgentTask>& task = worker->Brain()->CurrentTask();
        // An idle worker is taken at once. Otherwise it is the one with the least important task
        // that may be broken off: of 500, 200 and 200, the first with 200. Null if nobody
        // qualifies.
        if (!task) return worker;
        if (ForbidFiring(*task) || task->Priority() >= least) continue;
        chosen = worker;
        least = task->Priority();
    }
    return chosen;
}

bool GuildController::Fire() {
    // Dismiss uses its worker without a check, so this has to be asked first.
    if (!CanFireSomeone()) return false;
    Dismiss(WorkerToFire());
    return true;
}

// Taken by value: a reference into staff would no longer mean him after the erase.
void GuildController::Dismiss(Worker worker) {
    // Off the list first, so whoever hears the message counts without him. The phase, the hook and
    // the message still need him whole, so he is destroyed last.
    std::erase(staff, worker);
    if (schedule && schedule->ActivePhase()) schedule->ActivePhase()->OnAgentRemoved(*worker);
    OnWorkerFired(*worker);
    Game::MessageBroker.Publish(StaffFiredMessage{worker});
    EntityDisableUtility::DisableAndDestroy(*worker);
}
