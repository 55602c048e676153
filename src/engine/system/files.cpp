/*
 * Finds the player's data folder, claims it for one process, and reads and replaces whole files in
 * it. A write goes to a temporary file beside the target, which is then renamed over it, so a
 * reader meets the old bytes or the new ones. The variants differ in when they wait for the disk:
 * before they return, a second later, or on another thread. One switch, `survivesPowerCut`, turns
 * all of that flushing off and has to be set before the writes it shall affect.
 */
#include "engine/system/files.h"

#include <cerrno>
#include <charconv>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/base/error.h"
#include "engine/base/log.h"

namespace fs = std::filesystem;

namespace {

// By the XDG rules a relative XDG_DATA_HOME is ignored, so HOME decides then.
fs::path OwnFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && fs::path(data).is_absolute()) return fs::path(data) / "wardkeeper";
    const char* home = std::getenv("HOME");
    if (!home || !*home) throw Error("There is no place for saved games. Set HOME or XDG_DATA_HOME to a folder.");
    return fs::path(home) / ".local/share/wardkeeper";
}

// The environment is asked once, at the first call. Later changes to HOME have no effect, only
// `SetDataFolder` has.
fs::path& Folder() {
    static fs::path folder = OwnFolder();
    return folder;
}

bool survivesPowerCut = true;

// An open file that is closed on every way out.
class File {
public:
    File(const fs::path& path, int flags) : handle(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~File() { Close(); }
    File(const File&) = delete;
    bool IsOpen() const { return handle >= 0; }
    // The system may take fewer bytes than offered, so this goes on with the rest. A signal only
    // repeats the attempt; a count of 0 is a failure, or the loop might never end.
    bool Write(std::string_view bytes) {
        while (!bytes.empty()) {
            ssize_t count = write(handle, bytes.data(), bytes.size());
            if (count < 0 && errno == EINTR) continue;
            if (count <= 0) return false;
            bytes.remove_prefix(size_t(count));
        }
        return true;
    }
    bool Flush() { return !survivesPowerCut || fsync(handle) == 0; }
    // Some file systems report a failed write only on closing, so `Replace` asks for this result.
    // The exchange keeps the destructor from closing the same handle twice.
    bool Close() { return handle < 0 || close(std::exchange(handle, -1)) == 0; }
    int Handle() const { return handle; }

private:
    int handle;
};

// "autosave.sve.4711.new": a second running game writes its own.
fs::path UnfinishedName(const fs::path& path) { return fmt::format("{}.{}.new", path.string(), getpid()); }

// For "autosave.sve.4711.new" the stem is "autosave.sve.4711" and its extension ".4711"; past the
// dot that gives process 4711. Signal 0 only asks whether the process exists. ESRCH alone means it
// is gone: one of another user fails with EPERM and counts as running.
bool IsAbandoned(const fs::path& file) {
    std::string process = file.stem().extension().string();
    pid_t id = 0;
    if (file.extension() != ".new" || process.empty()) return false;
    std::from_chars(process.data() + 1, process.data() + process.size(), id);
    return id > 0 && kill(id, 0) != 0 && errno == ESRCH;
}

}  // namespace

const fs::path& DataFolder() { return Folder(); }
void SetDataFolder(fs::path folder) { Folder() = std::move(folder); }

bool ClaimDataFolder() {
    std::signal(SIGXFSZ, SIG_IGN);  // a limit for the size of files is like a full disk: writing fails, and says so
    std::error_code failure;
    fs::create_directories(DataFolder(), failure);
    auto folder = std::make_unique<File>(DataFolder(), O_RDONLY | O_DIRECTORY);
    // The lock belongs to the open folder, so it lasts until `claimed` closes it or the process
    // ends, however that happens. Only a lock held elsewhere is a refusal; where locking fails for
    // another reason the game still starts.
    if (flock(folder->Handle(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return false;
    static std::unique_ptr<File> claimed;
    claimed = std::move(folder);
    return true;
}

std::string ReadFile(const fs::path& path) {
    File file(path, O_RDONLY);
    std::string bytes;
    ssize_t count = file.IsOpen() ? 1 : -1;
    // `count` starts at 1 just to enter the loop and goes back to 1 when a signal interrupts. 0 is
    // the end of the file, and a negative count leaves with the reason in `errno`.
    for (char piece[1 << 16]; count > 0;) {
        count = read(file.Handle(), piece, sizeof(piece));
        if (count > 0) bytes.append(piece, size_t(count));
        if (count < 0 && errno == EINTR) count = 1;
    }
    if (count < 0) throw Error("{} can't be read: {}.", path.string(), std::strerror(errno));
    return bytes;
}

void WriteQuickly() { survivesPowerCut = false; }

static void Replace(const fs::path& path, std::string_view bytes, bool flush) {
    fs::path folder = path.parent_path(), unfinished = UnfinishedName(path);
    auto fail = [&] {
        // Taken first, because `unlink` may overwrite `errno`.
        int reason = errno;
        unlink(unfinished.c_str());
        throw Error("{} was not written: {}. It still holds what it held before.", path.string(),
                    std::strerror(reason));
    };

    std::error_code failure;
    fs::create_directories(folder, failure);
    if (failure) {
        errno = failure.value();
        fail();
    }
    File file(unfinished, O_WRONLY | O_CREAT | O_TRUNC);
    // The bytes must be on disk before the new name points to them, else a power cut could leave
    // the name with an empty or partial file. The old file is untouched up to the rename.
    if (!file.IsOpen() || !file.Write(bytes) || (flush && !file.Flush()) || !file.Close()) fail();
    if (rename(unfinished.c_str(), path.c_str()) != 0) fail();
}

// A rename is a change to the folder, so the folder itself has to be flushed before the new name
// is sure to last.
static void FlushName(const fs::path& path) { File(path.parent_path(), O_RDONLY | O_DIRECTORY).Flush(); }

static bool TryToFlush(const fs::path& path) {
    File file(path, O_RDONLY);
    if (!file.IsOpen() || !file.Flush()) return false;
    FlushName(path);
    return true;
}

void WriteFile(const fs::path& path, std::string_view bytes) {
    Replace(path, bytes, true);
    FlushName(path);
}

void WriteFileQuickly(const fs::path& path, std::string_view bytes) {
    Replace(path, bytes, false);
    // The path is copied because the thread outlives this call. After the second it flushes
    // whatever file has the name by then, perhaps a newer one.
    auto flush = [path] {
        std::this_thread::sleep_for(std::chrono::seconds(1));  // whoever writes meanwhile would wait, too
        TryToFlush(path);
    };
    if (survivesPowerCut) std::thread(flush).detach();
}

std::future<void> WriteFileMeanwhile(fs::path path, std::string bytes) {
    // Deferred work runs only when somebody waits for the future or gets its result, and on that
    // thread. In both cases an error from `WriteFile` comes out of `get`.
    std::launch when = survivesPowerCut ? std::launch::async : std::launch::deferred;
    return std::async(when, [path = std::move(path), bytes = std::move(bytes)] { WriteFile(path, bytes); });
}

void FlushFile(const fs::path& path) {
    if (!TryToFlush(path)) throw Error("{} would not survive a power cut: {}.", path.string(), std::strerror(errno));
}

void RemoveUnfinishedFiles() {
    std::error_code failure;
    // Collected first and removed afterwards, so that the folders don't change under the iterator.
    std::vector<fs::path> abandoned;
    for (fs::recursive_directory_iterator file(DataFolder(), failure), end; !failure && file != end;
         file.increment(failure))
        if (IsAbandoned(file->path())) abandoned.push_back(file->path());
    for (const fs::path& file : abandoned) fs::remove(file, failure);
}

bool SetAside(const fs::path& file) {
    fs::path aside;
    if (!fs::exists(file)) return true;
    // Takes the first free number: "autosave.sve.1.unreadable", or ".2.unreadable" when the first
    // exists, so nothing set aside earlier is overwritten.
    for (int number = 1; aside.empty() || fs::exists(aside); number++)
        aside = fmt::format("{}.{}.unreadable", file.string(), number);
    std::error_code failure;
    fs::rename(file, aside, failure);
    if (failure) Log::Warning("{} can't be read, nor moved aside: {}.", file.string(), failure.message());
    else Log::Warning("{} can't be read. It was kept as {}.", file.string(), aside.filename().string());
    return !failure;
}
