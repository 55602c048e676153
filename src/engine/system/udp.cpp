#include "engine/system/udp.h"

#include <atomic>
#include <cstring>
#include <thread>

#include <arpa/inet.h>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/flow/loop.h"
#include "engine/flow/task.h"

namespace {

UdpStandIn& StandIn() {
    static UdpStandIn standIn;
    return standIn;
}

// Gives IPv4 and IPv6 addresses in the order the system lists them, each as raw bytes in network
// order. The port is only passed through.
std::vector<NetworkAddress> LookUp(const std::string& host, int port) {
    addrinfo hints{}, *first = nullptr;
    // Without a socket type the system would list the same address once for each type.
    hints.ai_socktype = SOCK_DGRAM;
    std::vector<NetworkAddress> found;
    if (getaddrinfo(host.c_str(), nullptr, &hints, &first) != 0) return found;
    for (const addrinfo* one = first; one; one = one->ai_next) {
        if (one->ai_family == AF_INET) {
            auto& address = reinterpret_cast<const sockaddr_in*>(one->ai_addr)->sin_addr;
            found.push_back({std::string(reinterpret_cast<const char*>(&address), sizeof(address)), port});
        } else if (one->ai_family == AF_INET6) {
            auto& address = reinterpret_cast<const sockaddr_in6*>(one->ai_addr)->sin6_addr;
            found.push_back({std::string(reinterpret_cast<const char*>(&address), sizeof(address)), port});
        }
    }
    freeaddrinfo(first);
    return found;
}

// A socket that hears only the address it is connected to.
class Socket {
public:
    // The number of bytes decides the family: 4 for IPv4, 16 for IPv6. With any other number the
    // socket stays unopened and `Send` returns false.
    explicit Socket(const NetworkAddress& to) {
        sockaddr_storage address{};
        socklen_t size = 0;
        if (to.bytes.size() == 4) {
            auto& v4 = reinterpret_cast<sockaddr_in&>(address);
            v4.sin_family = AF_INET;
            v4.sin_port = htons(uint16_t(to.port));
            std::memcpy(&v4.sin_addr, to.bytes.data(), 4);
            size = sizeof(v4);
        } else if (to.bytes.size() == 16) {
            auto& v6 = reinterpret_cast<sockaddr_in6&>(address);
            v6.sin6_family = AF_INET6;
            v6.sin6_port = htons(uint16_t(to.port));
            std::memcpy(&v6.sin6_addr, to.bytes.data(), 16);
            size = sizeof(v6);
        } else {
            return;
        }
        handle = socket(address.ss_family, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        // Connecting a UDP socket sends nothing. It fixes the peer, so the system drops datagrams
        // from others and can report that a port is closed.
        ready = handle >= 0 && connect(handle, reinterpret_cast<sockaddr*>(&address), size) == 0;
    }
    ~Socket() {
        if (handle >= 0) close(handle);
    }
    Socket(const Socket&) = delete;

    bool Send(const std::string& datagram) {
        return ready && send(handle, datagram.data(), datagram.size(), 0) == ssize_t(datagram.size());
    }
    // True when the wait is over, also because nobody listens there.
    bool Receive(std::string& answer) {
        char bytes[2048];
        ssize_t size = recv(handle, bytes, sizeof(bytes), 0);
        if (size > 0) answer.assign(bytes, size_t(size));
        // EAGAIN means that nothing has come yet and EINTR that a signal interfered, so both wait
        // on. An error such as a refused connection ends the wait with `answer` still empty. An
        // empty datagram doesn't end it.
        return size > 0 || (size < 0 && errno != EAGAIN && errno != EINTR);
    }

private:
    int handle = -1;
    bool ready = false;
};

}  // namespace

std::string ToText(const NetworkAddress& address) {
    char text[INET6_ADDRSTRLEN] = "no address";
    if (address.bytes.size() == 4) inet_ntop(AF_INET, address.bytes.data(), text, sizeof(text));
    if (address.bytes.size() == 16) inet_ntop(AF_INET6, address.bytes.data(), text, sizeof(text));
    return text;
}

Task<std::vector<NetworkAddress>> Resolve(std::string host, int port) {
    if (StandIn().resolve) {
        co_await Frames(1);
        co_return StandIn().resolve(host, port);
    }
    // The system can only look up names while its caller sleeps. The thread outlives a wait that was given up.
    struct Lookup {
        // Set after `found` is complete. The task reads `found` only once it sees true here, so
        // the two threads never touch the list at the same time.
        std::atomic<bool> done = false;
        std::vector<NetworkAddress> found;
    };
    // Shared by the thread and the task, so whichever ends last frees it. The thread also has its
    // own copies of host and port.
    auto lookup = std::make_shared<Lookup>();
    std::thread([lookup, host, port] {
        lookup->found = LookUp(host, port);
        lookup->done = true;
    }).detach();
    co_await When([&] { return lookup->done.load(); });
    co_return lookup->found;
}

Task<std::string> Exchange(NetworkAddress to, std::string datagram, double seconds) {
    if (StandIn().exchange) {
        co_await Frames(1);
        co_return StandIn().exchange(to, datagram);
    }
    std::string answer;
    Socket socket(to);
    double end = Loop::FrameTime() + seconds;
    // The socket is asked before the clock, so an answer that is there in the last frame still
    // counts. When sending fails there is nothing to wait for, and the result is empty at once.
    if (socket.Send(datagram)) co_await When([&] { return socket.Receive(answer) || Loop::FrameTime() >= end; });
    co_return answer;
}

void SetUdpStandIn(UdpStandIn standIn) { StandIn() = std::move(standIn); }
