/*
 * Exchanges datagrams with sockets on this machine and checks whose answers count, when waiting
 * ends and how names are resolved. A test starts a task, Keep stores its result in an optional,
 * and frames are run until it shows. The peers are driven by hand in the same thread, so nothing
 * is answered before the test says so.
 */
#include "engine/system/udp.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/flow/task.h"
#include "stage/engine_test.h"

namespace {

// A socket on this machine that answers only when told.
struct Peer {
    Peer() {
        // Port 0 lets the system choose a free one, and getsockname then reads back which it was.
        address = {.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof(address);
        bind(handle, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(handle, reinterpret_cast<sockaddr*>(&address), &size);
    }
    ~Peer() { close(handle); }
    // The address is four raw bytes, with the length given because two of them are zero. The port
    // is in the machine's own byte order.
    NetworkAddress Address() const { return {std::string("\x7F\0\0\x01", 4), ntohs(address.sin_port)}; }
    // Blocks until a datagram arrives and remembers its sender in `client`, so call it before
    // answering to `client`.
    std::string Receive() {
        char bytes[100];
        socklen_t size = sizeof(client);
        ssize_t count = recvfrom(handle, bytes, sizeof(bytes), 0, reinterpret_cast<sockaddr*>(&client), &size);
        return {bytes, size_t(std::max<ssize_t>(count, 0))};
    }
    void Answer(const std::string& text, const sockaddr_in& to) {
        sendto(handle, text.data(), text.size(), 0, reinterpret_cast<const sockaddr*>(&to), sizeof(to));
    }
    int handle = socket(AF_INET, SOCK_DGRAM, 0);
    sockaddr_in address, client{};
};

}  // namespace

struct UdpTest : EngineTest {
    UdpTest() { SetUdpStandIn({}); }
    template <class T>
    static Task<> Keep(Task<T> task, std::optional<T>& answer) {
        answer = co_await task;
    }
    std::optional<std::string> answer;
};

TEST_F(UdpTest, OnlyTheAskedAddressIsHeard) {
    Peer server, stranger;
    Keep(Exchange(server.Address(), "what time is it", 3), answer).Forget();
    // No frame has run yet, so Exchange must send before it first waits, or this call would block.
    EXPECT_EQ(server.Receive(), "what time is it");
    stranger.Answer("midnight", server.client);
    RunFrames(2);
    EXPECT_FALSE(answer);
    server.Answer("noon", server.client);
    RunFrames(2);
    EXPECT_EQ(answer, "noon");
}

TEST_F(UdpTest, SilenceEndsInTime) {
    Peer server;
    Keep(Exchange(server.Address(), "hello", 3), answer).Forget();
    RunSeconds(2.9);
    EXPECT_FALSE(answer);
    RunSeconds(0.2);
    EXPECT_EQ(answer, "");

    // The empty text from above would otherwise pass for the new result. A malformed address is
    // answered at once, without a frame.
    answer.reset();
    Keep(Exchange({"no address", 123}, "hello", 3), answer).Forget();
    EXPECT_EQ(answer, "");
}

TEST_F(UdpTest, NamesAreLookedUpBesideTheFrames) {
    std::optional<std::vector<NetworkAddress>> found;
    Keep(Resolve("localhost", 123), found).Forget();
    for (int i = 0; i < 5000 && !found; i++) {
        Loop::Frame(0.001);
        usleep(1000);
    }
    ASSERT_TRUE(found && !found->empty());
    EXPECT_THAT(ToText(found->front()), testing::AnyOf("127.0.0.1", "::1"));
    EXPECT_EQ(found->front().port, 123);
}
