/*
 * Spreads builders over the building sites. The guild lists the sites, from those found at
 * activation and from messages, and offers work to its builders' brains as a task source. A
 * `ConstructionTask` raises the count of its site while it runs, and both the choice of a site and
 * the balancing read that count. When a site is built, its builders are called off and their
 * brains ask again.
 */
#include "agents/builders.h"

#include <algorithm>

#include "agents/brain.h"
#include "agents/hang_around.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/entity_bindings.h"
#include "engine/flow/loop.h"
#include "modules/module_scene.h"
#include "world/center_controller.h"

namespace {

// Works at a building site until it is finished or somebody calls him away. He counts there from the start, while he is
// still on his way.
class ConstructionTask : public StackTask {
public:
    explicit ConstructionTask(Ref<ModuleController> module) : module(std::move(module)) {}
    int Priority() const override { return 500; }
    const Ref<ModuleController> module;

private:
    void OnStart() override {
        // Counted before the walk begins, so that the next builder to choose already sees him. The
        // booking takes him off again however the task ends.
        module->AddBuilder();
        Hold(Make<Booking>([module = module] { module->RemoveBuilder(); }));
        StackTask::OnStart();
    }
    SequenceSSM::States States() override {
        return {module->WorldObject()->Get<ConstructionBehaviour>()->AccomodateBuilder(Agent())};
    }
};

int BuildersOf(const Ref<ModuleController>& site) { return site->ConstructingComponent()->buildersAmount; }

}  // namespace

Ref<ModuleController> BuilderController::BuildingModule() const {
    auto task = Brain()->CurrentTask<ConstructionTask>();
    return task ? task->module : nullptr;
}

// ---- the guild

void BuildersGuild::InnerActivate() {
    hangAround = Make<HangAroundTaskSource>(*WorldObject()->Get<HangAroundBehaviour>(), 10, 10);
    // Sites already under construction are collected here; the messages below only tell of changes
    // from now on.
    for (const Ref<ModuleController>& module : Game::CurrentCenter->InnerModules())
        if (module->CurrentState() == ModuleState::Constructing) constructingModules.push_back(module);
    untilUnload += Game::MessageBroker.Receive<ModuleConstructingMessage>().Subscribe(
        [this](const auto& message) { RequestConstructing(message.module); });
    untilUnload += Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe(
        [this](const auto& message) { OnBuilt(message.module); });
    untilUnload += Every(1, [this] { ReassignBuilders(); });  // one may have been fired, or carries cash
    untilUnload += Game::OnFirstUnload().Subscribe([this] { untilUnload.Clear(); });
}

void BuildersGuild::OnWorkerCreated(BuilderController& builder) {
    // The guild is added before hanging around, so it wins if both offer the same priority.
    builder.Brain()->AddTaskSource(*this);
    builder.Brain()->AddTaskSource(hangAround);
}

// More builders than the table has entries use the last one: by default 2 give 1.4, while 7 use
// index 5 and give 2.3, before the card's factor. The table must not be empty.
float BuildersGuild::ConstructionSpeed(int builders) const {
    const std::vector<float>& speeds = Numbers().constructionSpeed;
    return speeds.at(std::min(size_t(builders), speeds.size() - 1)) *
           Game::Cards->GetCard<EngineerCard>(CardId::Engineer)->ConstructionIncreaseSpeedFactor();
}

// Assumes an even split with the new site counted: 7 builders and 2 running sites give 7 / 3 = 2
// each. At least one is assumed, even if there are no builders.
float BuildersGuild::SpeedOfNextSite() const {
    int each = CurrentTotal() / int(constructingModules.size() + 1);
    return ConstructionSpeed(std::clamp(each, 1, Numbers().maxBuildersInModule));
}

TaskInfo BuildersGuild::NextTaskInfo(IAgent&) {
    auto hasRoom = [most = Numbers().maxBuildersInModule](const auto& site) { return BuildersOf(site) < most; };
    // A brain looking for its next task refuses -1, so full sites attract nobody.
    return {std::ranges::any_of(constructingModules, hasRoom) ? 500 : -1};
}

Ref<AgentTask> BuildersGuild::GetNextTask(IAgent&, const TaskInfo&) {
    // Among equals the first, and so the oldest, site is taken. The list must not be empty, which
    // an offer of 500 ensures.
    return Make<ConstructionTask>(*std::ranges::min_element(constructingModules, {}, BuildersOf));
}

void BuildersGuild::RequestConstructing(const Ref<ModuleController>& site) {
    constructingModules.push_back(site);
    for (BuilderController& builder : Workers())
        if (!builder.BuildingModule()) builder.Brain()->ReviewTaskSource(*this);
    ReassignBuilders();
}

// Moves one builder at a time from the fullest site to the emptiest: 5 and 0 become 4 and 1, then
// 3 and 2, and there it stops. The number of moves is limited by the number of builders, so it
// ends even if a move changes nothing.
void BuildersGuild::ReassignBuilders() {
    if (constructingModules.empty()) return;
    for (int moves = 0; moves < CurrentTotal(); moves++) {
        Ref<ModuleController> emptiest = *std::ranges::min_element(constructingModules, {}, BuildersOf);
        Ref<ModuleController> fullest = *std::ranges::max_element(constructingModules, {}, BuildersOf);
        // With a difference of one, a move would only swap the two sites, and builders would walk
        // to and fro every second.
        if (BuildersOf(fullest) - BuildersOf(emptiest) < 2) return;
        for (BuilderController& builder : Workers() | std::views::reverse) {
            if (builder.BuildingModule() != fullest) continue;
            // `ReviewTask` would refuse this, as both tasks have the same priority. Cancelling the
            // old task also takes him off the count of the fullest site.
            builder.Brain()->SetTask(Make<ConstructionTask>(emptiest));
            break;
        }
    }
}

void BuildersGuild::OnBuilt(const Ref<ModuleController>& site) {
    // Removed before the cancels, because each of them makes a brain choose again at once, and it
    // must not find this site.
    std::erase(constructingModules, site);
    for (BuilderController& builder : Workers())
        if (builder.BuildingModule() == site) builder.Brain()->CurrentTask()->Cancel();  // he looks for the next one
}

// ---- their room

void BuildersRoomController::PrimeInitialization() { guild = GetOrCreateController<::BuildersGuild>(Entity()); }

void BuildersRoomController::FinishInitialization() { WorldObject()->Get<HangAroundBehaviour>()->Prepare(); }

// Negative time gives -1 instead of a price. Otherwise it costs at least 1, even with no time
// left: 12 minutes at 0.5 with a combined factor of 0.5 cost 3.
int BuildersRoomController::SpeedUpCost(float minutesLeft, float speedUpPerMinuteCost) {
    if (minutesLeft < 0) return -1;
    float factor = Game::Cards->GetCard<BuilderElfCard>(CardId::Elf)->ConstructionSpeedUpCostFactor() *
                   Game::Cards->GetCard<ValueCard>(CardId::RecycledMaterials)->Factor();
    return std::max(ToInt(minutesLeft * speedUpPerMinuteCost * factor), 1);
}
