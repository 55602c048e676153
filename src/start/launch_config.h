#pragma once
#include <optional>
#include <span>
#include <string>

#include "start/unseen_play.h"

// How a developer starts the program; `./play --help` lists it. Prepared games live in a folder of their own, so that
// no player's hospital is touched.
class LaunchConfig {
public:
    static std::optional<LaunchConfig> Read(std::span<char*> arguments);  // none: there is nothing to start
    void PrepareDataFolder() const;                                       // once it is ours alone
    void Start() const;                                                   // the game, or what is asked for instead
    void Run() const;                                                     // until somebody leaves

    bool IsSeen() const { return hours == 0 && taps == 0; }

private:
    std::string preset, autopilot, exhibit, save;  // the last: its bytes
    int hours = 0, taps = 0;                       // to play unseen, as fast as it goes
    Visits visits;                                 // within these hours
    bool isNew = false;
    bool withLessons = true;  // if the game is a new one
    bool showFps = false, showTimeScaler = false, showTools = false;
};
