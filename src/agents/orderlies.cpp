#include "agents/orderlies.h"

#include <algorithm>

#include "agents/brain.h"
#include "agents/escort.h"
#include "agents/patrol.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/entity_bindings.h"
#include "modules/admissions.h"
#include "world/center_controller.h"

namespace {

enum Work { Patrol = -1, Onboarding = 0, Escorting = 1 };

OrderliesRoomController& Room() { return *Game::CurrentCenter->GetModule<OrderliesRoomController>(); }
PatrolMechanic& Patrols() { return *Game::CurrentCenter->WorldObject()->Get<PatrolMechanic>(); }
float Factor(CardId card) { return Game::Cards->GetCard<ValueCard>(card)->Factor(); }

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

void OrderliesGuild::OnWorkerCreated(OrderlyController& orderly) { orderly.Brain()->AddTaskSource(*this); }

void OrderliesGuild::RequestOnboarding(Ref<PatientOnboardingTask> patient) {
    auto task = Make<OrderlyOnboardingTask>(patient);
    task->SetSource(*this);
    if (!TryAssignImmediately(task, patient->Patient().Transform().World().position)) onboardingTasks.push_back(task);
}

void OrderliesGuild::RequestEscorting(Ref<RequesterEscortTask> requester) {
    auto task = Make<OverseerEscortTask>(requester);
    task->SetSource(*this);
    if (requester->SpecialEscorter && requester->SpecialEscorter->Brain()->ReviewTask(task, *this)) return;
    if (!TryAssignImmediately(task, requester->Patient().Transform().World().position)) escortingTasks.push_back(task);
}

// Those nearby are asked first. Nobody jumps the line.
bool OrderliesGuild::TryAssignImmediately(const Ref<AgentTask>& task, vec3 target) {
    ForgetWhoHasGone();
    if (!onboardingTasks.empty() || !escortingTasks.empty()) return false;
    constexpr float nearby = 150;
    for (float reach : {nearby, std::numeric_limits<float>::infinity()})
        for (const Worker& orderly : std::vector(Staff()))
            if (glm::distance(orderly->Transform().World().position, target) < reach &&
                orderly->Brain()->ReviewTask(task, *this))
                return true;
    return false;
}

void OrderliesGuild::ForgetWhoHasGone() {
    std::erase_if(onboardingTasks, [](const auto& task) { return As<OrderlyOnboardingTask>(task)->onboarding->IsOver(); });
    std::erase_if(escortingTasks, [](const auto& task) { return As<OverseerEscortTask>(task)->requester->IsOver(); });
}

TaskInfo OrderliesGuild::NextTaskInfo(IAgent&) {
    ForgetWhoHasGone();
    if (!onboardingTasks.empty()) return {500, Onboarding, 0};
    if (!escortingTasks.empty()) return {500, Escorting, 0};
    return {5, Patrol};
}

Ref<AgentTask> OrderliesGuild::GetNextTask(IAgent&, const TaskInfo& info) {
    if (info.taskType == Patrol) return Make<PatrolTask>();
    std::vector<Ref<AgentTask>>& waiting = info.taskType == Onboarding ? onboardingTasks : escortingTasks;
    if (waiting.empty()) return nullptr;
    Ref<AgentTask> oldest = waiting.front();
    waiting.erase(waiting.begin());
    return oldest;
}

void OrderliesGuild::OnTaskCanceled(AgentTask& task) {
    if (!isEnabled) return;
    if (auto* meeting = dynamic_cast<OrderlyOnboardingTask*>(&task)) {
        const Ref<PatientOnboardingTask>& patient = meeting->onboarding;
        if (!patient->IsOver() && patient->State() < OnboardingState::BeingEscorted) RequestOnboarding(patient);
    } else if (auto* escort = dynamic_cast<OverseerEscortTask*>(&task)) {
        const Ref<RequesterEscortTask>& patient = escort->requester;
        if (!patient->IsOver() && patient->State() <= EscortState::WaitingForEscort) RequestEscorting(patient);
    }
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
