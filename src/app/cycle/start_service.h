#pragma once
#include <functional>

#include "core/state_machines/states.h"
#include "engine/flow/task.h"

// Waits until an outside service has answered, whatever it says. None can hold up the game: one that is slow goes on
// starting beside it.
//   Make<StartService>("Firebase", StartOf<FirebaseManager::Initialize>)
class StartService : public InterruptibleState {
public:
    StartService(std::string name, std::function<Task<>()> start, float patience = 3)
        : name(std::move(name)), start(std::move(start)), patience(patience) {}

private:
    void PerformState() override;
    std::string name;
    std::function<Task<>()> start;
    float patience;  // seconds
};

template <auto Initialize>
Task<> StartOf() {
    co_await Initialize();
}
