#pragma once
#include "app/app.h"
#include "app/game.h"
#include "app/time/network_time.h"
#include "app/time/server_time.h"
#include "app/time/time_system.h"
#include "core/core_test.h"

// The shell without a screen: a server time of 1 January 2024, 12:00, and running timers.
class AppTest : public CoreTest {
protected:
    AppTest();
    ~AppTest() override;
    void Run(std::vector<Ref<IStackState>> states);  // one sequence, to be looked at by `sequence`

    const DateTime Noon = Date(2024, 1, 1, 12);
    Ref<ServerTimeSettings> timeSettings = Make<ServerTimeSettings>();
    DateTime webTime = Noon;  // what all web sites say; `DateTime{}`: they do not answer
    int webRequests = 0;
    std::function<void()> retry;  // what the message "No connection" does when touched; empty while it does not show
    Ref<SequenceSSM> sequence;
    Ref<TimeSystem> timeSystem;
};
