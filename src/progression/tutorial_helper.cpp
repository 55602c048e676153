/*
 * Answers what the lessons have opened so far, from the running Tutorial and in places from the
 * center the player has reached. The streams listen for ScenarioCompletedMessage on the broker
 * instead of watching the saved status. Marking takes another road: it writes straight into the
 * status component of a given dimension, so it needs no running Tutorial.
 */
#include "progression/tutorial_helper.h"

#include <algorithm>

#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_state.h"
#include "app/game.h"
#include "events/events_availability.h"
#include "progression/tutorial.h"
#include "ui/input_controller.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

using enum AuxiliaryTutorialType;

bool TutorialHelper::IsTutorialCompleted(AuxiliaryTutorialType type) {
    return Tutorial::Instance && Tutorial::Instance->IsCompleted(type);
}
// A lesson that was triggered but still waits its turn does not count, as only the active one is
// compared.
bool TutorialHelper::IsTutorialRunning(AuxiliaryTutorialType type) {
    return Tutorial::Instance && Tutorial::Instance->ActiveScenario() &&
           Tutorial::Instance->ActiveScenario()->TutorialType() == type;
}
bool TutorialHelper::IsTutorialCompletedOrRunning(AuxiliaryTutorialType type) {
    return IsTutorialCompleted(type) || IsTutorialRunning(type);
}

// Goes by the order of CenterType: Center1 itself gives false, and so does having no current
// center.
static bool IsBeyondFirstCenter() {
    return Game::CurrentCenter && Game::CurrentCenter->CenterType() > CenterType::Center1;
}

bool TutorialHelper::IsLessonSeen() {
    if (!Tutorial::Instance || !Tutorial::Instance->IsAnyScenarioActive()) return false;
    return InputController::Instance()->RestrictedMode() || UiManager::Instance()->IsShowing(UiElementType::Tutorial);
}

bool TutorialHelper::IsWelcomeTutorialFinished() { return IsTutorialCompleted(new_game_welcome); }
bool TutorialHelper::IsPatronUnlocked() { return IsWelcomeTutorialFinished(); }
bool TutorialHelper::IsCollectorUnlocked() { return IsTutorialCompletedOrRunning(new_game_store_collection); }
bool TutorialHelper::IsPeriodicQuestsUnlocked() { return IsTutorialCompleted(periodic_quests); }
bool TutorialHelper::IsSpecialPatientsGenerationUnlocked() {
    return IsBeyondFirstCenter() || IsTutorialCompleted(new_game_special_patients);
}
bool TutorialHelper::IsOutbreakUnlocked() {
    return IsBeyondFirstCenter() || IsTutorialCompleted(new_game_final) || IsTutorialCompleted(new_game_outbreak);
}
// Goes by the highest regular center, not by the current one as IsBeyondFirstCenter does. Before
// that, it opens as soon as the final lesson runs.
bool TutorialHelper::IsEvent_1RelocationPanelUnlocked() {
    return Game::GameInstanceController->MaxRegularCenterType() > CenterType::Center1 ||
           IsTutorialCompletedOrRunning(new_game_final);
}
bool TutorialHelper::IsEventsStuffUnlocked() {
    auto events = ControllerOfGame<EventsAvailabilityController>();
    return events && events->IsEventsStuffUnlocked();
}

// The type is captured by value, because the filter outlives this call.
Observable<> TutorialHelper::OnTutorialCompleted(AuxiliaryTutorialType type) {
    return Game::MessageBroker.Receive<ScenarioCompletedMessage>()
        .Filter([type](const ScenarioCompletedMessage& message) { return message.info.type == type; })
        .Map([](const ScenarioCompletedMessage&) { return Unit(); })
        .Take(1);
}
Observable<> TutorialHelper::OnWelcomeTutorialFinished() { return OnTutorialCompleted(new_game_welcome); }
Observable<> TutorialHelper::OnPatronUnlocked() { return OnWelcomeTutorialFinished(); }
Observable<> TutorialHelper::OnFirstCenterTutorialCompleted(AuxiliaryTutorialType type) {
    Observable<> later = OnTutorialCompleted(type);
    // For what is already over, StartWith speaks at once and Take(1) then ends the stream, so a
    // later message cannot make it speak twice. Which case holds is settled at the call, not on
    // subscribing.
    return IsBeyondFirstCenter() || IsTutorialCompleted(type) ? later.StartWith({}).Take(1) : later;
}
Observable<> TutorialHelper::OnEventsStuffUnlocked() {
    return ControllerOfGame<EventsAvailabilityController>()->OnEventsStuffUnlocked();
}

std::vector<AuxiliaryTutorialType> TutorialHelper::LessonsOf(const Entity& center) {
    std::vector<AuxiliaryTutorialType> types;
    if (auto list = center.GetComponent<ScenariosComponent>())
        for (const auto& scenario : list->scenarios)
            if (ScenarioInfo info = ScenariosComponent::StepsOf(scenario).info; info.oneShot)
                types.push_back(info.type);
    return types;
}

void TutorialHelper::MarkOneShotTutorialAsCompleted(Dimension& dimension,
                                                    const std::vector<AuxiliaryTutorialType>& types) {
    // Without a Tutorial entity nothing is marked; with several, only the first is.
    const auto& tutorials = dimension.GetEntitiesByType(Tutorial::ClassAlias);
    if (tutorials.empty()) return;
    auto status = tutorials.front()->GetOrAddComponent<TutorialStatusComponent>();
    // OnCompleted keeps one-shot lessons, so each type is wrapped as one.
    for (AuxiliaryTutorialType type : types) status->OnCompleted(ScenarioInfo::OneShot(type));
}

// Also those that are still to be written: they teach what such a player knows.
void TutorialHelper::MarkNewGameTutorialsAsCompleted(Dimension& dimension) {
    // Chosen by name: new_game_welcome is marked, event_1_welcome is not. A lesson named otherwise
    // needs a call of its own, as interstitial gets below.
    for (const EnumMember& type : MembersOf(AuxiliaryTutorialType{}))
        if (type.name.starts_with("new_game_"))
            MarkOneShotTutorialAsCompleted(dimension, {AuxiliaryTutorialType(type.value)});
}

// In tutorial mode nothing is marked and the lessons stay open. Otherwise the marks are made
// before StateCompleted, so that what follows finds them.
void ResolveNewGameTutorials::Enter(SequenceSSM& machine) {
    if (!isTutorialMode) {
        Dimension& general = *Game::GameState->Get(DimensionName::General);
        TutorialHelper::MarkNewGameTutorialsAsCompleted(general);
        TutorialHelper::MarkOneShotTutorialAsCompleted(general, {interstitial});  // with which the third visit begins
    }
    machine.StateCompleted(*this);
}
