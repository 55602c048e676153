/*
 * Defines how a save is laid out and reads it back: an info entity, the game state, then a mark
 * and a checksum. `GetBytes` writes all of it. `SaveMeta` reads just the info when it is made, and
 * the game in `ReadSaveData`, which also finds out how many bytes follow the game, for `Bytes` to
 * cut off. Every reading goes through `ContentOf`, which checks the sum first.
 */
#include "app/saves/save_files.h"

#include "app/app.h"
#include "app/cycle/game_state.h"
#include "app/saves/application_state.h"
#include "app/saves/patches.h"
#include "app/saves/versions.h"
#include "app/time/time_values.h"
#include "core/ecs/core_components.h"
#include "core/serialization/binary_serializer.h"
#include "engine/base/log.h"
#include "engine/system/files.h"

namespace fs = std::filesystem;

SaveMeta::SaveMeta(std::string bytes, fs::path path) : path(std::move(path)) {
    std::string_view content = SaveFiles::ContentOf(bytes);
    Ref<Entity> info = BinarySerializerRuntime::OpenBlob(content).Read<Ref<Entity>>();
    version = info->GetComponent<VersionComponent>()->AppVersion();
    // Equal sizes mean that no mark was found. That is normal for old releases, but from `People`
    // on it means that the end is lost.
    if (version >= ProjectVersion::People && content.size() == bytes.size())
        throw SerializationError("The save is damaged: its checksum is missing.");
    saveDateTime = info->GetComponent<DateTimeComponent>()->dateTime;
    totalTimePlayed = info->GetComponent<TimeSpanComponent>()->timeSpan;
    // Moved only now, because `content` points into these bytes until the info is read.
    if (IsCloud()) KeepBytes(std::move(bytes));
}

bool SaveMeta::IsBackup() const { return path.stem() == "backup"; }

std::string SaveMeta::Bytes() const {
    std::string bytes = onlyCopy.empty() ? ReadFile(path) : onlyCopy;
    std::string_view content = SaveFiles::ContentOf(bytes);  // of the file as it is now: it may have grown meanwhile
    // Cuts off what follows the game and signs the rest anew: of 1000 bytes with 40 behind, 960
    // stay. Before `ReadSaveData` has run, `behind` is 0 and nothing is cut. The `min` keeps the
    // subtraction from wrapping when the file has shrunk.
    return SaveFiles::Sign(content.substr(0, content.size() - std::min(behind, content.size())));
}

SaveMeta::Data SaveMeta::ReadSaveData() {
    auto fail = [](ProjectErrors code, std::string message, std::exception_ptr inner = {}) {
        return Data{nullptr, ProjectError{code, std::move(message), inner}};
    };
    if (onlyCopy.empty() && !fs::exists(path)) return fail(ProjectErrors::NoSaveAtPath, "Нет сейва в " + path.string());
    if (!App::VersionsController->IsCompatibleSaveVersion(version))
        return fail(ProjectErrors::IncompatibleSave, fmt::format("Current v{}; Save v{}", App::Version(), version));
    Ref<GameState> gameState;
    bool isWhole = false;
    try {
        std::string bytes = onlyCopy.empty() ? ReadFile(path) : onlyCopy;
        std::string_view content = SaveFiles::ContentOf(bytes);
        // Shorter content means that there was a checksum and it matched.
        isWhole = content.size() < bytes.size();
        BinaryReader reader = BinarySerializerRuntime::OpenBlob(content);
        // The info comes first in the stream and has to be read past to reach the game.
        reader.Read<Ref<Entity>>();
        gameState = reader.Read<Ref<GameState>>();
        behind = reader.Left();
    } catch (const std::exception& error) {
        // When the bytes are what was written, the mistake is the program's.
        ProjectErrors code = isWhole ? ProjectErrors::Unknown : ProjectErrors::SaveDeserializationException;
        return fail(code, error.what(), std::current_exception());
    }
    // Outside the `try`: what a patch throws goes to the caller and doesn't become an `error`.
    if (version < App::Version()) Content::Only<PatchesConfig>()->PatchGameState(*gameState, version);
    return {gameState, {}};
}

fs::path SaveFiles::PathOf(std::string_view name) { return DataFolder() / "Saves" / fmt::format("{}.sve", name); }

std::string SaveFiles::GetBytes(const GameState& gameState, DateTime now, TimeSpan totalTimePlayed) {
    Ref<Entity> info = Make<Entity>();
    info->AddOrReplace(Make<TypeComponent>(TypeAlias::SaveController));
    App::ApplicationState->temp->AddEntity(info);
    info->AddInstanceComponent<InitializedComponent>();
    // The constructor of `SaveMeta` takes version, date and time played from this entity without
    // checking, so none may be left out.
    info->AddOrReplace(App::VersionsController->VersionComponent());
    info->AddInstanceComponent<DateTimeComponent>()->dateTime = now;
    info->AddInstanceComponent<TimeSpanComponent>()->timeSpan = totalTimePlayed;
    std::string bytes = BinarySerializerRuntime::GetBytes(*info, gameState);
    App::ApplicationState->temp->DestroyEntity(*info);
    return Sign(bytes);
}

static constexpr std::string_view checksumMark = "checksum";

// FNV-1a: a single changed bit always changes the result.
static uint64_t ChecksumOf(std::string_view bytes) {
    // Unsigned on purpose: a signed byte above 127 would change the upper bits, too, and give
    // another sum.
    uint64_t sum = 0xcbf29ce484222325;
    for (unsigned char byte : bytes) sum = (sum ^ byte) * 0x100000001b3;
    return sum;
}

std::string SaveFiles::Sign(std::string_view content) {
    BinaryWriter writer;
    writer.WriteBytes(content.data(), content.size());
    writer.WriteBytes(checksumMark.data(), checksumMark.size());
    writer.Write(ChecksumOf(content));
    return std::move(writer.bytes);
}

// The result points into `save`, which has to outlive it.
std::string_view SaveFiles::ContentOf(std::string_view save) {
    // The last mark counts, since the game itself may contain the word.
    size_t end = save.rfind(checksumMark);
    if (end == save.npos) return save;
    std::string_view content = save.substr(0, end);
    if (BinaryReader(save.substr(end + checksumMark.size())).Read<uint64_t>() != ChecksumOf(content))
        throw SerializationError("The save is damaged: its checksum is another.");
    return content;
}
