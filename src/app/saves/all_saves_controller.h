#pragma once
#include <set>

#include "app/saves/save_files.h"
#include "engine/flow/task.h"

// Knows the saves there are, which one to continue, and writes new ones.
class AllSavesController : public Object {
public:
    AllSavesController();

    // The one that was played the longest, this machine's when equal; without any the backup; or none.
    Ref<SaveMeta> PreferredAutoSave() const;
    Ref<SaveMeta> GetNextPrioritySave(const SaveMeta& failed) const;  // what to try after it, or none
    const Ref<SaveMeta>& CloudSave() const { return cloudSave; }
    Task<> ResolveCloudSave();  // asks the cloud for its copy

    void CreateAutoSave(bool createCloudSave);    // of the running game; throws, and keeps the old file
    void SaveToBackup(const SaveMeta& loaded);    // a file that has proved to be whole
    void KeepUnreadable(const SaveMeta& failed);  // its file is moved aside before anything is written there

private:
    Ref<SaveMeta> ReadHead(std::string_view name);
    Ref<SaveMeta> Write(std::string_view name, const std::string& bytes);
    Ref<SaveMeta> autoSave, backupSave, cloudSave;
    std::set<std::filesystem::path> unreadable;
};
