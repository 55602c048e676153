#include "engine/system/second_start.h"

#include <cstddef>

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include "engine/base/name_hash.h"
#include "engine/system/files.h"

namespace {
// A name beside the file system: it goes with the process, however that ends.
struct Address {
    sockaddr_un name{};
    socklen_t length;
    Address() {
        std::string text = fmt::format("wardkeeper-{}", NameHash(DataFolder().string()));
        name.sun_family = AF_UNIX;
        text.copy(name.sun_path + 1, sizeof name.sun_path - 1);
        length = socklen_t(offsetof(sockaddr_un, sun_path) + 1 + text.size());
    }
    const sockaddr* Get() const { return reinterpret_cast<const sockaddr*>(&name); }
};
int NewSocket() { return ::socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0); }
}  // namespace

SecondStart::SecondStart(std::function<void()> heard) {
    socket = NewSocket();
    Address address;
    if (bind(socket, address.Get(), address.length) != 0) return;  // then a second start only says that it can't
    listening = std::thread([heard = std::move(heard)] {
        for (char call; recv(socket, &call, 1, 0) == 1;) heard();
    });
}

SecondStart::~SecondStart() {
    Ignore();
    if (listening.joinable()) listening.join();
    close(std::exchange(socket, -1));
}

void SecondStart::Ignore() { shutdown(socket, SHUT_RD); }  // ends the waiting, and calls fail

bool SecondStart::Tell() {
    int socket = NewSocket();
    Address address;
    bool isHeard = sendto(socket, "!", 1, 0, address.Get(), address.length) == 1;
    close(socket);
    return isHeard;
}
