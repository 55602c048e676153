#pragma once
#include <set>

#include "app/saves/save_files.h"
#include "engine/flow/task.h"

struct SaveMetadata;

// Knows the saves there are, which one to continue, and writes new ones.
class AllSavesController : public Object {
public:
    AllSavesController();

    // The one that was played the longest, this machine's when equal or chosen; without any the backup; or none. A
    // cloud copy of a newer release waits there until this one is updated.
    Ref<SaveMeta> PreferredAutoSave() const;
    Ref<SaveMeta> GetNextPrioritySave(const SaveMeta& failed) const;  // what to try after it, or none
    const Ref<SaveMeta>& AutoSave() const { return autoSave; }
    const Ref<SaveMeta>& CloudSave() const { return cloudSave; }
    // The player goes on with this machine's game. The copy stays in the cloud, and is preferred again once it was
    // played on elsewhere.
    void LeaveCloudSave();
    bool IsCloudSaveLeft() const;
    Task<> ResolveCloudSave();  // asks the cloud for its copy

    // Of the running game. Throws when it can't be written: then the old file stays, and this process alone knows the
    // new save.
    void CreateAutoSave(bool createCloudSave);
    void Flush();  // waits until the disk has it, too

    void SaveToBackup(const SaveMeta& loaded);  // one that has proved to be whole
    // The last save holds what was just paid for, and whoever sold it forgets the payment now. So no copy may count
    // later that doesn't hold it.
    void KeepPayment();

    // A file that can't be read is moved aside before anything is written in its place, at the latest by a new game.
    void KeepUnreadable(const SaveMeta& failed);
    void SetUnreadableAside();
    bool HasUnreadable() const { return !unreadable.empty(); }

private:
    Ref<SaveMeta> ReadableCloudSave() const;
    std::vector<Ref<SaveMeta>> InOrder() const;  // to be tried one after the other
    Ref<SaveMeta> ReadHead(std::string_view name);
    Ref<SaveMeta> Write(std::string_view name, const std::string& bytes);
    void Upload(std::string bytes, const SaveMetadata& metadata);
    Ref<SaveMeta> autoSave, backupSave, cloudSave;
    std::set<std::filesystem::path> unreadable;
};
