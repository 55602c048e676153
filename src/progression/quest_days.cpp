/*
 * Starts and stops the quests of the day and the week and the pass, and keeps the time at which
 * the player was last seen. Load listens for two signals that may unlock the quests and also tries
 * at once. Activate starts both lists and runs again when the window of either ends. The saved
 * time moves on only after both have started, because objectives compare it with today.
 */
#include "progression/quest_days.h"

#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "progression/scenario.h"
#include "progression/skinable_battle_pass.h"
#include "progression/tutorial_helper.h"
#include "services/game_event.h"
#include "world/center_controller.h"

void PeriodicQuestsOfflineController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    lastSeen = to->GetOrAddComponent<DateTimeComponent>();
    // Without a saved time yesterday is taken, so that the very first day counts as a new one.
    if (LastSeen() == DateTime()) lastSeen->dateTime = App::Time() - std::chrono::days(1);
}

void PeriodicQuestsOfflineController::Load() {
    auto activate = [this] {
        if (TutorialHelper::IsPeriodicQuestsUnlocked()) Activate();
    };
    lessonsEnd = Game::MessageBroker.Receive<ScenarioCompletedMessage>().Subscribe(activate);
    eventsBegin = TutorialHelper::OnEventsStuffUnlocked().Subscribe(activate);
    activate();
    Game::GameInstanceController->BattlePass()->Activate();
}

void PeriodicQuestsOfflineController::Activate() {
    lastSeen->dateTime = std::min(LastSeen(), App::Time());  // the clock may have been ahead
    // Activate may run many times; without this, the end of one window would be heard once for
    // each run.
    windowsEnd.Clear();
    for (const auto& quests :
         {Game::GameInstanceController->DailyQuests(), Game::GameInstanceController->WeeklyQuests()}) {
        quests->Activate();
        windowsEnd += quests->OnWindowEnded().Subscribe([this] {
            Game::GameInstanceController->BattlePass()->Activate();  // one may begin today
            Activate();
        });
    }
    lastSeen->dateTime = App::Time();  // now that both have counted this day
}

void PeriodicQuestsOfflineController::Unload() {
    // These end first, so that no signal starts the quests again after they are stopped.
    lessonsEnd.End();
    eventsBegin.End();
    windowsEnd.Clear();
    Game::GameInstanceController->DailyQuests()->Deactivate();
    Game::GameInstanceController->WeeklyQuests()->Deactivate();
    Game::GameInstanceController->BattlePass()->Deactivate();
}

void PeriodicQuestsAnalyticsHandler::OnQuestStateUpdated(const Utilities::QuestsController& list,
                                                         const Utilities::IntQuestController& quest) const {
    // The state already reads as taken here, so the count below includes this quest.
    if (quest.State().Value() != Quests::QuestState::RewardTaken) return;
    QelAnalytics::Log(
        GameEvent::Bare(ID, {{"quest_id", quest.Objective().analyticsID}, {"count", list.TakenAmount()}}));
}

std::vector<int> DailyQuestsItemSource::IntParams() const {
    return {Game::GameInstanceController->DailyQuests()->BattlePass().ClaimedAmount()};
}
std::vector<int> WeeklyQuestsItemSource::IntParams() const {
    return {Game::GameInstanceController->WeeklyQuests()->BattlePass().ClaimedAmount()};
}
