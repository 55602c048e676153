#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/date.h"
#include "engine/content/content.h"

ENUM(TimeSyncSource, HTTP, NTP, Local);  // Local: this machine's own clock

// Where the time comes from.
class ServerTimeSettings : public Asset {
public:
    std::vector<TimeSyncSource> sources;  // asked in this order until one answers
    std::vector<std::string> webSites;    // any that tell the date, as nearly all do
    std::vector<std::string> timeServers;
    float patience = 5;  // seconds until `Local` steps in for servers that do not answer
    FIELDS(sources, webSites, timeServers, patience);
    void OnLoaded() override {
        if (sources.empty()) throw Error("Without `sources` nobody knows the time, and no game begins.");
    }
};

// Each gives `DateTime{}` when nobody answers.
namespace HTTPTime {
Task<DateTime> GetNetworkTime(std::vector<std::string> servers);  // from the "Date" of any answer
}
namespace NTPTime {
Task<DateTime> GetNetworkTime(std::vector<std::string> servers);  // first asks the one that answered last time
DateTime ReadReply(std::string_view reply);                       // `DateTime{}` for one that tells no time
}  // namespace NTPTime
