#pragma once
#include <functional>
#include <vector>

#include "app/cycle/game_instance.h"
#include "engine/flow/task.h"

// Whether something may pop up now. Everything that does so by itself asks this first:
//   if (GameStatusBuilder::Default().AddCondition(HasOffer).BuildAsResult()) ...
//   co_await GameStatusBuilder::Default().BuildAsTask(token);
class GameStatusBuilder {
public:
    static GameStatusBuilder Default() { return GameStatusBuilder(SessionState::InGame); }
    static GameStatusBuilder Custom(SessionState anyOf) { return GameStatusBuilder(anyOf); }
    GameStatusBuilder& IgnoreTutorial() { return noActiveTutorial = false, *this; }  // also in a lesson
    GameStatusBuilder& IgnoreUiManager() { return uiManagerReady = false, *this; }   // also beside other screens
    GameStatusBuilder& NoOutbreak() { return noOutbreak = true, *this; }             // not while patients fight
    GameStatusBuilder& AddCondition(std::function<bool()> condition);

    bool BuildAsResult() const;
    Task<> BuildAsTask(CancelToken cancel = {}) const;  // until it may

private:
    explicit GameStatusBuilder(SessionState sessionState) : sessionState(sessionState) {}
    SessionState sessionState;
    bool noActiveTutorial = true, uiManagerReady = true, noOutbreak = false;
    std::vector<std::function<bool()>> conditions;
};
