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
    void KeepBytes(std::string bytes) { onlyCopy = std::move(bytes); }      // for a save that is on no disk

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
    Data ReadSaveData();
    std::string Bytes() const;  // the save and nothing behind it

private:
    std::filesystem::path path;
    std::string onlyCopy;  // none when the file has it
    size_t behind = 0;     // bytes after its end, which one knows once it was read
    int32_t version = 0;
    DateTime saveDateTime;
    TimeSpan totalTimePlayed{};
};

namespace SaveFiles {
std::filesystem::path PathOf(std::string_view name);  // "autosave"
std::string GetBytes(const GameState& gameState, DateTime now, TimeSpan totalTimePlayed);

// A save ends with a checksum, which releases before 2.18 neither write nor look at.
std::string Sign(std::string_view content);
std::string_view ContentOf(std::string_view save);  // without it; throws for a damaged save
}  // namespace SaveFiles
