/*
 * Uploads saves one at a time and reads the cloud copy back. Save drops what is not due, then
 * either starts the sending loop or parks the bytes while an upload runs. The loop sends, notes
 * the date and play time of what got through, and goes on with the parked save. Saving and loading
 * do nothing until the sign-in has worked, and Start replaces the whole state.
 */
#include "services/cloud_saves.h"

#include "core/library/services_registry.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"

namespace {
const std::string fileName = "PGSAutosave";

struct Upload {
    std::string bytes;
    SaveMetadata metadata;
};

struct Cloud {
    SavedGames service;
    Reactive<bool> ready{false};
    TimeSpan saveInterval{};
    TimeSpan cloudSavePlaytime{};  // of the last upload of this run
    DateTime lastCloudSave{};
    std::optional<Upload> running, waiting;
    bool hasFailed = false;  // and it was told
};
std::unique_ptr<Cloud> cloud = std::make_unique<Cloud>();

// "12/22/2026 20:15:00"
std::string Describe(DateTime date) {
    DateParts parts = PartsOf(date);
    return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", parts.month, parts.day, parts.year, parts.hour,
                       parts.minute, parts.second);
}

Task<bool> Send(Upload upload) {
    std::optional<SavedGames::Copy> there = co_await cloud->service.Open(fileName);
    // A copy with more play time is never replaced: 3 hours there against 2 here ends with false.
    // Equal times are overwritten.
    if (!there || there->playedTime > upload.metadata.timePlayed) co_return false;
    SavedGames::Copy copy{upload.metadata.timePlayed, Describe(upload.metadata.date), std::move(upload.bytes)};
    co_return co_await cloud->service.Commit(fileName, std::move(copy));
}

bool IsDue(const SaveMetadata& save) {
    if (save.timePlayed < cloud->cloudSavePlaytime) return false;
    // A payment skips the interval but not the play time check above.
    if (save.holdsPayment) return true;
    // The clock may have been ahead at the last upload.
    return save.date < cloud->lastCloudSave || save.date - cloud->lastCloudSave >= cloud->saveInterval;
}

Task<> SendAll() {
    // The running upload stays set during the wait below, which makes Save park new bytes instead
    // of starting a second loop.
    while (cloud->running) {
        SaveMetadata sent = cloud->running->metadata;
        bool done = false;
        try {
            done = co_await Send(*cloud->running);
        } catch (const std::exception& error) {  // the next one tries again
            // Warns once for a row of failures; a success lets the next failure warn again.
            if (!std::exchange(cloud->hasFailed, true))
                Log::Warning("The save did not reach the cloud: {}", error.what());
        }
        // After a failure or a refusal the old date and play time stay, so the next save is not
        // held back by an upload that did not arrive.
        if (done) {
            cloud->hasFailed = false;
            cloud->cloudSavePlaytime = sent.timePlayed;
            cloud->lastCloudSave = sent.date;
        }
        cloud->running = std::exchange(cloud->waiting, {});
        // The parked save was due when it came, but the upload just finished may have changed
        // that. Dated 10 seconds after the one sent, it is dropped under an interval of 40, unless
        // it holds a payment.
        if (cloud->running && !IsDue(cloud->running->metadata)) cloud->running.reset();
    }
}
}  // namespace

void CloudSavesManager::Start() { cloud = std::make_unique<Cloud>(); }

Task<bool> CloudSavesManager::Initialize() {
    auto settings = Utilities::ServicesRegistry::Get<CloudSavesSettings>();
    cloud->saveInterval = Seconds(settings ? settings->minSaveInterval : CloudSavesSettings().minSaveInterval);
    // Calling again after a successful sign-in does not repeat it; after a failed one it tries
    // anew.
    if (!cloud->ready.Value()) cloud->ready = co_await cloud->service.SignIn();
    co_return cloud->ready.Value();
}

const Reactive<bool>& CloudSavesManager::IsReady() { return cloud->ready; }

void CloudSavesManager::Save(std::string bytes, SaveMetadata metadata) {
    if (!cloud->ready.Value() || !IsDue(metadata)) return;
    if (cloud->running) {
        // The newer save replaces the parked one but inherits its payment mark, or the replaced
        // save's right to skip the interval would be lost.
        metadata.holdsPayment |= cloud->waiting && cloud->waiting->metadata.holdsPayment;
        cloud->waiting = Upload{std::move(bytes), metadata};
        return;
    }
    // Set before the loop starts, because the loop ends at once when nothing is running.
    cloud->running = Upload{std::move(bytes), metadata};
    SendAll().Forget();
}

Task<std::optional<std::string>> CloudSavesManager::Load() {
    if (!cloud->ready.Value()) co_return std::nullopt;
    try {
        std::optional<SavedGames::Copy> there = co_await cloud->service.Open(fileName);
        // A copy without bytes counts as none.
        if (there && !there->bytes.empty()) co_return std::move(there->bytes);
    } catch (const std::exception& error) {
        Log::Warning("The cloud copy can't be read: {}", error.what());
    }
    co_return std::nullopt;
}

SavedGames& CloudSavesManager::Service() { return cloud->service; }
