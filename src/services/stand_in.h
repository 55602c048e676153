#pragma once
#include <string>
#include <string_view>

#include "engine/flow/fwd.h"
#include "services/analytics.h"

// How the local stand-in of an outside service answers. Tests set both; the game finds every service well.
struct Answering {
    bool works = true;
    double seconds = 0;
    // Answers once, on the main loop.
    Task<bool> Answer() const;
};

// The services that only listen write here what they were told: one JSON object a line in "Services.log" of the data
// folder, whose full file becomes "Services.1.log", such as
// {"time":12.5,"service":"DevToDev","call":"module_create","status":"start"}.
class ServiceLog final : public IEventParameters {
public:
    ServiceLog(std::string_view service, std::string_view call);
    ~ServiceLog();  // writes the line
    ServiceLog(const ServiceLog&) = delete;
    using IEventParameters::Add;
    void Add(std::string_view name, int value) override { Add(name, int64_t(value)); }
    void Add(std::string_view name, int64_t value);
    void Add(std::string_view name, double value) override;
    void Add(std::string_view name, std::string_view value) override;

private:
    std::string line;
};
