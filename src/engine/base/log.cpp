/*
 * Sends each line to standard error and then to the current listener, if there is one.
 * ReportException turns whatever is being handled into such a line, adding the place of the call.
 */
#include "engine/base/log.h"

#include <mutex>

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include "engine/base/type_name.h"

namespace {
std::mutex listenerMutex;
Log::Listener listener;

spdlog::logger& Logger() {
    static std::shared_ptr<spdlog::logger> logger = [] {
        auto made = spdlog::stderr_color_mt("wardkeeper");
        made->set_pattern("%H:%M:%S.%e %^%l%$ %v");
        return made;
    }();
    return *logger;
}
}  // namespace

void Log::Write(LogLevel level, std::string_view text) {
    // Indexed by LogLevel, so the order must match that enum.
    constexpr spdlog::level::level_enum levels[] = {spdlog::level::info, spdlog::level::warn, spdlog::level::err};
    Logger().log(levels[int(level)], text);
    // The listener is copied under the lock but called after it is released, so it may itself log
    // or set another listener without a deadlock. A replaced listener can therefore still receive
    // a line that was under way.
    Listener hearing;
    {
        std::lock_guard lock(listenerMutex);
        hearing = listener;
    }
    if (hearing) hearing(level, text);
}

Log::Listener Log::SetListener(Listener next) {
    std::lock_guard lock(listenerMutex);
    return std::exchange(listener, std::move(next));
}

std::string ToText(const std::source_location& where) {
    std::string_view file = where.file_name();
    // Shortens an absolute path to start at its last "src/"; a path without one stays whole.
    if (size_t at = file.rfind("src/"); at != file.npos) file.remove_prefix(at);
    return fmt::format("{}:{}", file, where.line());
}

void ReportException(std::string_view call, const std::source_location& place) {
    try {
        // Rethrows the current exception to learn its type; with none being handled this would end
        // the program. Error must be caught before std::exception, its base, or the place of the
        // throw would be lost.
        throw;
    } catch (const Error& error) {
        Log::Error("{} [thrown at {}, in {} from {}]", error.what(), ToText(error.Where()), call, ToText(place));
    } catch (const std::exception& error) {
        Log::Error("{}: {} [in {} from {}]", TypeName(typeid(error)), error.what(), call, ToText(place));
    } catch (...) {
        Log::Error("Something that is no exception was thrown [in {} from {}]", call, ToText(place));
    }
}
