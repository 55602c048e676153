/*
 * Arms the conditions under which a lesson may begin. An Enable either calls InvokeOnTrigger at
 * once or leaves something behind that calls it later: a subscription or frame loop in waiting, a
 * timer, or a running sequence of steps. SetupTrigger and TriggersQueue build on other parts, so a
 * queue can hold a setup or another queue. Several triggers can fire while Enable is still
 * running, and the order of lines in TriggersQueue depends on that.
 */
#include "screens/scenario_triggers.h"

#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "app/time/time_system.h"
#include "engine/content/shared_part.h"
#include "engine/flow/loop.h"
#include "progression/tutorial.h"
#include "screens/scenario_steps.h"
#include "ui/player_hands.h"

void InGameTrigger::Enable(Entity&) {
    waiting += Game::GameInstanceController->SessionState()
                   .Filter([](SessionState state) { return state == SessionState::InGame; })
                   .Take(1)
                   .Subscribe([this] { InvokeOnTrigger(); });
}

void OnGameViewScreenTrigger::Enable(Entity&) {
    waiting += EveryFrames(1, [this] {
        if (!WaitForGameView::IsSeen() || !GameStatusBuilder::Default().BuildAsResult()) return;
        if (!PlayerHands::Instance()->AreFree() || !IsTime()) return;
        // Ends the polling before firing, or the next frame that meets the conditions would fire
        // again.
        waiting.Clear();
        InvokeOnTrigger();
    });
}

void SessionNumberTrigger::Enable(Entity&) {
    // Below the number nothing is subscribed, so this arming stays silent: with 2, a count of 1
    // passes by and a count of 2 fires.
    if (Game::GameInstanceController->SessionsCount() >= sessionNumber) InvokeOnTrigger();
}

void ScenarioCompletedTrigger::Enable(Entity&) {
    auto areOver = [this] { return Tutorial::Instance->AllCompleted(types); };
    // Asked first, because scenarios that are already over need not send another message.
    if (areOver()) return InvokeOnTrigger();
    waiting += Game::MessageBroker.Receive<ScenarioCompletedMessage>()
                   .Filter([areOver](const ScenarioCompletedMessage&) { return areOver(); })
                   .Take(1)
                   .Subscribe([this] { InvokeOnTrigger(); });
}

void AnyQuestCompletedTrigger::Enable(Entity&) {
    // There is no Take(1), so each matching reward fires again. Centers compare by their int
    // value.
    waiting += App::MessageBroker.Receive<RewardTakenMessage>().Subscribe([this](const RewardTakenMessage& message) {
        if (!message.isContract && message.centerType >= center) InvokeOnTrigger();
    });
}

void QuestCompletedTrigger::Enable(Entity&) {
    waiting += App::MessageBroker.Receive<RewardTakenMessage>().Subscribe([this](const RewardTakenMessage& message) {
        if (!message.isContract && message.centerType == center && message.contractIndex == contractIndex &&
            message.questsCompleted >= questNumber)
            InvokeOnTrigger();
    });
}

void ContractRewardTakenTrigger::Enable(Entity&) {
    // The filter stands before Take(1), so a quest's reward does not use up the single shot.
    waiting += Game::MessageBroker.Receive<RewardTakenMessage>()
                   .Filter([](const RewardTakenMessage& message) { return message.isContract; })
                   .Take(1)
                   .Subscribe([this] { InvokeOnTrigger(); });
}

void WaitTrigger::Enable(Entity&) {
    simpleTimer = Game::TimeSystem->AddTimer(double(time), [this](ITimer&) { InvokeOnTrigger(); });
}
void WaitTrigger::Cancel() {
    if (simpleTimer) simpleTimer->Cancel();
}

void SetupTrigger::Enable(Entity& activator) {
    ssm = SequenceSSM::Create(FreshSteps(steps),
                              {this,
                               [this](SequenceSSM& sequence) {
                                   // A sequence that reports back without being completed does not
                                   // fire.
                                   if (sequence.IsCompleted()) InvokeOnTrigger();
                               }},
                              Ref(activator));
    // The extra Ref keeps the sequence alive if Cancel empties ssm while Start is still running.
    Ref(ssm)->Start();
}
void SetupTrigger::Cancel() {
    if (ssm) std::exchange(ssm, {})->Cancel();
}

void TriggersQueue::Enable(Entity& to) {
    activator = to;
    next = 0;
    EnableNext();
}
void TriggersQueue::EnableNext() {
    // With two triggers this is reached at next 0, 1 and 2, and the last call fires; an empty
    // queue fires at once.
    if (next == triggers.size()) return InvokeOnTrigger();
    waiting.Clear();
    activeTrigger = CopyPart(*triggers[next++]);
    // Subscribed before Enable, since a trigger such as InstantTrigger fires inside it and would
    // go unheard.
    waiting += activeTrigger->OnTrigger().Take(1).Subscribe([this] { EnableNext(); });
    // Such a trigger re-enters EnableNext, which replaces activeTrigger; the extra Ref keeps the
    // old one alive until its Enable returns.
    Ref(activeTrigger)->Enable(*activator);
}
void TriggersQueue::Cancel() {
    // Cleared first, so that cancelling the active trigger cannot move the queue on.
    waiting.Clear();
    if (activeTrigger) std::exchange(activeTrigger, {})->Cancel();
}
