/*
 * Lets lessons run one at a time and records which one-shot ones are over. A lesson arrives by the
 * Initialized<Scenario> message; from then on its status changes lead to OnStatus, which queues it
 * when triggered, frees the place when the active one ends, and has the waiting lesson of highest
 * priority launched. The states at the end create the entities, enable the lessons and switch off
 * the tutorial mode.
 */
#include "progression/tutorial.h"

#include <algorithm>

#include "app/app.h"
#include "app/cycle/controller_states.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "core/ecs/dimension.h"
#include "engine/base/log.h"
#include "progression/tutorial_helper.h"
#include "services/game_event.h"

bool TutorialStatusComponent::IsCompleted(AuxiliaryTutorialType type) const {
    return std::ranges::count(completed, type) > 0;
}

void TutorialStatusComponent::OnCompleted(ScenarioInfo info) {
    // Other lessons leave no trace here, however often they are played.
    if (info.oneShot && !IsCompleted(info.type)) completed.push_back(info.type);
}

const ScenarioStepsComponent& ScenariosComponent::StepsOf(const Blueprint& scenario) {
    return *CastTo<ScenarioStepsComponent>(scenario.Config()->GetComponent(ScenarioStepsComponent::ClassAlias));
}

static void TellCompleted(ScenarioInfo info) {
    Game::MessageBroker.Publish(ScenarioCompletedMessage{info});
    App::MessageBroker.Publish(ScenarioCompletedMessage{info});
}

void Tutorial::SetEntity(const Ref<::Entity>& to) {
    MainController::SetEntity(to);
    status = to->GetOrAddComponent<TutorialStatusComponent>();
    Instance = *this;
}

void Tutorial::FinishInitialization() {
    listening += Game::MessageBroker.Receive<Initialized<Scenario>>().Subscribe(
        [this](const Initialized<Scenario>& message) { Add(*message.inited); });
    PublishInitialized(*this);
}

// ---- one after the other

void Tutorial::Add(Scenario& scenario) {
    scenarios.push_back(scenario);
    // Listening starts before Enable, since a trigger may fire at once and the Triggered status
    // would be missed.
    listening +=
        OnChanged<ScenarioStatusComponent>(scenario.Entity()).Subscribe([this, &scenario] { OnStatus(scenario); });
    if (enabled) scenario.Enable();
}

void Tutorial::Enable() {
    enabled = true;
    // Empty pointers must go before the sort, which reads Priority through each one. Lessons of
    // equal priority stay in the order in which they were added.
    std::erase_if(scenarios, [](const Weak<Scenario>& one) { return !one; });
    std::ranges::stable_sort(scenarios, std::greater(), [](const Weak<Scenario>& one) { return one->Priority(); });
    for (const Weak<Scenario>& scenario : std::vector(scenarios))
        if (scenario) scenario->Enable();
}

void Tutorial::Reset() {
    // Cleared before the cancelling, or the first Canceled status could make OnStatus launch a
    // lesson that is itself about to be cancelled.
    enabled = false;
    activeScenario = nullptr;
    triggeredScenarios.clear();
    for (const Weak<Scenario>& scenario : std::vector(scenarios))
        if (scenario) scenario->Cancel();
}

void Tutorial::OnStatus(Scenario& scenario) {
    if (!enabled) return;
    if (scenario.InStatus(ScenarioStatus::Triggered)) triggeredScenarios.push_back(scenario);
    else if (activeScenario.Get() == &scenario &&
             scenario.InStatus(ScenarioStatus::Finished | ScenarioStatus::Canceled))
        activeScenario = nullptr;
    TryLaunchNextTriggeredScenario();
}

void Tutorial::TryLaunchNextTriggeredScenario() {
    // A launched lesson is not removed by hand: it has left Triggered by the next sweep and goes
    // then.
    std::erase_if(triggeredScenarios,
                  [](const Weak<Scenario>& one) { return !one || !one->InStatus(ScenarioStatus::Triggered); });
    if (activeScenario || triggeredScenarios.empty()) return;
    // Of equal priorities the first in the queue wins: with 5, 9 and 9 it is the 9 that was
    // triggered earlier. The place is taken before Activate, because the change to InProgress
    // leads back into this method, which must find it occupied.
    activeScenario = *std::ranges::max_element(triggeredScenarios, {}, [](const auto& one) { return one->Priority(); });
    activeScenario->Activate();
}

// ---- what exists, and what is over

void Tutorial::CreateScenariosEntities(Dimension& dimension, const ScenariosComponent& list, bool isFirstTime) {
    for (const auto& scenario : list.scenarios)  // one with a mistake must not keep the player out of his hospital
        Guard(fmt::format("making {}", Content::NameOf(scenario.ID())), std::source_location::current(), [&] {
            // Later on only one-shot lessons are added, so a game already under way still gets
            // those it lacks.
            bool mayCome = isFirstTime || ScenariosComponent::StepsOf(scenario).info.oneShot;
            if (mayCome && !dimension.GetEntityByBlueprint(scenario.ID()))
                CreateScenarioEntity(dimension, scenario.ID());
        });
}

// Gives null when the builder or its steps are missing, or when a one-shot lesson is already
// completed.
Ref<::Entity> Tutorial::CreateScenarioEntity(Dimension& dimension, int32_t blueprint) {
    Ref<EntityBuilder> builder = Content::Get<EntityBuilder>(Content::NameOf(blueprint));
    auto steps =
        builder ? As<ScenarioStepsComponent>(builder->GetComponent(ScenarioStepsComponent::ClassAlias)) : nullptr;
    if (!steps || (steps->info.oneShot && IsCompleted(steps->info.type))) return nullptr;
    return dimension.CreateEntity(*builder);
}

bool Tutorial::AllCompleted(const std::vector<AuxiliaryTutorialType>& types) const {
    return std::ranges::all_of(types, [this](AuxiliaryTutorialType type) { return IsCompleted(type); });
}

void Tutorial::OnCompleted(ScenarioInfo info) {
    // Recorded before it is announced, so a listener that asks IsCompleted about a one-shot lesson
    // gets the new answer.
    status->OnCompleted(info);
    QelAnalytics::Log(GameEvent("auxiliary_tutorial", {{"name", std::string(NameOf(info.type))}, {"finish", 1}}));
    TellCompleted(info);
}

void Tutorial::MarkOneShotTutorialAsCompleted(Dimension& dimension, const std::vector<AuxiliaryTutorialType>& types) {
    TutorialHelper::MarkOneShotTutorialAsCompleted(dimension, types);
    for (AuxiliaryTutorialType type : types) TellCompleted(ScenarioInfo::OneShot(type));
}

// ---- steps

void LoadGlobalTutorialState::Enter(SequenceSSM& machine) {
    auto list = Game::GameInstanceController->Entity().GetComponent<ScenariosComponent>();
    if (list) Tutorial::Instance->CreateScenariosEntities(*Dimension::Current(), *list, Tutorial::TutorialMode.Value());
    machine.ReplaceState(Make<InitMainControllersForEntityTypes>(InitMainControllersForEntityTypes::Lenient,
                                                                 std::vector{Scenario::ClassAlias}));
}

void EnableTutorialState::Enter(SequenceSSM& machine) {
    Tutorial::Instance->Enable();
    machine.StateCompleted(*this);
}

void DisableTutorialMode::Enter(SequenceSSM& machine) {
    // LoadGlobalTutorialState reads this mode as isFirstTime. If it were switched off before that
    // state, lessons that are not one-shot would not be created.
    Tutorial::TutorialMode = false;
    machine.StateCompleted(*this);
}
