/*
 * Collects what must hold before something may be shown, and checks it at once or, as a task,
 * until all of it holds.
 */
#include "app/cycle/game_status_builder.h"

#include <algorithm>

#include "agents/outbreak.h"
#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/game.h"
#include "progression/tutorial.h"
#include "ui/ui_manager.h"

GameStatusBuilder& GameStatusBuilder::AddCondition(std::function<bool()> condition) {
    conditions.push_back(std::move(condition));
    return *this;
}

// The session is checked first, so the added conditions run only while a game instance exists, in
// the order they were added and until one fails. Without any, all_of is true.
bool GameStatusBuilder::BuildAsResult() const {
    if (!App::GameCycleController || App::GameCycleController->State() != GameCycleState::SessionActive) return false;
    if (!Game::GameInstanceController || !Any(Game::GameInstanceController->SessionState().Value() & sessionState))
        return false;
    if (noActiveTutorial && Tutorial::Instance && Tutorial::Instance->IsAnyScenarioActive()) return false;
    if (uiManagerReady && !UiManager::Instance()->IsNothingRead()) return false;
    if (noOutbreak && OutbreakController::IsOutbreakHere()) return false;
    return std::ranges::all_of(conditions, [](const auto& condition) { return condition(); });
}

Task<> GameStatusBuilder::BuildAsTask(CancelToken cancel) const {
    // Copies the builder, which is often a temporary that is gone before the task ends.
    return When([status = *this] { return status.BuildAsResult(); }, cancel);
}
