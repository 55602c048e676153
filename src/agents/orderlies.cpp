/*
 * Gives orderlies their work and works out how strong they are. The guild puts shared task sources
 * into each brain: jobs, patrol and, while it lasts, an outbreak. The room adds up base values,
 * equipment and cards; an orderly keeps no numbers of his own but asks the room each time, so an
 * upgrade or a card counts at once. A current center with an orderlies room must exist before he
 * is asked.
 */
#include "agents/orderlies.h"

#include <algorithm>

#include "agents/brain.h"
#include "agents/patrol.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/entity_references.h"
#include "core/ecs/entity_streams.h"
#include "engine/flow/task.h"
#include "modules/admissions.h"
#include "progression/tutorial.h"
#include "world/center_controller.h"

namespace {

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

bool OrderlyController::IsCapableOfOutbreak() const {
    const Ref<AgentTask>& task = Brain()->CurrentTask();
    return !task || !task->IsAway();
}

void OrderlyController::FinishInitialization() { SetIndicatorsMode(IndicatorMode::Orderly); }

Ref<Booking> OrderlyController::Alarm() {
    SetIndicatorsMode(Indicators().Value() | IndicatorMode::Alarm);
    // Held weakly, as the booking may outlast the orderly.
    return Make<Booking>([orderly = Weak(this)] {
        if (orderly) orderly->StopAlarm();
    });
}

// ---- the guild

void OrderliesGuild::InnerActivate() {
    Patrols().Activate();
    patrol = Make<PatrolTaskSource>();
    untilUnload = Game::OnFirstUnload().Subscribe([this] {
        jobs->Close();
        Patrols().Deactivate();
    });
}

std::vector<PointInfo> OrderliesGuild::InstantiationPoints() const { return Patrols().SamplePoints(); }

void OrderliesGuild::OnWorkerCreated(OrderlyController& orderly) {
    orderly.Brain()->AddTaskSource(jobs);
    orderly.Brain()->AddTaskSource(patrol);
    // OutbreakStarted reaches those who are on the staff at that moment; who comes later joins
    // here.
    if (outbreak) orderly.Brain()->AddTaskSource(outbreak);
}

void OrderliesGuild::RequestOnboarding(PatientOnboardingTask& patient) {
    if (!LeaveToLesson(patient)) jobs->Request(patient);
}

// A new game may begin with a lesson about its first patient. Whatever of it is left when the lesson ends is done as
// always.
bool OrderliesGuild::LeaveToLesson(PatientOnboardingTask& patient) {
    Weak<Scenario> lesson;
    if (Tutorial::TutorialMode.Value() && Tutorial::Instance) lesson = Tutorial::Instance->ActiveScenario();
    // The order matters: the flag is set only if there is a lesson, so a patient without one
    // doesn't use it up. After the first the others go to the queue.
    if (!lesson || std::exchange(tutorialTaskCreated, true)) return false;
    auto task = Make<OrderlyOnboardingTask>(patient);
    task->ForbidEscorting();
    task->SetSource(*jobs);
    // The steps of the lesson find the task and the patient by these two references on its entity,
    // so the contexts must be the same there.
    AddObjectRef(lesson->Entity(), *task, RefContext::Task);
    AddObjectRef(lesson->Entity(), patient.Patient().Transform(), RefContext::Agent);
    // At the first change of the lesson's status escorting is allowed, even if its own step never
    // came to it. A task that nobody has begun goes back as an ordinary job. The captured Ref
    // keeps the task alive until then.
    untilLessonEnds = OnChanged<ScenarioStatusComponent>(lesson->Entity()).Take(1).Subscribe([this, task] {
        task->AllowEscortingPatient();
        if (task->TaskStatus() == TaskStatus::None) jobs->Request(*task->onboarding);
    });
    return true;
}

// Stops at the first who accepts, so the trip isn't offered to a second one.
bool OrderliesGuild::TrySendToTrip(const Ref<AgentTask>& trip) {
    return std::ranges::any_of(
        Workers(), [&](OrderlyController& one) { return one.IsRegular() && one.Brain()->ReviewTask(trip); });
}

bool OrderliesGuild::ForbidFiring(const AgentTask& task) const { return task.IsAway(); }

bool OrderliesGuild::IsAnyoneReadyForRaid() const {
    constexpr int trip = 1000;
    return std::ranges::any_of(Workers(), [](OrderlyController& one) {
        // An orderly in an outbreak has a task of priority 1000 and so isn't ready either.
        return one.IsRegular() && !one.Brain()->ForbidStartingTasks && one.Brain()->CurrentTaskPriority() < trip;
    });
}

void OrderliesGuild::OutbreakStarted(ITaskSource& fight) {
    outbreak = Ref<ITaskSource>(&fight);
    // Goes over a copy, so that a change of the staff meanwhile doesn't break the loop.
    for (const Worker& orderly : std::vector(Staff())) orderly->Brain()->AddTaskSource(outbreak);
}

void OrderliesGuild::OutbreakFinished() {
    // Emptied first, so that nobody who comes during the loop is given a fight that is over. The
    // local Ref keeps it alive until all brains have let go of it.
    Ref<ITaskSource> over = std::exchange(outbreak, nullptr);
    for (const Worker& orderly : std::vector(Staff())) orderly->Brain()->RemoveTaskSource(over);
}

void OrderliesGuild::PayRespect(OrderlyController& fallen) {
    // Read before he is dismissed, since it decides whether he comes back.
    Ref<SpecialOrderlyCard> card = fallen.Card();
    Dismiss(Ref(&fallen));
    if (card) RespawnSpecialWorker(card).Forget();
}

// ---- their room

void OrderliesRoomController::PrimeInitialization() { guild = GetOrCreateController<OrderliesGuild>(Entity()); }

void OrderliesRoomController::CountBonuses() {
    // Counted from zero each time: adding to the old sums would count equipment twice after an
    // upgrade.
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
    // His own bonus gets the factor, the team term doesn't: (100 + 20) * 1.5 = 180 for everybody,
    // and with a bonus of 30 and a term of 10 he has 180 + 45 + 10 = 235.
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
    // Here the card multiplies the whole speed, and the term comes after: (30 + 10) * 1.25 + 5 =
    // 55.
    return RunSpeedTotal() * card->SpeedFactor() +
           float(Game::Cards->GetCard<QuickResponseCard>(CardId::QuickResponse)->SpeedTerm());
}
float OrderliesRoomController::OrderlyPerception(const OrderlyController& orderly) const {
    Ref<SpecialOrderlyCard> card = orderly.Card();
    if (!card) return PerceptionTotal();
    return PerceptionTotal() + float(card->PerceptionBonus()) * Factor(CardId::WatchPoints) +
           float(Game::Cards->GetCard<QuickResponseCard>(CardId::QuickResponse)->PerceptionTerm());
}
