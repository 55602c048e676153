/*
 * Takes a meltdown from the dice to its consequence. Roll picks an unhappy patient and a moment,
 * and the task source offers him the task from then on. HysteriaTask hurts the needs of those in
 * his module at intervals and, after a delay, asks the orderlies' guild for help. The guild's job
 * task ends by calling OnHysteriaSuppressed, which stops the raging and leaves the orderly behind
 * for the escort that follows. Durations in seconds are divided by TimeScale::Scale, so they
 * shrink as the game runs faster.
 */
#include "patients/hysteria.h"

#include "agents/brain.h"
#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "app/time/time_scale.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "core/state_machines/waiting_states.h"
#include "engine/flow/loop.h"
#include "modules/cell.h"
#include "modules/intensive_therapy.h"
#include "modules/sector.h"
#include "patients/patients_community.h"
#include "ui/effects_manager.h"
#include "world/animation_commands.h"
#include "world/center_controller.h"

namespace {

// He has calmed somebody, who will want him as his escort in a moment.
class StayWithPatientTask : public StackTask {
public:
    int Priority() const override { return 0; }

private:
    SequenceSSM::States States() override { return {Make<WaitState>(1 / TimeScale::Scale)}; }
};

// Runs to somebody who rages, and gives him an injection.
class OrderlyHysteriaSuppressionTask : public JobTask {
public:
    explicit OrderlyHysteriaSuppressionTask(HysteriaTask& hysteria) : JobTask(hysteria), hysteria(&hysteria) {}

private:
    void OnStart() override {
        // The end of the states also comes when the meltdown was over beforehand;
        // OnHysteriaSuppressed then returns without doing anything. The orderly is fetched before
        // Finish for the same reason as the task.
        Run(States(), [this] {
            Ref<IAgent> orderly(&Agent());
            Ref<HysteriaTask> calmed = hysteria;  // this task may be gone after its end
            Finish();
            calmed->OnHysteriaSuppressed(*orderly);
        });
    }
    SequenceSSM::States States() override {
        if (hysteria->IsOver()) return {Make<EmptyState>()};
        Hold(Orderly().Alarm());
        // The position is read once, when the states are built, and the run ends within 3 of it.
        // Inject is wrapped in a FuncState, so it decides only on arrival.
        vec3 patient = hysteria->Patient().Transform().World().position;
        return {Make<MoveState>(Agent(), patient, MoveState::Options{.mode = MoveMode::Run, .arriveDistance = 3}),
                Make<FuncState>([this] { return Inject(); })};
    }
    Ref<AgentTask> FollowUp() override { return Make<StayWithPatientTask>(); }
    // A job broken off during the injection never reaches the last state of Inject, so the syringe
    // has to be put away here as well.
    void OnCancel() override { Agent().EquipmentController()->DisarmAndReleaseAll(); }
    Ref<IStackState> Inject() {
        Orderly().StopAlarm();
        // The meltdown may have ended while he was running. He then takes no syringe in hand and
        // plays no animation.
        if (hysteria->IsOver()) return Make<EmptyState>();
        const HysteriaViewConfig& view = hysteria->View();
        for (const Ref<WorldObjectSource>& item : view.syringe) Agent().EquipmentController()->Equip(item);
        AnimationCommandBuffer::PlayState(Agent().Animator(), NameHash(view.orderlyAnimation));
        // With the default 4 seconds and a scale of 2 the injection takes 2. The progress effect
        // gets the same number, so both end together.
        float seconds = view.orderlyInjectionTime / TimeScale::Scale;
        if (EffectsManager::Instance())
            EffectsManager::Instance()->ShowIfVisible("ProgressEffect", Agent().EffectsRoot(), seconds);
        return Make<CompositeState>(SequenceSSM::States{Make<WaitState>(seconds), Make<ActionState>([this] {
                                                            Agent().EquipmentController()->DisarmAndReleaseAll();
                                                        })});
    }
    OrderlyController& Orderly() const { return static_cast<OrderlyController&>(Agent()); }
    const Ref<HysteriaTask> hysteria;
};

}  // namespace

// ---- who

void SectorHysteriaController::Roll(PatientController& patient, IntradayTime phaseStart, IntradayTime latestTime) {
    // Both checks come before the draw, so patients who can't have a meltdown, or are content,
    // take nothing out of the shared bag.
    if (!patient.IsCapableOfHysteria()) return;
    // The card lowers the bar by what its factor lacks to 1. With a factor of 0.9 the bonus is
    // 0.1, so a rate of 0.2 counts as 0.3 and stays above a statRate of 0.25. One need below the
    // bar is enough.
    float bonus = 1 - Game::Cards->GetCard<ValueCard>(CardId::PersonalMedicinesSupply)->Factor();
    bool isUnhappy =
        std::ranges::any_of(patient.Rates(), [&](float rate) { return rate + bonus < settings->statRate; });
    if (isUnhappy && bag.Draw(settings->notAHysteria, settings->hysteria))
        patient.ScheduleHysteria(phaseStart.RandomInRange(latestTime), settings);
}

// ---- when

void HysteriaTaskSource::Schedule(TimeSpan timeOfDay) {
    // Until the clock reaches the new time nothing is offered, even if an earlier meltdown was
    // still waiting to be taken.
    isActive = false;
    CenterTimeController& clock = *Game::CurrentCenter->CenterTimeController();
    timestamp = Subscription(clock.Schedule(timeOfDay, false, [this](IntradayTimestamp&) {
        // Must be set before the review, because NextTaskInfo answers -1 as long as it is false.
        isActive = true;
        patient->Brain()->ReviewTaskSource(*this);
    }));
}

// The patient is asked again here, since he may have been punished or cured between the roll and
// this moment. The 499 counts only for the offer; once taken, the task itself has priority 1000.
TaskInfo HysteriaTaskSource::NextTaskInfo(IAgent&) { return {isActive && patient->IsCapableOfHysteria() ? 499 : -1}; }

Ref<AgentTask> HysteriaTaskSource::GetNextTask(IAgent& agent, const TaskInfo&) {
    return NextTaskInfo(agent).priority < 0 ? nullptr : Make<HysteriaTask>(settings);
}

// One schedule gives one meltdown. The patient keeps his own reference to this source, and
// ScheduleHysteria adds it to the brain again for the next.
void HysteriaTaskSource::OnTaskAssigned(AgentTask&, IAgent& agent) {
    isActive = false;
    agent.Brain()->RemoveTaskSource(*this);
}

// ---- how

void HysteriaTask::OnStart() {
    // The random completeTime, 0.5 to 2, varies how soon patients start to rage. Damage and the
    // call for an orderly begin only after this run.
    MoveState::Options aFewSteps{.mode = MoveMode::Run, .completeTime = Chance().Float(0.5f, 2)};
    Run({Make<MoveState>(Agent(), Patient().Cell().SpawnPoint(), aFewSteps)}, [this] { StartHysteria(); });
}

void HysteriaTask::StartHysteria() {
    AnimationCommandBuffer::PlayState(Agent().Animator(), NameHash(View().patientAnimation), {.fadeTime = 0.2f});
    Patient().SetIndicatorsMode(IndicatorMode::SpecialPatient);
    if (EffectsManager::Instance() && !View().hysteriaEffect.empty())
        effect = EffectsManager::Instance()->Show(View().hysteriaEffect, Agent().EffectsRoot());

    std::vector<NeedInfo> blow;
    // The settings give damage as a positive number, while needs add their delta: a damage of 5
    // becomes -5.
    for (const StatDamage& one : settings->statsToDamage) blow.push_back({.stat = one.stat, .delta = -one.damage});
    damage = Every(float(settings->areaEffectInterval) / TimeScale::Scale, [this, blow] {
        // Looked up at each blow, so it strikes the module he is in at that time, and none while
        // he is between modules.
        if (Agent().currentModule) Patient().Community().ApplyEffectsInModule(*Agent().currentModule, blow);
    });

    auto orderlies = Game::CurrentCenter->StaffController()->GetGuild<OrderliesGuild>();
    // Without a guild he goes on raging and nobody is called.
    if (!orderlies) return;
    auto nearest = As<OrderlyController>(orderlies->Nearest(Agent().Transform().World().position));
    // A perceptive orderly nearby shortens the delay: 200 less a perception of 50 leaves 150. It
    // can't fall below 0, and with no orderly found the full time applies.
    float seconds = std::max(0.f, settings->maxReactionTime - (nearest ? nearest->Perception() : 0));
    reaction = After(seconds / TimeScale::Scale, [this, orderlies] { orderlies->Request(*this); });
}

int HysteriaTask::Rank() const { return OrderliesGuild::Meltdown; }
Ref<JobTask> HysteriaTask::CreateTask() { return Make<OrderlyHysteriaSuppressionTask>(*this); }

// Shared by cancelling and calming. Both may come before StartHysteria is through, so the effect
// can still be missing.
void HysteriaTask::StopRaging() {
    damage.End();
    reaction.End();
    if (effect) effect->Stop();
}

void HysteriaTask::OnHysteriaSuppressed(IAgent& by) {
    if (IsOver()) return;
    // Has to be stored before Finish, because FollowUp builds the escort from it.
    orderly = by;
    StopRaging();
    Finish();
}

Ref<AgentTask> HysteriaTask::FollowUp() {
    // The reference is weak and stays empty if nobody calmed him; then there is no escort and no
    // therapy.
    return orderly ? Make<EscortToIntensiveTherapyTask>(Patient(), orderly) : nullptr;
}

// ---- and what then

EscortToIntensiveTherapyTask::EscortToIntensiveTherapyTask(PatientController& patient, Weak<IAgent> overseer)
    : RequesterEscortTask(patient) {
    const IntensiveTherapyController& room = patient.Sector().IntensiveTherapy();
    waypoints = {room.PatientPoint()};
    OverseerTo = {room.OrderlyEscortPoint()};
    // Read before the overseer is moved away in the next line. If he is gone by now, the patient's
    // own position serves as the start.
    OverseerFrom = (overseer ? *overseer : patient).Transform().World().position;
    SpecialEscorter = std::move(overseer);
}

void EscortToIntensiveTherapyTask::OnArrivedToDestination() {
    Patient().Sector().IntensiveTherapy().Punish(Patient());
    RequesterEscortTask::OnArrivedToDestination();
}
