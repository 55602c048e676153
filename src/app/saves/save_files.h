#pragma once
#include <filesystem>
#include <optional>

#include "core/state_machines/project_error.h"
#include "engine/base/date.h"
#include "engine/base/object.h"

class GameState;

// One game that can be continued: a file, or the copy in the cloud. Only its head is read before it is loaded.
class SaveMeta : public Object {
public:
    explicit SaveMeta(std::string bytes, std::filesystem::path path = {});  // throws when they are no save

    int32_t Version() const { return version; }  // of the program that wrote it
    DateTime SaveDateTime() const { return saveDateTime; }
    TimeSpan TotalTimePlayed() const { return totalTimePlayed; }
    bool IsCloud() const { return path.empty(); }
    bool IsBackup() const;
    const std::filesystem::path& Path() const { return path; }

    struct Data {
        Ref<::GameState> gameState;
        std::optional<ProjectError> error;  // why there is none
    };
    Data ReadSaveData() const;

private:
    std::filesystem::path path;
    std::string cloudBytes;
    int32_t version = 0;
    DateTime saveDateTime;
    TimeSpan totalTimePlayed{};
};

namespace SaveFiles {
std::filesystem::path PathOf(std::string_view name);  // "autosave"
std::string GetBytes(const GameState& gameState, DateTime now, TimeSpan totalTimePlayed);
void SetAside(const std::filesystem::path& file);  // a file that can't be read: out of the way, but never lost
}  // namespace SaveFiles
