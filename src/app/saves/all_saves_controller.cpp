/*
 * Keeps up to three copies of a game (autosave, backup, cloud), ranks them for loading and writes
 * new ones. The constructor reads the two files, while the cloud copy joins only after
 * ResolveCloudSave. InOrder holds the ranking that PreferredAutoSave and GetNextPrioritySave
 * share. Both files are written through Write, which looks into the set of unreadable paths and
 * moves such a file aside before it puts a new one there.
 */
#include "app/saves/all_saves_controller.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_state.h"
#include "app/game.h"
#include "app/saves/game_summary.h"
#include "app/saves/versions.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "services/cloud_saves.h"
#include "services/firebase.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

static constexpr const char *autoSaveName = "autosave", *backupSaveName = "backup", *leftCloudSave = "LeftCloudSave";

AllSavesController::AllSavesController() {
    RemoveUnfinishedFiles();
    autoSave = ReadHead(autoSaveName);
    backupSave = ReadHead(backupSaveName);
}

Ref<SaveMeta> AllSavesController::ReadHead(std::string_view name) {
    std::filesystem::path path = SaveFiles::PathOf(name);
    if (!std::filesystem::exists(path)) return nullptr;
    try {
        Ref<SaveMeta> save = Make<SaveMeta>(ReadFile(path), path);
        // A save of an incompatible version is still returned and ranked, but its path is marked,
        // so Write won't simply replace it.
        if (!App::VersionsController->IsCompatibleSaveVersion(save->Version())) unreadable.insert(path);
        return save;
    } catch (const std::exception&) {
        FirebaseManager::HandleException(
            std::current_exception(),
            fmt::format("Не удается загрузить данные о сейве {}, возможно несовместимая версия", path.string()));
        unreadable.insert(path);
        return nullptr;
    }
}

Ref<SaveMeta> AllSavesController::ReadableCloudSave() const {
    return cloudSave && App::VersionsController->IsCompatibleSaveVersion(cloudSave->Version()) ? cloudSave : nullptr;
}

static bool AreOfOneGame(SaveMeta& one, SaveMeta& other) {
    std::optional<GameSummary> first = GameSummary::Of(one), second = GameSummary::Of(other);
    return first && second && first->id == second->id;
}

std::vector<Ref<SaveMeta>> AllSavesController::InOrder() const {
    auto isLonger = [](const SaveMeta& one, const SaveMeta& other) {
        return one.TotalTimePlayed() > other.TotalTimePlayed();
    };
    std::vector<Ref<SaveMeta>> saves;
    if (autoSave) saves.push_back(autoSave);
    if (Ref<SaveMeta> cloud = ReadableCloudSave()) {
        // Only a strictly longer cloud copy goes before the autosave: 7 hours against 5 does, 5
        // against 5 does not.
        bool goesFirst = autoSave && !IsCloudSaveLeft() && isLonger(*cloud, *autoSave);
        saves.insert(goesFirst ? saves.begin() : saves.end(), cloud);
    }
    if (!backupSave) return saves;
    // Beside a damaged save it may hold a purchase that the cloud has yet to hear of; or it is of a game before this.
    auto isNewer = [&](SaveMeta& cloud) {
        return HasUnreadable() && isLonger(*backupSave, cloud) && AreOfOneGame(*backupSave, cloud);
    };
    // The backup can pass only a cloud copy that stands last. With no autosave because its file is
    // damaged, the cloud at 4 hours and the backup at 5 hours of the same game, the order is
    // backup, cloud. When the cloud copy already leads the autosave, the backup stays at the end.
    bool goesFirst = !saves.empty() && saves.back()->IsCloud() && (IsCloudSaveLeft() || isNewer(*saves.back()));
    saves.insert(goesFirst ? saves.end() - 1 : saves.end(), backupSave);
    return saves;
}

Ref<SaveMeta> AllSavesController::PreferredAutoSave() const {
    std::vector<Ref<SaveMeta>> saves = InOrder();
    // An empty list means that the cloud copy is absent or of an incompatible version, for a
    // readable one would be listed.
    return saves.empty() ? cloudSave : saves.front();
}

Ref<SaveMeta> AllSavesController::GetNextPrioritySave(const SaveMeta& failed) const {
    std::vector<Ref<SaveMeta>> saves = InOrder();
    // Compared by path, not by object, as writing wraps the same file in a new SaveMeta. A save
    // that is not listed has no next.
    auto next = std::ranges::find(saves, failed.Path(), [](const Ref<SaveMeta>& one) { return one->Path(); });
    return next == saves.end() || ++next == saves.end() ? nullptr : *next;
}

static std::string MomentOf(const SaveMeta& save) {
    return std::to_string(save.SaveDateTime().time_since_epoch().count());
}
// Needs a cloud copy. Its save time serves as the mark, so a copy saved at another time no longer
// matches.
void AllSavesController::LeaveCloudSave() { SetPreference(leftCloudSave, MomentOf(*cloudSave)); }
bool AllSavesController::IsCloudSaveLeft() const {
    return cloudSave && Preference<std::string>(leftCloudSave) == MomentOf(*cloudSave);
}

Task<> AllSavesController::ResolveCloudSave() {
    std::optional<std::string> bytes = co_await CloudSavesManager::Load();
    if (!bytes) co_return;
    try {
        cloudSave = Make<SaveMeta>(std::move(*bytes));
    } catch (const std::exception&) {
        FirebaseManager::HandleException(std::current_exception(), "The copy in the cloud is no save");
    }
}

void AllSavesController::CreateAutoSave(bool createCloudSave) {
    DateTime now = App::Time();
    if (Game::CurrentCenter)
        Game::CurrentCenter->OfflineController()->SetLastSeen(GameCycleController::PlayerWasHere());
    TimeSpan played = Game::GameInstanceController->TotalTimePlayed();
    std::string bytes = SaveFiles::GetBytes(*Game::GameState, now, played);
    auto upload = [&] {
        if (createCloudSave) Upload(bytes, {now, played});
    };

    // Set before the write: if that throws, the second assignment is skipped and autoSave stays
    // the new save, with its bytes in memory.
    autoSave = Make<SaveMeta>(bytes, SaveFiles::PathOf(autoSaveName));
    autoSave->KeepBytes(bytes);
    try {
        autoSave = Write(autoSaveName, bytes);  // first: a kill in between would leave the cloud ahead of this machine
    } catch (const std::exception&) {
        // The cloud can get the save even when the disk refused it, and the caller still learns of
        // the failure.
        upload();
        throw;
    }
    upload();
}

void AllSavesController::Upload(std::string bytes, const SaveMetadata& metadata) {
    bool cloudIsNewer = cloudSave && !App::VersionsController->IsCompatibleSaveVersion(cloudSave->Version());
    if (!cloudIsNewer) CloudSavesManager::Save(std::move(bytes), metadata);
}

void AllSavesController::Flush() { FlushFile(autoSave->Path()); }

void AllSavesController::KeepPayment() {
    Flush();  // before the backup is replaced: a power cut could tear both
    SaveToBackup(*autoSave);
    FlushFile(backupSave->Path());
    Upload(autoSave->Bytes(), {autoSave->SaveDateTime(), autoSave->TotalTimePlayed(), true});
}

void AllSavesController::SaveToBackup(const SaveMeta& loaded) {
    // The loaded save may be the backup itself; still marked, it would be moved aside by Write.
    unreadable.erase(loaded.Path());  // an earlier attempt failed for another reason
    backupSave = Write(backupSaveName, loaded.Bytes());
}

void AllSavesController::KeepUnreadable(const SaveMeta& failed) {
    if (!failed.IsCloud()) unreadable.insert(failed.Path());
}

// Paths that could not be moved stay marked, so Write tries again.
void AllSavesController::SetUnreadableAside() { std::erase_if(unreadable, SetAside); }

Ref<SaveMeta> AllSavesController::Write(std::string_view name, const std::string& bytes) {
    std::filesystem::path path = SaveFiles::PathOf(name);
    // Only a marked file is moved, and if that fails the write is given up. Afterwards the mark
    // goes, so the next write replaces the file directly.
    if (unreadable.contains(path) && !SetAside(path))
        throw Error("{} was not written: what is there can't be read, and was not lost by it.", path.string());
    unreadable.erase(path);
    WriteFileQuickly(path, bytes);
    return Make<SaveMeta>(bytes, path);
}
