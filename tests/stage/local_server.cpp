/*
 * Listens on a free loopback port and serves one connection after another on a thread of its own.
 * The constructor has the port ready before the thread starts, so the address can be used at once.
 * The thread notes each request and sends the next prepared answer; the list of requests is shared
 * with the test under a mutex. The destructor wakes the thread, waits for it and only then closes
 * the listener.
 */
#include "stage/local_server.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

LocalServer::LocalServer(std::vector<std::string> answers) : listener(socket(AF_INET, SOCK_STREAM, 0)) {
    // Port 0 lets the system choose a free one; `getsockname` below tells which.
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof(address);
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listener, 8);
    port = ntohs(address.sin_port);
    thread = std::thread([this, answers = std::move(answers)] { Serve(answers); });
}

LocalServer::~LocalServer() {
    shutdown(listener, SHUT_RDWR);  // wakes the thread
    // The thread still uses the listener until it is joined, so closing comes after.
    thread.join();
    close(listener);
}

std::vector<std::string> LocalServer::Requests() {
    std::lock_guard lock(mutex);
    return requests;
}

void LocalServer::Serve(std::vector<std::string> answers) {
    std::vector<int> silent;
    for (const std::string& answer : answers) {
        int client = accept(listener, nullptr, nullptr);
        if (client < 0) break;
        std::string request;
        char piece[4096];
        // Unknown until the whole head has arrived, so reading goes on.
        size_t wanted = std::string::npos;
        while (request.size() < wanted) {
            ssize_t count = recv(client, piece, sizeof(piece), 0);
            if (count <= 0) break;
            request.append(piece, size_t(count));
            size_t head = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
            // The body starts 4 bytes after the head's end, and the length 16 characters after its
            // name. A head that ends at 100 with a length of 20 makes 124 bytes wanted. A name
            // found behind the head belongs to the body and does not count.
            if (head != request.npos) wanted = head + 4 + (length < head ? std::stoul(request.substr(length + 16)) : 0);
        }
        {
            // Noted before the answer goes out, so a client that has its answer finds its request
            // in the list.
            std::lock_guard lock(mutex);
            requests.push_back(request);
        }
        if (answer.empty()) {
            // Kept open: closing it would tell the client that no answer will come.
            silent.push_back(client);
            continue;
        }
        send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
        close(client);
    }
    // Once the answers are used up, further clients are accepted and kept waiting until the
    // shutdown makes `accept` fail.
    for (int client; (client = accept(listener, nullptr, nullptr)) >= 0;) silent.push_back(client);
    for (int client : silent) close(client);
}
