#include "app/saves/save_files.h"

#include "app/app.h"
#include "app/cycle/game_state.h"
#include "app/saves/patches.h"
#include "app/saves/versions.h"
#include "app/startup/application_state.h"
#include "app/time/time_values.h"
#include "core/ecs/core_components.h"
#include "core/serialization/binary_serializer.h"
#include "engine/base/log.h"

namespace fs = std::filesystem;

SaveMeta::SaveMeta(std::string bytes, fs::path path) : path(std::move(path)) {
    Ref<Entity> info = BinarySerializerRuntime::OpenBlob(bytes).Read<Ref<Entity>>();
    version = info->GetComponent<VersionComponent>()->AppVersion();
    saveDateTime = info->GetComponent<DateTimeComponent>()->dateTime;
    totalTimePlayed = info->GetComponent<TimeSpanComponent>()->timeSpan;
    if (IsCloud()) KeepBytes(std::move(bytes));
}

bool SaveMeta::IsBackup() const { return path.stem() == "backup"; }

SaveMeta::Data SaveMeta::ReadSaveData() const {
    auto fail = [](ProjectErrors code, std::string message, std::exception_ptr inner = {}) {
        return Data{nullptr, ProjectError{code, std::move(message), inner}};
    };
    if (onlyCopy.empty() && !fs::exists(path)) return fail(ProjectErrors::NoSaveAtPath, "Нет сейва в " + path.string());
    if (!App::VersionsController->IsCompatibleSaveVersion(version))
        return fail(ProjectErrors::IncompatibleSave, fmt::format("Current v{}; Save v{}", App::Version(), version));
    try {
        auto [info, gameState] = BinarySerializerRuntime::LoadFromBytes<Entity, GameState>(Bytes());
        Content::Only<PatchesConfig>()->PatchGameState(*gameState, version);
        return {gameState, {}};
    } catch (const std::exception& error) {
        return fail(ProjectErrors::SaveDeserializationException, error.what(), std::current_exception());
    }
}

fs::path SaveFiles::PathOf(std::string_view name) { return DataFolder() / "Saves" / fmt::format("{}.sve", name); }

std::string SaveFiles::GetBytes(const GameState& gameState, DateTime now, TimeSpan totalTimePlayed) {
    Ref<Entity> info = Make<Entity>();
    info->AddOrReplace(Make<TypeComponent>(TypeAlias::SaveController));
    App::ApplicationState->temp->AddEntity(info);
    info->AddInstanceComponent<InitializedComponent>();
    info->AddOrReplace(App::VersionsController->VersionComponent());
    info->AddInstanceComponent<DateTimeComponent>()->dateTime = now;
    info->AddInstanceComponent<TimeSpanComponent>()->timeSpan = totalTimePlayed;
    std::string bytes = BinarySerializerRuntime::GetBytes(*info, gameState);
    App::ApplicationState->temp->DestroyEntity(*info);
    return bytes;
}

bool SaveFiles::SetAside(const fs::path& file) {
    fs::path aside;
    if (!fs::exists(file)) return true;
    for (int number = 1; aside.empty() || fs::exists(aside); number++)
        aside = fmt::format("{}.{}.unreadable", file.string(), number);
    std::error_code failure;
    fs::rename(file, aside, failure);
    if (failure) Log::Warning("{} can't be read, nor moved aside: {}.", file.string(), failure.message());
    else Log::Warning("{} can't be read. It was kept as {}.", file.string(), aside.filename().string());
    return !failure;
}
