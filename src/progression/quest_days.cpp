#include "progression/quest_days.h"

#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "services/game_event.h"

void PeriodicQuestsOfflineController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    lastSeen = to->GetOrAddComponent<DateTimeComponent>();
    if (LastSeen() == DateTime()) lastSeen->dateTime = App::Time() - std::chrono::days(1);
}

void PeriodicQuestsOfflineController::Activate() {
    lastSeen->dateTime = std::min(LastSeen(), App::Time());  // the clock may have been ahead
    untilDeactivated.Clear();
    for (const auto& quests :
         {Game::GameInstanceController->DailyQuests(), Game::GameInstanceController->WeeklyQuests()}) {
        quests->Activate();
        untilDeactivated += quests->OnWindowEnded().Subscribe([this] { Activate(); });
    }
    lastSeen->dateTime = App::Time();  // now that both have counted this day
}

void PeriodicQuestsOfflineController::Deactivate() {
    untilDeactivated.Clear();
    Game::GameInstanceController->DailyQuests()->Deactivate();
    Game::GameInstanceController->WeeklyQuests()->Deactivate();
}

void PeriodicQuestsAnalyticsHandler::OnQuestStateUpdated(const Utilities::QuestsController& list,
                                                         const Utilities::IntQuestController& quest) const {
    if (quest.State().Value() != Quests::QuestState::RewardTaken) return;
    QelAnalytics::Log(GameEvent(ID, {{"quest_id", quest.Objective().analyticsID}, {"count", list.TakenAmount()}}));
}

std::vector<int> DailyQuestsItemSource::IntParams() const {
    return {Game::GameInstanceController->DailyQuests()->BattlePass().ClaimedAmount()};
}
std::vector<int> WeeklyQuestsItemSource::IntParams() const {
    return {Game::GameInstanceController->WeeklyQuests()->BattlePass().ClaimedAmount()};
}
