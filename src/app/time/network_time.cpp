/*
 * Gets the current time from the network, either from the Date header of a web server's answer to
 * a HEAD request or from a 48-byte NTP exchange over UDP. Both ways shuffle their servers, ask
 * them one after another and stop at the first that tells a time. `DateTime{}` stands for failure
 * all along, from reading a reply up to the final result. The NTP way also keeps the address that
 * answered in the preferences, and tries it before it resolves any name.
 */
#include "app/time/network_time.h"

#include "core/util/collections.h"
#include "core/util/texts.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"
#include "engine/system/http.h"
#include "engine/system/preferences.h"
#include "engine/system/udp.h"
#include "services/firebase.h"

Task<DateTime> HTTPTime::GetNetworkTime(std::vector<std::string> servers) {
    Shuffle(servers);
    for (const std::string& server : servers) {
        HttpRequest request{.url = server, .method = HttpMethod::Head, .seconds = 6};
        HttpAnswer answer = co_await Send(std::move(request));
        // A failed request and an answer without a readable date both end as `nullopt`, so either
        // leads on to the next server.
        std::optional<DateTime> date = answer.error.empty() ? ReadHttpDate(answer.Header("Date")) : std::nullopt;
        if (date) co_return *date;
        Log::Info("No time from {}: {}", server, answer.error.empty() ? "it tells no date" : answer.error);
    }
    co_return DateTime{};
}

namespace {

constexpr std::string_view TimeServer = "timeServer";  // the address bytes of the last one that answered
constexpr int Port = 123;

// The first byte weighs most, as NTP sends its numbers: the bytes 1 and 2 give 1 * 256 + 2 = 258.
uint64_t ReadNumber(std::string_view bytes) {
    uint64_t number = 0;
    for (unsigned char byte : bytes) number = number << 8 | byte;
    return number;
}

std::optional<NetworkAddress> RememberedServer() {
    std::string saved = Preference<std::string>(TimeServer).value_or("");
    if (saved.empty()) return {};
    try {
        std::string bytes = ToBytesArrayFromStringBase64(saved);
        // Four bytes make an IPv4 address, sixteen an IPv6 one. The throw lands in the catch
        // below, so a damaged preference is reported and then counts as no remembered server.
        if (bytes.size() != 4 && bytes.size() != 16) throw Error("'{}' is no address.", saved);
        return NetworkAddress{bytes, Port};
    } catch (const std::exception&) {
        FirebaseManager::HandleException(std::current_exception(), "Не распарсился сохраненный IPAddress");
        return {};
    }
}

Task<DateTime> GetTimeFromAddress(NetworkAddress address) {
    std::string question(48, '\0');
    question[0] = 0x1B;                                                         // version 3, from a client
    for (size_t i = 40; i < 48; i++) question[i] = char(Chance().Int(0, 256));  // a stamp that the answer must bear
    std::string reply = co_await Exchange(address, question, 3);
    // An NTP server copies bytes 40 to 47 of the question into bytes 24 to 31 of its reply. A late
    // reply to another question differs there and is emptied, so that it is treated like no
    // answer.
    if (reply.size() >= 48 && reply.compare(24, 8, question, 40, 8) != 0) reply.clear();
    DateTime time = NTPTime::ReadReply(reply);
    if (time == DateTime{}) {
        Error error("{}", reply.empty() ? "No answer." : "The answer tells no time.");
        FirebaseManager::HandleException(std::make_exception_ptr(error),
                                         fmt::format("Не получили время с адреса {} ({})", ToText(address),
                                                     address.bytes.size() == 4 ? "IPv4" : "IPv6"));
    }
    co_return time;
}

}  // namespace

DateTime NTPTime::ReadReply(std::string_view reply) {
    if (reply.size() < 48) return {};
    int mode = reply[0] & 7, stratum = static_cast<unsigned char>(reply[1]);
    uint64_t seconds = ReadNumber(reply.substr(40, 4)), fraction = ReadNumber(reply.substr(44, 4));
    // A server that has no time itself, or refuses to serve us, says stratum 0.
    if (mode != 4 || stratum < 1 || stratum > 15 || (seconds == 0 && fraction == 0)) return {};
    // The 32-bit count of seconds since 1900 overflows, so a value in its lower half is taken for
    // the next round: 5 becomes 4294967301. This tells the years from 1968 to 2104 apart.
    if (seconds < 1ull << 31) seconds += 1ull << 32;  // they start anew in February 2036
    // The fraction counts 2^32 parts of a second: 2^31 of them times 1000, shifted by 32, give 500
    // ms. The product fits into 64 bits because the fraction has only 32.
    return Date(1900, 1, 1) + std::chrono::milliseconds(seconds * 1000 + (fraction * 1000 >> 32));
}

Task<DateTime> NTPTime::GetNetworkTime(std::vector<std::string> servers) {
    if (std::optional<NetworkAddress> remembered = RememberedServer()) {
        DateTime time = co_await GetTimeFromAddress(*remembered);
        if (time != DateTime{}) co_return time;
    }
    Shuffle(servers);
    for (const std::string& server : servers) {
        std::vector<NetworkAddress> addresses = co_await Resolve(server, Port);
        for (const NetworkAddress& address : addresses) {
            DateTime time = co_await GetTimeFromAddress(address);
            if (time == DateTime{}) continue;
            // Only the raw bytes are kept, in the form that `RememberedServer` decodes; the port
            // is the same constant for every server.
            SetPreference(TimeServer, ToStringBase64(address.bytes));
            co_return time;
        }
    }
    co_return DateTime{};
}
