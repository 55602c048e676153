#pragma once
#include <optional>
#include <string>

#include "engine/base/date.h"
#include "services/stand_in.h"

// Stands in for the platform's saved games: named copies in the folder "Cloud" beside the saves, each with its play
// time and a description.
class SavedGames {
public:
    struct Copy {
        TimeSpan playedTime{};
        std::string description, bytes;
    };
    Task<bool> SignIn();
    Task<std::optional<Copy>> Open(std::string name);  // an empty copy when there is none; none when it failed
    Task<bool> Commit(std::string name, Copy copy);

    Answering signingIn, opening, committing;
};
