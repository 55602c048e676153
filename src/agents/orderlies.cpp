#include "agents/orderlies.h"

#include <algorithm>

#include "agents/brain.h"
#include "agents/escort.h"
#include "agents/patrol.h"
#include "app/game.h"
#include "app/time/waiting_states.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/entity_references.h"
#include "core/ecs/entity_streams.h"
#include "engine/flow/task.h"
#include "modules/admissions.h"
#include "patients/hysteria.h"
#include "progression/time_scale.h"
#include "progression/tutorial.h"
#include "ui/effects_manager.h"
#include "world/animation_commands.h"
#include "world/center_controller.h"

namespace {

enum Work { Patrol = -1, Hysteria, Onboarding, Escorting };  // what comes first

OrderliesRoomController& Room() { return *Game::CurrentCenter->GetModule<OrderliesRoomController>(); }
PatrolMechanic& Patrols() { return *Game::CurrentCenter->WorldObject()->Get<PatrolMechanic>(); }
float Factor(CardId card) { return Game::Cards->GetCard<ValueCard>(card)->Factor(); }

// He has calmed somebody, who will want him as his escort in a moment.
class StayWithPatientTask : public StackTask {
public:
    int Priority() const override { return 0; }

private:
    SequenceSSM::States States() override { return {Make<WaitState>(1 / TimeScale::Scale)}; }
};

// Runs to somebody who rages, and gives him an injection.
class OrderlyHysteriaSuppressionTask : public StackTask {
public:
    explicit OrderlyHysteriaSuppressionTask(Ref<HysteriaTask> hysteria) : hysteria(std::move(hysteria)) {}
    int Priority() const override { return 500; }
    const Ref<HysteriaTask> hysteria;

private:
    void OnStart() override {
        Run(States(), [this] {
            Ref<IAgent> orderly(&Agent());
            Ref<HysteriaTask> calmed = hysteria;  // this task may be gone after its end
            Finish();
            calmed->OnHysteriaSuppressed(*orderly);
        });
    }
    SequenceSSM::States States() override {
        if (hysteria->IsOver()) return {Make<EmptyState>()};
        const HysteriaViewConfig& view = hysteria->View();
        Hold(Orderly().Alarm());
        vec3 patient = hysteria->Patient().Transform().World().position;
        return {Make<MoveState>(Agent(), patient, MoveState::Options{.mode = MoveMode::Run, .arriveDistance = 3}),
                Make<ActionState>([this] { BeginInjection(); }),
                Make<WaitState>(view.orderlyInjectionTime / TimeScale::Scale),
                Make<ActionState>([this] { Agent().EquipmentController()->DisarmAndReleaseAll(); })};
    }
    Ref<AgentTask> FollowUp() override { return Make<StayWithPatientTask>(); }
    void OnCancel() override { Agent().EquipmentController()->DisarmAndReleaseAll(); }
    void BeginInjection() {
        const HysteriaViewConfig& view = hysteria->View();
        Orderly().StopAlarm();
        for (const Ref<WorldObjectSource>& item : view.syringe) Agent().EquipmentController()->Equip(item);
        AnimationCommandBuffer::PlayState(Agent().Animator(), NameHash(view.orderlyAnimation));
        if (!EffectsManager::Instance()) return;
        EffectsManager::Instance()->ShowIfVisible("ProgressEffect", Agent().EffectsRoot(),
                                                  view.orderlyInjectionTime / TimeScale::Scale);
    }
    OrderlyController& Orderly() const { return static_cast<OrderlyController&>(Agent()); }
};

bool IsStillWaiting(const AgentTask& task) {
    if (auto* meeting = dynamic_cast<const OrderlyOnboardingTask*>(&task))
        return !meeting->onboarding->IsOver() && meeting->onboarding->State() < OnboardingState::BeingEscorted;
    if (auto* escort = dynamic_cast<const OverseerEscortTask*>(&task))
        return !escort->requester->IsOver() && escort->requester->State() <= EscortState::WaitingForEscort;
    return !dynamic_cast<const OrderlyHysteriaSuppressionTask&>(task).hysteria->IsOver();
}

}  // namespace

// ---- an orderly

float OrderlyController::RunSpeed() const { return Room().OrderlyRunSpeed(*this); }
float OrderlyController::MaxHp() const { return Room().OrderlyHp(*this); }
float OrderlyController::HitDamage() const { return Room().OrderlyDamage(*this); }
float OrderlyController::Perception() const { return Room().OrderlyPerception(*this); }

Ref<SpecialOrderlyCard> OrderlyController::Card() const {
    return IsSpecial() ? Game::Cards->GetCard<SpecialOrderlyCard>(CardId()) : nullptr;
}

void OrderlyController::FinishInitialization() { SetIndicatorsMode(IndicatorMode::Orderly); }

Ref<Booking> OrderlyController::Alarm() {
    SetIndicatorsMode(Indicators().Value() | IndicatorMode::Alarm);
    return Make<Booking>([orderly = Weak(this)] {
        if (orderly) orderly->StopAlarm();
    });
}

// ---- the guild

void OrderliesGuild::InnerActivate() {
    Patrols().Activate();
    isEnabled = true;
    untilUnload = Game::OnFirstUnload().Subscribe([this] {
        isEnabled = false;
        Patrols().Deactivate();
    });
}

std::vector<PointInfo> OrderliesGuild::InstantiationPoints() const { return Patrols().SamplePoints(); }

void OrderliesGuild::OnWorkerCreated(OrderlyController& orderly) {
    orderly.Brain()->AddTaskSource(*this);
    if (outbreak) orderly.Brain()->AddTaskSource(outbreak);
}

void OrderliesGuild::OnWorkerFired(OrderlyController&) {
    if (!Staff().empty()) return;
    for (const Ref<AgentTask>& task : std::exchange(waiting[Escorting], {}))
        RequestEscorting(static_cast<OverseerEscortTask&>(*task).requester);
}

void OrderliesGuild::RequestOnboarding(Ref<PatientOnboardingTask> patient) {
    auto task = Make<OrderlyOnboardingTask>(patient);
    if (!LeaveToLesson(task)) Request(Onboarding, task, patient->Patient().Transform().World().position);
}

// A new game may begin with a lesson about its first patient. Whatever of it is left when the lesson ends is done as
// always.
bool OrderliesGuild::LeaveToLesson(const Ref<OrderlyOnboardingTask>& task) {
    Weak<Scenario> lesson;
    if (Tutorial::TutorialMode.Value() && Tutorial::Instance) lesson = Tutorial::Instance->ActiveScenario();
    if (!lesson || std::exchange(tutorialTaskCreated, true)) return false;
    task->ForbidEscorting();
    task->SetSource(*this);
    AddObjectRef(lesson->Entity(), *task, RefContext::Task);
    AddObjectRef(lesson->Entity(), task->onboarding->Patient().Transform(), RefContext::Agent);
    untilLessonEnds = OnChanged<ScenarioStatusComponent>(lesson->Entity()).Take(1).Subscribe([this, task] {
        task->AllowEscortingPatient();
        if (task->TaskStatus() == TaskStatus::None) RequestOnboarding(task->onboarding);
    });
    return true;
}

void OrderliesGuild::RequestEscorting(Ref<RequesterEscortTask> requester) {
    if (Staff().empty()) return requester->OnOverseerArrived();  // or he would keep his bed until somebody is hired
    auto task = Make<OverseerEscortTask>(requester);
    if (requester->SpecialEscorter) {
        task->SetSource(*this);
        if (requester->SpecialEscorter->Brain()->ReviewTask(task, *this)) return;
    }
    Request(Escorting, task, requester->Patient().Transform().World().position);
}

void OrderliesGuild::RequestHysteriaSuppression(Ref<HysteriaTask> hysteria) {
    Request(Hysteria, Make<OrderlyHysteriaSuppressionTask>(hysteria), hysteria->Patient().Transform().World().position);
}

// Nobody jumps the line. What fails as soon as somebody begins it is back here at once, and waits, too.
void OrderliesGuild::Request(int work, Ref<AgentTask> task, vec3 target) {
    task->SetSource(*this);
    ForgetWhoHasGone();
    bool isSomebodyWaiting = std::ranges::any_of(waiting, [](const auto& line) { return !line.empty(); });
    if (isAssigning || isSomebodyWaiting || !TryAssignImmediately(work, task, target))
        waiting[work].push_back(std::move(task));
}

// Those nearby are asked first; to somebody who rages goes the nearest.
bool OrderliesGuild::TryAssignImmediately(int work, const Ref<AgentTask>& task, vec3 target) {
    std::vector<std::pair<float, Worker>> asked;
    for (const Worker& orderly : Staff())
        asked.emplace_back(glm::distance(orderly->Transform().World().position, target), orderly);
    constexpr float nearby = 150;
    std::ranges::stable_sort(
        asked, {}, [work](const auto& one) { return work == Hysteria ? one.first : float(one.first >= nearby); });
    isAssigning = true;
    bool isTaken =
        std::ranges::any_of(asked, [&](const auto& one) { return one.second->Brain()->ReviewTask(task, *this); });
    isAssigning = false;
    return isTaken;
}

void OrderliesGuild::ForgetWhoHasGone() {
    for (auto& line : waiting) std::erase_if(line, [](const auto& task) { return !IsStillWaiting(*task); });
}

TaskInfo OrderliesGuild::NextTaskInfo(IAgent&) {
    ForgetWhoHasGone();
    for (int work : {Hysteria, Onboarding, Escorting})
        if (!waiting[work].empty()) return {500, work, 0};
    return {5, Patrol};
}

Ref<AgentTask> OrderliesGuild::GetNextTask(IAgent&, const TaskInfo& info) {
    if (info.taskType == Patrol) return Make<PatrolTask>();
    std::vector<Ref<AgentTask>>& line = waiting.at(info.taskType);
    if (line.empty()) return nullptr;
    Ref<AgentTask> oldest = line.front();
    line.erase(line.begin());
    return oldest;
}

void OrderliesGuild::OnTaskCanceled(AgentTask& task) {
    if (!isEnabled || !IsStillWaiting(task)) return;
    if (auto* meeting = dynamic_cast<OrderlyOnboardingTask*>(&task)) RequestOnboarding(meeting->onboarding);
    if (auto* escort = dynamic_cast<OverseerEscortTask*>(&task)) RequestEscorting(escort->requester);
    if (auto* calming = dynamic_cast<OrderlyHysteriaSuppressionTask*>(&task))
        RequestHysteriaSuppression(calming->hysteria);
}

void OrderliesGuild::OutbreakStarted(ITaskSource& fight) {
    outbreak = Ref<ITaskSource>(&fight);
    for (const Worker& orderly : std::vector(Staff())) orderly->Brain()->AddTaskSource(outbreak);
}

void OrderliesGuild::OutbreakFinished() {
    Ref<ITaskSource> over = std::exchange(outbreak, nullptr);
    for (const Worker& orderly : std::vector(Staff())) orderly->Brain()->RemoveTaskSource(over);
}

void OrderliesGuild::PayRespect(OrderlyController& fallen) {
    Ref<SpecialOrderlyCard> card = fallen.Card();
    Dismiss(Ref(&fallen));
    if (card) RespawnSpecialWorker(card).Forget();
}

// ---- their room

void OrderliesRoomController::PrimeInitialization() { guild = GetOrCreateController<OrderliesGuild>(Entity()); }

void OrderliesRoomController::CountBonuses() {
    hpBonus = damageBonus = speedBonus = perceptionBonus = 0;
    for (const Weak<IFacility>& facility : Facilities()) {
        FacilityTier tier = facility->CurrentTierInfo();
        hpBonus += float(tier.hp);
        damageBonus += float(tier.damage);
        speedBonus += tier.speed;
        perceptionBonus += float(tier.perception);
    }
}

float OrderliesRoomController::HpTotal() const {
    return (Numbers().hpBase + hpBonus) * Factor(CardId::PreventiveVaccination);
}
float OrderliesRoomController::DamageTotal() const {
    return (Numbers().damageBase + damageBonus) * Factor(CardId::StrengthTraining);
}
float OrderliesRoomController::RunSpeedTotal() const { return Numbers().runSpeedBase + speedBonus; }
float OrderliesRoomController::PerceptionTotal() const {
    return (Numbers().perceptionBase + perceptionBonus) * Factor(CardId::WatchPoints);
}

float OrderliesRoomController::OrderlyHp(const OrderlyController& orderly) const {
    Ref<SpecialOrderlyCard> card = orderly.Card();
    if (!card) return HpTotal();
    return HpTotal() + float(card->HpBonus()) * Factor(CardId::PreventiveVaccination) +
           float(Game::Cards->GetCard<TeamWorkCard>(CardId::TeamWork)->HpTerm());
}
float OrderliesRoomController::OrderlyDamage(const OrderlyController& orderly) const {
    Ref<SpecialOrderlyCard> card = orderly.Card();
    if (!card) return DamageTotal();
    return DamageTotal() + float(card->DamageBonus()) * Factor(CardId::StrengthTraining) +
           float(Game::Cards->GetCard<TeamWorkCard>(CardId::TeamWork)->DamageTerm());
}
float OrderliesRoomController::OrderlyRunSpeed(const OrderlyController& orderly) const {
    Ref<SpecialOrderlyCard> card = orderly.Card();
    if (!card) return RunSpeedTotal();
    return RunSpeedTotal() * card->SpeedFactor() +
           float(Game::Cards->GetCard<QuickResponseCard>(CardId::QuickResponse)->SpeedTerm());
}
float OrderliesRoomController::OrderlyPerception(const OrderlyController& orderly) const {
    Ref<SpecialOrderlyCard> card = orderly.Card();
    if (!card) return PerceptionTotal();
    return PerceptionTotal() + float(card->PerceptionBonus()) * Factor(CardId::WatchPoints) +
           float(Game::Cards->GetCard<QuickResponseCard>(CardId::QuickResponse)->PerceptionTerm());
}
