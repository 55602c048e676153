/*
 * Answers the engine's questions to a Linux desktop and passes requests on to it: clock, program
 * age, network, browser, message box and clipboard. The clock and the network can be overridden
 * through static values, which then hold for the whole program. Failures are reported by return
 * value or in the log.
 */
#include "engine/system/desktop.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <sstream>

#include <SDL2/SDL_clipboard.h>
#include <SDL2/SDL_error.h>
#include <SDL2/SDL_messagebox.h>
#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/flow/loop.h"
#include "engine/system/files.h"

static TimeSpan turned{};
void TurnMachineClock(TimeSpan ahead) { turned = ahead; }

static std::optional<DateTime> framesBegan;
// Left at 12:00:00 when RealTime is 5, the frames began at 11:59:55, so at RealTime 8 MachineTime
// says 12:00:03. This takes precedence over a turned clock.
void LeaveMachineClock(DateTime at) { framesBegan = at - Seconds(Loop::RealTime()); }

DateTime MachineTime() {
    if (framesBegan) return *framesBegan + Seconds(Loop::RealTime());
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return Date(1970, 1, 1) + std::chrono::duration_cast<TimeSpan>(now) + turned;
}

double ProgramAge() {
    std::string status = ReadFile("/proc/self/stat");
    std::istringstream fields(status.substr(status.rfind(')') + 2));  // the name before it may hold anything
    std::string skipped;
    // The text after the name begins with field 3, so 19 fields are skipped to reach field 22, the
    // start in clock ticks since boot. At 100 ticks a second, 250 ticks are 2.5 s.
    for (int i = 3; i < 22; i++) fields >> skipped;
    double started = 0;
    fields >> started;
    return Loop::Uptime() - started / double(sysconf(_SC_CLK_TCK));
}

static std::optional<bool> pretended;
void PretendNetwork(bool isThere) { pretended = isThere; }

bool AnyNetwork() {
    if (pretended) return *pretended;
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return false;
    bool found = false;
    for (const ifaddrs* one = first; one && !found; one = one->ifa_next)
        found = one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6) &&
                (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
    freeifaddrs(first);
    return found;
}

namespace {

bool IsWebAddress(const std::string& address) {
    // The bytes are taken as unsigned, or those of UTF-8 letters would be negative and count as
    // control characters.
    bool clean = std::none_of(address.begin(), address.end(), [](unsigned char c) { return c <= ' ' || c == 127; });
    return clean && (address.starts_with("https://") || address.starts_with("http://"));
}

// Starts a program that outlives us, without a shell; false when there is no such program.
bool Start(const char* program, const char* argument) {
    int answer[2];
    // A successful exec closes the writing end by O_CLOEXEC, so the reader gets 0 bytes; a failed
    // one sends its errno instead.
    if (pipe2(answer, O_CLOEXEC) != 0) return false;
    pid_t child = fork();
    if (child == 0) {
        // The program is our grandchild, so that nobody has to wait for its end.
        if (fork() == 0) {
            setsid();
            // Ignored signals stay ignored across exec, so the program gets the defaults back.
            signal(SIGPIPE, SIG_DFL);
            signal(SIGXFSZ, SIG_DFL);
            execlp(program, program, argument, nullptr);
            int reason = errno;
            if (write(answer[1], &reason, sizeof(reason)) < 0) _exit(2);
        }
        // _exit and not exit, which would run our exit handlers and flush our buffers a second
        // time.
        _exit(1);
    }
    // Must come before the read, which would otherwise wait forever for our own writing end to
    // close.
    close(answer[1]);
    int reason = 0;
    bool failed = child < 0 || read(answer[0], &reason, sizeof(reason)) > 0;  // closed without a word: it runs
    close(answer[0]);
    // The child ends right after its fork, so this doesn't wait for the program.
    if (child > 0) waitpid(child, nullptr, 0);
    return !failed;
}

}  // namespace

bool OpenAddress(const std::string& address) {
    if (!IsWebAddress(address)) {
        Log::Warning("'{}' is no web address and was not opened.", address);
        return false;
    }
    // Without a visible engine nothing is opened, yet the caller is told that it worked.
    if (!Engine::IsSeen()) return Log::Info("{} would be opened now.", address), true;
    if (Start("xdg-open", address.c_str())) return true;
    Log::Warning("{} was not opened: 'xdg-open' can't be started.", address);
    return false;
}

void ShowMessageBox(const std::string& text) {
    // Logged first, so that the text is kept even if no window can be shown.
    Log::Error("{}", text);
    if (SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Wardkeeper", text.c_str(), nullptr) != 0)
        Log::Info("No window could tell the player: {}.", SDL_GetError());
}

bool CopyToClipboard(const std::string& text) {
    if (SDL_SetClipboardText(text.c_str()) == 0) return true;
    Log::Warning("Nothing was copied to the clipboard: {}.", SDL_GetError());
    return false;
}
