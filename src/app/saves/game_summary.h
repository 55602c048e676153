#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/base/date.h"
#include "world/center_type.h"

class Entity;
class SaveMeta;

// What a player knows a game by.
struct GameSummary {
    std::string id;
    CenterType hospital{};  // the farthest that he has reached
    int gems = 0;
    TimeSpan played{};
    DateTime lastPlayed;
    static std::optional<GameSummary> Of(SaveMeta& save);  // none when it can't be read
    static GameSummary OfRunningGame();
    std::string Text() const;

private:
    GameSummary(const Entity& game, TimeSpan played, DateTime lastPlayed);
};

// Two games, and only one can go on: the player says which.
struct SaveChoice {
    std::string here, inCloud;  // what each holds
    std::function<void()> onHere, onCloud;
    void Ask() const;  // waits for its turn, also above the loading screen. What was asked before no longer counts
};
