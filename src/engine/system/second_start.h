#pragma once
#include <functional>
#include <thread>

// Hears when somebody starts the program again while it has the data folder, on a thread of its own.
class SecondStart {
public:
    explicit SecondStart(std::function<void()> heard);
    ~SecondStart();
    SecondStart(const SecondStart&) = delete;

    static bool Tell();    // the running one; false: nobody answers
    static void Ignore();  // who is closing hears no more

private:
    static inline int socket = -1;
    std::thread listening;
};
