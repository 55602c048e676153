/*
 * Portions are made in production rooms, handed on to serving rooms and given out there, with
 * indicators following the amounts. Crafting raises a production room's stock by one at a time
 * until there is enough, and Withdraw takes portions out. A serving room receives them, spends
 * them singly and throws away the rest. The stocks are reactive, so signs and visible goods change
 * with them, and each phase start sets the stock back to zero.
 */
#include "modules/portions.h"

#include <algorithm>

#include "agents/agent.h"
#include "agents/brain.h"
#include "app/game.h"
#include "core/ecs/entity_bindings.h"
#include "core/state_machines/states.h"
#include "core/util/collections.h"
#include "engine/base/log.h"
#include "engine/canvas/label.h"
#include "engine/tween/tween.h"
#include "modules/interaction_facility.h"
#include "modules/module_indicators.h"
#include "modules/rising_effect.h"
#include "patients/patients_fellowship.h"
#include "ui/effects_manager.h"
#include "ui/rich_text.h"
#include "world/center_controller.h"
#include "world/equipment.h"

// ---- where they are kept

void StorageBehaviour::ShowIndicator(const Ref<ModuleController>& room) {
    if (!shown && EffectsManager::Instance())
        shown = EffectsManager::Instance()->Show(indicator, *indicatorPoint, room);
}

void StorageBehaviour::HideIndicator() {
    if (shown) shown->Stop();
}

NavigationDestinations StorageBehaviour::Destination() const {
    return {NavigationExtensions::PointDestination(*storagePoint)};
}

// ---- making them

const Reactive<int>* ProductionRoomController::Wanted() const {
    return &Game::CurrentCenter->PatientsFellowship()->PatientsAmount();
}

// The return value is what was really made, so a worker who finishes when there is already enough
// adds nothing, and CraftOne shows no effect for him.
int ProductionRoomController::Craft() {
    if (EnoughCrafted()) return 0;
    stock = stock.Value() + 1;
    return 1;
}

// Never gives more than there is: of 5 in stock, a request for 8 gets 5. A negative request gets
// 0.
int ProductionRoomController::Withdraw(int wanted) {
    int taken = std::clamp(wanted, 0, stock.Value());
    stock = stock.Value() - taken;
    return taken;
}

std::vector<Weak<InteractionFacilityBehaviour>> CraftFacilities(const FacilitiesModuleController& room) {
    std::vector<Weak<InteractionFacilityBehaviour>> found;
    for (const Weak<IFacility>& facility : room.Facilities())
        if (auto* one = dynamic_cast<InteractionFacilityBehaviour*>(facility.Get()); one && one->IsBuilt())
            found.emplace_back(*one);
    return found;
}

Weak<InteractionFacilityBehaviour> FreeCraftFacility(const FacilitiesModuleController& room) {
    return RandomElement(CraftFacilities(room), [](const auto& one) { return one->IsInteractionAvailable(); });
}

// Null when no built facility is free. The duration is fixed at the start: a tier time of 10 with
// a factor of 0.5 makes 5 seconds. The portion counts only after the interaction, in the second
// state. That state holds the worker by reference, so he must outlive it.
Ref<IStackState> ProductionRoomController::CraftOne(IAgent& worker) {
    Weak<InteractionFacilityBehaviour> free = FreeCraftFacility(*this);
    if (!free) return nullptr;
    float seconds = free->CurrentTierInfo().time * TimeFactor(dynamic_cast<const BaseAgentController&>(worker));
    return Make<CompositeState>(SequenceSSM::States{
        free->Interact(worker, seconds), Make<ActionState>([room = Weak(this), &worker] {
            if (int made = room->Craft())
                ShowCraftFinishedEffect(worker.EffectsRoot().World().position, room->CraftedStat(), made);
        })});
}

void ProductionRoomController::CalculateEffect() {
    FacilityTier sum = BasicEffect();
    for (const auto& facility : CraftFacilities(*this)) sum = sum + facility->CurrentTierInfo();
    // Summed up aside and assigned once, so that no partial sum gets into effect.
    effect = sum;
}

void ProductionRoomController::PrepareModule() {
    CalculateEffect();
    craftedEffect = effect.Value();
}

void ProductionRoomController::OnCraftPhaseStarted() {
    stock = 0;
    Storage().ShowIndicator(Ref(this));
}

void ProductionRoomController::OnCraftPhaseFinished() {
    // A copy of the effect as it is when crafting ends; a later change of effect alone doesn't
    // alter it.
    craftedEffect = effect.Value();
    Log::Info("{}: {} portions for {} patients", ModuleName(), stock.Value(), Wanted()->Value());
}

// ---- handing them out

void ServingRoomController::Receive(int amount) {
    stock = stock.Value() + amount;
    received += amount;
}

void ServingRoomController::Spend() {
    // An empty stock is left alone, so it can't go negative and spent counts only portions that
    // existed.
    if (stock.Value() <= 0) return;
    stock = stock.Value() - 1;
    spent++;
}

void ServingRoomController::OnDeliveringPhaseStarted() {
    cap = onTheWay = received = spent = 0;
    stock = 0;  // a trolley may have come late yesterday
    Storage().ShowIndicator(Ref(this));
}

void ServingRoomController::ThrowAway() {
    // Logged before the stock is cleared, because its remainder is the number thrown away.
    // Patients who went without are those beyond the portions spent: 10 patients and 8 spent leave
    // 2, and more spent than patients leaves 0.
    Log::Info("{}: {} patients, {} portions came, {} were handed out, {} thrown away, {} patients went without",
              ModuleName(), PatientsAmount(), received, spent, stock.Value(), std::max(PatientsAmount() - spent, 0));
    stock = 0;
    Storage().HideIndicator();
}

// Two rounds, both from the last room to the first: a share of each need, rounded down, then the
// rest of it while portions last. With 10 portions, needs of 6 and 8 and a first share of 0.5, the
// first round gives 3 and 4, and the second gives the remaining 3 to the last room, making 3 and
// 7. Portions must not be negative, since they are the upper bound of the clamp.
std::vector<int> ShareOut(int portions, const std::vector<int>& required, float firstShare) {
    std::vector<int> shares(required.size());
    auto give = [&](size_t room, int wanted) {
        int given = std::clamp(wanted, 0, portions);
        shares[room] += given;
        portions -= given;
    };
    for (size_t room = required.size(); room-- > 0;) give(room, int(float(required[room]) * firstShare));
    for (size_t room = required.size(); room-- > 0;) give(room, required[room] - shares[room]);
    return shares;
}

// ---- what one sees of it

void RemainedIndicator::OnPlay(const UiContext& context) {
    Ref<IRemainedSource> source;
    if (!context.Get(source)) return Stop();
    // Made once and kept for later plays. It must exist before the subscriptions below, because
    // Write restarts it.
    if (!beat) beat = TweenScale(*face, vec3(1.1f), 0.2f)->SetLoops(2, true);
    changes += source->Remained().Subscribe([this, source] { Write(*source); });
    if (source->Wanted()) changes += source->Wanted()->Subscribe([this, source] { Write(*source); });
}

void RemainedIndicator::Write(const IRemainedSource& source) {
    int made = source.Remained().Value();
    // With a wanted amount, 3 of 12 reads as 3/12 with only the 3 coloured. Without one, the bare
    // number stands there.
    text->text = source.Wanted()
                     ? fmt::format("{}{}</color>/{}", TextFormat::ColorTag(madeColor), made, source.Wanted()->Value())
                     : std::to_string(made);
    beat->Restart();
}

void StuffToggleBehaviour::OnEnable() {
    Ref<IRemainedSource> room = As<IRemainedSource>(ModuleAbove(Owner()));
    if (!room) return;
    untilDisabled += room->Remained().Subscribe([this](int left) {
        // The goods are visible while at least one portion is left and vanish with the last.
        for (const Weak<SceneObject>& one : stuff) one->SetActive(left > 0);
    });
}

// The trolley's amount comes from the task of the agent who holds it. Any missing link, or a task
// that has no remaining amount, means no indicator. The task is looked up only on enabling, so a
// later change of task isn't followed.
void TrolleyIndicatorRequester::OnEnable() {
    Weak<::EquipmentController> hands = Owner().Above<::EquipmentController>();
    Ref<IAgent> agent = hands ? As<IAgent>(ExistingMainController(hands->Entity())) : nullptr;
    Ref<IRemainedSource> delivery = agent ? As<IRemainedSource>(agent->Brain()->CurrentTask()) : nullptr;
    if (delivery) shown = EffectsManager::Instance()->Show(indicator, *indicatorPoint, delivery);
}

void TrolleyIndicatorRequester::OnDisable() {
    if (shown) shown->Stop();
}
