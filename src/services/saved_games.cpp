/*
 * Keeps named copies of a save as local files, in place of a cloud. Each call first awaits its own
 * Answering, which tests can make slow or failing; Commit then writes the format that Open reads.
 */
#include "services/saved_games.h"

#include <charconv>

#include "engine/base/log.h"
#include "engine/flow/task.h"
#include "engine/system/files.h"

// A file is one line of text, "play time in 100 ns, blank, description", and then the bytes.

namespace {
std::filesystem::path FileOf(const std::string& name) { return DataFolder() / "Cloud" / name; }
}  // namespace

Task<bool> SavedGames::SignIn() { return signingIn.Answer(); }

// Nothing at all means that the service failed; an empty copy, that none was stored.
Task<std::optional<SavedGames::Copy>> SavedGames::Open(std::string name) {
    bool works = co_await opening.Answer();
    if (!works) co_return std::nullopt;
    if (!std::filesystem::exists(FileOf(name))) co_return Copy();
    std::string file = ReadFile(FileOf(name));
    size_t blank = file.find(' '), line = file.find('\n');
    int64_t played = 0;
    auto [end, error] = std::from_chars(file.data(), file.data() + std::min(blank, file.size()), played);
    // A missing blank is caught by `blank > line`, as npos is the largest value. The bytes after
    // the line are still returned, with a play time of zero.
    if (line == file.npos || blank > line || error != std::errc() || played < 0) {
        Log::Warning("The cloud copy '{}' is damaged. The next upload replaces it.", name);
        co_return Copy{.bytes = line == file.npos ? "" : file.substr(line + 1)};
    }
    co_return Copy{TimeSpan(played), file.substr(blank + 1, line - blank - 1), file.substr(line + 1)};
}

Task<bool> SavedGames::Commit(std::string name, Copy copy) {
    bool works = co_await committing.Answer();
    if (!works) co_return false;
    // The description must hold no line break, or Open would count its rest among the bytes.
    std::string file = fmt::format("{} {}\n", copy.playedTime.count(), copy.description) + copy.bytes;
    std::future<void> writing = WriteFileMeanwhile(FileOf(name), std::move(file));
    auto isOver = [&] { return writing.wait_for(std::chrono::seconds(0)) != std::future_status::timeout; };
    co_await When(isOver);
    // Throws again whatever the writing threw.
    writing.get();
    co_return true;
}
