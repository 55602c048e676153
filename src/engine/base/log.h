#pragma once
#include <exception>
#include <functional>
#include <source_location>
#include <string>
#include <string_view>

#include "engine/base/enum.h"
#include "engine/base/error.h"

ENUM(LogLevel, Info, Warning, Error);

// The program's one log: lines to standard error, and to whoever listens (crash reporting, tests, tools).
namespace Log {
void Write(LogLevel level, std::string_view text);

template <class... Args>
void Info(fmt::format_string<Args...> format, Args&&... args) {
    Write(LogLevel::Info, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void Warning(fmt::format_string<Args...> format, Args&&... args) {
    Write(LogLevel::Warning, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void Error(fmt::format_string<Args...> format, Args&&... args) {
    Write(LogLevel::Error, fmt::format(format, std::forward<Args>(args)...));
}

// One listener, called from the thread that writes; gives back the one before.
using Listener = std::function<void(LogLevel, std::string_view)>;
Listener SetListener(Listener listener);
}  // namespace Log

// Logs the exception being handled, with the place of the failed call and that of the throw.
// For `catch (...)` only.
void ReportException(std::string_view call, const std::source_location& place = std::source_location::current());

// Runs a call into game code: what it throws is reported, and the caller goes on.
template <class Call>
bool Guard(std::string_view what, const std::source_location& place, Call&& call) {
    try {
        call();
        return true;
    } catch (...) {
        ReportException(what, place);
        return false;
    }
}
