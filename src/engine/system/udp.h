#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/flow/fwd.h"

struct NetworkAddress {
    std::string bytes;  // 4 of IPv4 or 16 of IPv6
    int port = 0;
};
std::string ToText(const NetworkAddress& address);  // "192.0.2.1"

// Looks a name up, as long as it takes; empty when nobody knows it. The frame goes on meanwhile.
Task<std::vector<NetworkAddress>> Resolve(std::string host, int port);
// Sends one datagram and waits for one answer from that very address; empty when none came in time.
Task<std::string> Exchange(NetworkAddress to, std::string datagram, double seconds);

// Tests answer in place of the network, a frame after the request. Empty functions let requests out again.
struct UdpStandIn {
    std::function<std::vector<NetworkAddress>(const std::string& host, int port)> resolve;
    std::function<std::string(const NetworkAddress& to, const std::string& datagram)> exchange;
};
void SetUdpStandIn(UdpStandIn standIn);
