#pragma once
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// Gives the n-th HTTP request on this machine the n-th answer, word for word; for an empty one it keeps silent.
class LocalServer {
public:
    explicit LocalServer(std::vector<std::string> answers);
    ~LocalServer();
    std::string Url() const { return "http://127.0.0.1:" + std::to_string(port) + "/"; }
    std::vector<std::string> Requests();

private:
    void Serve(std::vector<std::string> answers);
    int listener, port = 0;
    std::mutex mutex;
    std::vector<std::string> requests;
    std::thread thread;
};
