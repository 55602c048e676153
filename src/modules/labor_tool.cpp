/*
 * Lets a patient keep a place at a piece of equipment and make one piece after the other there.
 * BeginWork puts him in place, equips him, starts both animations and occupies the spot; giving
 * back its booking leads to EndWork, which undoes all this. In between, Interact only lets the
 * time of a piece pass, and its completion reaches OnPieceDone, where a resource tool adds to its
 * room. The large drill swaps the fixed spot for a turning bar by overriding TakePlace and
 * LeavePlace, and takes its number of workers from the scene tree.
 */
#include "modules/labor_tool.h"

#include <algorithm>

#include "app/time/time_scale.h"
#include "core/util/collections.h"
#include "modules/progress_effect.h"
#include "modules/resource_modules.h"
#include "modules/rising_effect.h"
#include "patients/patient.h"
#include "world/animation_commands.h"

// ---- a worker

Ref<IStackState> LaborToolFacility::WayToWork(PatientController& worker, int place) {
    // The place has to be from 0 to Places() - 1; at() throws for any other.
    const InteractionInfo& spot = *interactionInfos.at(place);
    return Make<MoveState>(worker, spot.ApproachPoint(),
                           MoveState::Options{.mode = spot.moveMode, .arriveDistance = 0.1f});
}

Ref<Booking> LaborToolFacility::BeginWork(PatientController& worker, int place) {
    InteractionInfo& spot = Choose(worker, place);
    worker.currentModule = Room<ModuleController>();
    TakePlace(worker, spot);
    for (const Ref<WorldObjectSource>& item : spot.items) worker.EquipmentController()->Equip(item);
    AnimationCommandBuffer::PlayState(worker.Animator(), NameHash(spot.agentState));
    AnimationCommandBuffer::PlayState(spot.targetAnimator, NameHash(spot.targetState));
    // The booking knows the worker only weakly, since he may be gone before it is given back.
    return spot.Occupy([this, worker = Weak(worker), &spot] {
        if (worker) EndWork(*worker, spot);
    });
}

void LaborToolFacility::TakePlace(IAgent& worker, InteractionInfo& spot) {
    worker.MovementBehaviour().PutAt(spot.WarpPoint());
}

void LaborToolFacility::EndWork(PatientController& worker, InteractionInfo& spot) {
    constexpr float stopFade = 0.2f;
    LeavePlace(worker);
    worker.EquipmentController()->DisarmAndReleaseAll();
    // OnStarted sets the other mode with each piece and OnCompleted leaves it on, so it lasts from
    // piece to piece until the work ends here.
    worker.SetIndicatorsMode(IndicatorMode::Default);
    AnimationCommandBuffer::PlayState(worker.Animator(), AnimHashes::Idle, {true, stopFade});
    AnimationCommandBuffer::PlayState(spot.targetAnimator, AnimHashes::Idle, {false, stopFade});
}

// ---- a piece

Ref<IStackState> LaborToolFacility::Interact(IAgent& worker, float, int place) {
    // BeginWork has already equipped him, started the animations and occupied the spot, so all of
    // that is switched off here; otherwise each piece would do it over again. The time comes from
    // PieceTime, whatever seconds the caller passes.
    return InteractionBuilder(*interactionInfos.at(place))
        .WaitAndOnwards(PieceTime())
        .NoAgentAnimation()
        .NoTargetAnimation()
        .NoOccupation()
        .NoEquip()
        .Build(worker);
}

void LaborToolFacility::OnStarted(IAgent& worker, InteractionInfo& spot) {
    static_cast<BaseAgentController&>(worker).SetIndicatorsMode(IndicatorMode::Interaction);
    ShowProgress(worker, spot);
}

// A better one takes its place while somebody works.
void LaborToolFacility::OnPostLoadedTier() {
    InteractionFacilityBehaviour::OnPostLoadedTier();
    // BeginWork ran before this model stood and won't run again for those at work, so the occupied
    // spots have their targetState played once more.
    for (const Weak<InteractionInfo>& spot : interactionInfos)
        if (spot->IsOccupied()) AnimationCommandBuffer::PlayState(spot->targetAnimator, NameHash(spot->targetState));
}

// ---- energy and water

float ResourceToolFacility::Productivity() const {
    // For instance, 5 a piece at 20 seconds a piece make 5 * 3600 / 20 = 900 an hour.
    return PerHour(CurrentTierInfo().GetCurrent(Room<ResourceModuleController>().ProfitStat()));
}

void ResourceToolFacility::OnPieceDone(IAgent& worker) {
    auto& room = Room<ResourceModuleController>();
    int amount = ToInt(CurrentTierInfo().GetCurrent(room.ProfitStat()));
    ShowCraftFinishedEffect(worker.EffectsRoot().World().position, room.ProfitStat(), amount);
    room.AddResource(amount);
}

// ---- the large one

static int PeopleAt(const SceneObject& bar) { return int(bar.Children().size()); }

int BigWaterDrillFacility::WorkersActive() const {
    int count = 0;
    // A worker is a child of his bar from TakePlace to LeavePlace, and that is the whole record of
    // who works. Anything else hung below a bar would count as a worker, and OnUpdate would ask it
    // for an Animator.
    for (const Ref<SceneObject>& bar : rotationRoot->Children()) count += PeopleAt(*bar);
    return count;
}

void BigWaterDrillFacility::TakePlace(IAgent& worker, InteractionInfo&) {
    vec3 from = worker.Transform().World().position;
    // A copy, so that striking out the taken bars leaves the scene alone. At least one bar has to
    // be free.
    std::vector<Ref<SceneObject>> bars(rotationRoot->Children().begin(), rotationRoot->Children().end());
    std::erase_if(bars, [](const Ref<SceneObject>& bar) { return PeopleAt(*bar) > 0; });
    Ref<SceneObject> bar =
        SelectMin(bars, [from](const auto& one) { return glm::distance(one->World().position, from); });
    // One field for all the workers: they have to come from the same parent, as LeavePlace returns
    // each of them to it.
    agentsParent = worker.Transform().Parent();
    worker.Transform().SetParent(bar.Get(), Keep::World);
    worker.MovementBehaviour().PutAt(bar->World());
}

void BigWaterDrillFacility::LeavePlace(IAgent& worker) {
    worker.Transform().SetParent(agentsParent.Get(), Keep::World);
    // The bar has carried him round meanwhile, so his movement is told where he stands now.
    worker.MovementBehaviour().WarpTo(worker.Transform().World().position);
}

void BigWaterDrillFacility::OnStarted(IAgent& worker, InteractionInfo& spot) {
    ResourceToolFacility::OnStarted(worker, spot);
    for (const Shown<VisualEffect>& effect : spot.effects)  // it turns with him
        if (auto* progress = dynamic_cast<WorldSpaceEffect*>(&*effect)) progress->SetTarget(worker.EffectsRoot());
}

void BigWaterDrillFacility::OnUpdate(float seconds) {
    int workers = WorkersActive();
    if (!workers || rotationSpeed.empty()) return;
    // With more workers than entries the last one holds: for 5 workers and 3 entries the index is
    // min(5, 3) - 1 = 2. The return above keeps it from falling below 0.
    float speed = rotationSpeed[std::min(size_t(workers), rotationSpeed.size()) - 1] * TimeScale::Scale;
    rotationRoot->SetRotation(Turn({0, speed * seconds, 0}) * rotationRoot->Rotation());
    ShowRotation();
    // Steps have to match the ground covered, which is the angle in radians times the distance
    // from the centre: 30 degrees a second at a distance of 2 give about 1.05 a second.
    for (const Ref<SceneObject>& bar : rotationRoot->Children())
        for (const Ref<SceneObject>& worker : bar->Children())
            worker->Get<Animator>()->groundSpeed = glm::radians(speed) * glm::length(bar->Local().position);
}

void BigWaterDrillFacility::OnPostLoadedTier() {
    ResourceToolFacility::OnPostLoadedTier();
    rotor = Model()->Find("Rotor");
    // The new model brings a rotor of its own, while rotationRoot has kept its angle; without this
    // the rotor would stand askew to the bars until somebody works again.
    ShowRotation();
}

void BigWaterDrillFacility::ShowRotation() {
    if (rotor) rotor->SetRotation(rotationRoot->Rotation());
}
