#pragma once
#include <optional>
#include <string>

#include "engine/base/date.h"
#include "engine/content/content.h"
#include "services/saved_games.h"

class CloudSavesSettings : public Asset {
public:
    float minSaveInterval = 40;  // seconds between two uploads
    FIELDS(minSaveInterval);
};

struct SaveMetadata {
    DateTime date;
    TimeSpan timePlayed{};
    bool holdsPayment = false;  // that nobody else remembers: it doesn't wait for the interval
};

// One copy of the save in the cloud. It moves bytes; which save to continue is for the game to decide.
namespace CloudSavesManager {
void Start();             // a new process, as it were
Task<bool> Initialize();  // signs in; whether the cloud can be used
const Reactive<bool>& IsReady();
// Uploads, unless the last one was too short ago or had more play time. One at a time: what comes meanwhile waits,
// and only the newest of it.
void Save(std::string bytes, SaveMetadata metadata);
Task<std::optional<std::string>> Load();  // none when there is none, or it can't be read
SavedGames& Service();
}  // namespace CloudSavesManager
