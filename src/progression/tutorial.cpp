#include "progression/tutorial.h"

#include <algorithm>

#include "app/app.h"
#include "app/cycle/controller_states.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "core/ecs/dimension.h"
#include "engine/flow/loop.h"
#include "progression/tutorial_helper.h"
#include "services/game_event.h"

bool TutorialStatusComponent::IsCompleted(AuxiliaryTutorialType type) const {
    return std::ranges::count(completed, type) > 0;
}

void TutorialStatusComponent::OnCompleted(ScenarioInfo info) {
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
    listening +=
        OnChanged<ScenarioStatusComponent>(scenario.Entity()).Subscribe([this, &scenario] { OnStatus(scenario); });
    if (enabled) scenario.Enable();
}

void Tutorial::Enable() {
    constexpr double restBeforeReturn = 180;
    enabled = true;
    if (lastEnd < 0) lastEnd = FrameTime() - restBeforeReturn;
    std::erase_if(scenarios, [](const Weak<Scenario>& one) { return !one; });
    std::ranges::stable_sort(scenarios, std::greater(), [](const Weak<Scenario>& one) { return one->Priority(); });
    for (const Weak<Scenario>& scenario : std::vector(scenarios))
        if (scenario) scenario->Enable();
}

void Tutorial::Reset() {
    enabled = false;
    activeScenario = nullptr;
    pause.End();
    restingScenarios.clear();
    triggeredScenarios.clear();
    for (const Weak<Scenario>& scenario : std::vector(scenarios))
        if (scenario) scenario->Cancel();
}

void Tutorial::OnStatus(Scenario& scenario) {
    if (!enabled) return;
    if (scenario.InStatus(ScenarioStatus::Triggered)) {
        bool followsAnother = FrameTime() <= lastEnd;
        (followsAnother ? restingScenarios : triggeredScenarios).push_back(scenario);
    } else if (activeScenario.Get() == &scenario &&
               scenario.InStatus(ScenarioStatus::Finished | ScenarioStatus::Canceled)) {
        activeScenario = nullptr;
        Pause();
    }
    TryLaunchNextTriggeredScenario();
}

void Tutorial::Pause() {
    constexpr double seconds = 10;
    lastEnd = FrameTime();
    std::ranges::move(std::exchange(triggeredScenarios, {}), std::back_inserter(restingScenarios));
    pause = After(seconds, [this] {
        std::ranges::move(std::exchange(restingScenarios, {}), std::back_inserter(triggeredScenarios));
        TryLaunchNextTriggeredScenario();
    });
}

void Tutorial::TryLaunchNextTriggeredScenario() {
    std::erase_if(triggeredScenarios,
                  [](const Weak<Scenario>& one) { return !one || !one->InStatus(ScenarioStatus::Triggered); });
    if (activeScenario || triggeredScenarios.empty()) return;
    activeScenario = *std::ranges::max_element(triggeredScenarios, {}, [](const auto& one) { return one->Priority(); });
    activeScenario->Activate();
}

// ---- what exists, and what is over

void Tutorial::CreateScenariosEntities(Dimension& dimension, const ScenariosComponent& list, bool isFirstTime) {
    for (const auto& scenario : list.scenarios) {
        bool mayCome = isFirstTime || ScenariosComponent::StepsOf(scenario).info.oneShot;
        if (mayCome && !dimension.GetEntityByBlueprint(scenario.ID())) CreateScenarioEntity(dimension, scenario.ID());
    }
}

Ref<::Entity> Tutorial::CreateScenarioEntity(Dimension& dimension, int32_t blueprint) {
    Ref<EntityBuilder> builder = Content::Get<EntityBuilder>(Content::NameOf(blueprint));
    auto steps =
        builder ? As<ScenarioStepsComponent>(builder->GetComponent(ScenarioStepsComponent::ClassAlias)) : nullptr;
    if (!steps || (steps->info.oneShot && IsCompleted(steps->info.type))) return nullptr;
    return dimension.CreateEntity(*builder);
}

bool Tutorial::IsToCome(int32_t lesson) const {
    return std::ranges::any_of(scenarios, [lesson](const Weak<Scenario>& one) {
        return one && one->Entity().BlueprintId() == lesson &&
               !one->InStatus(ScenarioStatus::InProgress | ScenarioStatus::Finished);
    });
}

double Tutorial::SecondsSinceLesson() const { return FrameTime() - lastEnd; }

bool Tutorial::AllCompleted(const std::vector<AuxiliaryTutorialType>& types) const {
    return std::ranges::all_of(types, TutorialHelper::IsKnown);
}

void Tutorial::OnCompleted(ScenarioInfo info) {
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
    Tutorial::TutorialMode = false;
    machine.StateCompleted(*this);
}
