/*
 * Adds a rotating file to the sinks of the running logger; when the file can't be opened, logging
 * goes on without it.
 */
#include "engine/system/log_file.h"

#include <spdlog/sinks/rotating_file_sink.h>
#include <spdlog/spdlog.h>

#include "engine/base/log.h"

void KeepLogIn(const std::filesystem::path& file) {
    constexpr size_t mostBytes = 2'000'000;             // more begin anew, like a start
    Log::Info("The log is kept in {}", file.string());  // makes the logger
    std::shared_ptr<spdlog::logger> logger = spdlog::get("wardkeeper");
    // Drops the file of an earlier call, else lines would go to both.
    logger->sinks().resize(1);
    try {
        auto sink = std::make_shared<spdlog::sinks::rotating_file_sink_mt>(file.string(), mostBytes, 1, true);
        sink->set_pattern("%Y-%m-%d %H:%M:%S.%e %l %v");
        logger->sinks().push_back(sink);
        // Lines from info upwards reach the file at once, so a crash doesn't swallow them.
        logger->flush_on(spdlog::level::info);
    } catch (const spdlog::spdlog_ex& error) {
        Log::Warning("The log is not kept: {}", error.what());
    }
}
