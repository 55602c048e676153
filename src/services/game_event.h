#pragma once
#include <variant>
#include <vector>

#include "services/analytics.h"

// Something that happened in the game, told in one line:
//   QelAnalytics::Log(GameEvent("daily_reward_taken", {{"day", 3}}));
//   QelAnalytics::Log(GameEvent::Bare("bank_opened", {{"price", 4.99}}));  // without the game's present state
struct GameEvent final : IAnalyticsEvent {
    struct Parameter {
        std::string name;
        std::variant<int, double, std::string> value;
    };
    explicit GameEvent(std::string id, std::vector<Parameter> parameters = {})
        : id(std::move(id)), parameters(std::move(parameters)) {}
    static GameEvent Bare(std::string id, std::vector<Parameter> parameters = {}) {
        GameEvent event(std::move(id), std::move(parameters));
        event.isBare = true;
        return event;
    }
    std::string ID() const override { return id; }
    void FillParameters(IEventParameters& to) const override;

private:
    std::string id;
    std::vector<Parameter> parameters;  // behind the global ones
    bool isBare = false;
};
