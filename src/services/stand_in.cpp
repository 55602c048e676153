/*
 * Gives the local services their timed answers and their log. A ServiceLog lives for one call: the
 * constructor begins a JSON object, each Add appends to it, and the destructor closes it and
 * writes the line.
 */
#include "services/stand_in.h"

#include <fstream>

#include "engine/base/log.h"
#include "engine/content/class_info.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "engine/system/files.h"

Task<bool> Answering::Answer() const {
    bool answer = works;  // this may be gone when the time is over
    co_await Delay(seconds);
    co_return answer;
}

ServiceLog::ServiceLog(std::string_view service, std::string_view call) {
    // The time always comes first, so every Add can begin with a comma.
    line = fmt::format("{{\"time\":{:.3f}", Loop::RealTime());
    Add("service", service);
    Add("call", call);
}

ServiceLog::~ServiceLog() {
    line += "}\n";
    constexpr uintmax_t mostBytes = 2'000'000;
    std::filesystem::path file = DataFolder() / "Services.log";
    std::error_code none;  // no play is lost with a lost line
    // Measured before writing: a file of 2,000,001 bytes is moved away, replacing the older one,
    // and this line begins a new file. The error code keeps exceptions out of the destructor.
    if (uintmax_t size = std::filesystem::file_size(file, none); !none && size > mostBytes)
        std::filesystem::rename(file, DataFolder() / "Services.1.log", none);
    std::ofstream(file, std::ios::app) << line;
}

void ServiceLog::Add(std::string_view name, int64_t value) {
    line += ',';
    WriteText(name, line);
    fmt::format_to(std::back_inserter(line), ":{}", value);
}

void ServiceLog::Add(std::string_view name, double value) {
    line += ',';
    WriteText(name, line);
    // JSON has no way to write infinity or NaN.
    if (std::isfinite(value)) fmt::format_to(std::back_inserter(line), ":{}", value);
    else line += ":null";
}

void ServiceLog::Add(std::string_view name, std::string_view value) {
    if (value.empty()) return;
    line += ',';
    WriteText(name, line);
    line += ':';
    WriteText(value, line);
}
