/*
 * Keeps a countdown of undisturbed play and a clock since the last touch, from which others learn
 * whether they may interrupt the player. Events such as regained focus, a finished lesson or a
 * closed screen raise the countdown or reset the time since the last request. The update lowers it
 * while the game status allows, and the queries only read.
 */
#include "app/calm.h"

#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "engine/flow/loop.h"
#include "engine/input/input.h"
#include "progression/scenario.h"

void Calm::OnAwake() {
    SingletonBehaviour::OnAwake();
    untilDestroyed += Loop::OnFocus().Subscribe([this] { LeaveAlone(minutesOfPlay); });
    untilDestroyed +=
        App::MessageBroker.Receive<ScenarioCompletedMessage>().Subscribe([this] { LeaveAlone(minutesAfterLesson); });
    untilDestroyed += Owner().Get<UiManager>()->OnAfterHide().Subscribe([this](const Ref<UIElement>& element) {
        const auto& how = *element->Owner().Get<UiManagerShowHideNotifier>();
        if (how.info.wants) HasAsked();
        else if (how.cameByItself) sinceAsked = 0;  // no lesson on its heels
    });
}

void Calm::OnUpdate(float seconds) {
    isTouched = (isTouched || Input::PointerDown()) && !Input::PointerUp();
    // The check for release also catches a tap that starts and ends within one frame, where
    // isTouched is already false again.
    sinceTouch = isTouched || Input::PointerUp() ? 0 : sinceTouch + seconds;
    sinceAsked += seconds;
    bool isInGame = Game::GameInstanceController && Game::GameInstanceController->IsInGame();
    if (isInGame && !wasInGame) LeaveAlone(minutesOfPlay);
    if (GameStatusBuilder::Default().BuildAsResult()) secondsLeft -= seconds;  // nobody plays while he reads or learns
    wasInGame = isInGame;
}

// Waits do not add up, the longer one holds: with 300 seconds left, 3 minutes change nothing; with
// 100 left they make it 180.
void Calm::LeaveAlone(float minutes) { secondsLeft = std::max(secondsLeft, minutes * 60); }

bool Calm::IsTime() const {
    return secondsLeft <= 0 && TotalSeconds(Game::GameInstanceController->TotalTimePlayed()) >= firstMinutes * 60;
}

bool Calm::AreHandsFree() const {
    return !UiManager::Instance()->IsInRoom() && !isTouched && sinceTouch >= secondsOfRest;
}
