#include <sstream>

#include "app/game_test.h"
#include "app/http_date.h"
#include "core/library/services_registry.h"
#include "engine/flow/loop.h"
#include "engine/system/http.h"
#include "start/autopilot.h"
#include "start/unseen_play.h"

// The autopilot comes back as a player does: greeted, and paid for the time that it was away.
TEST_F(GameTest, AutopilotsVisitsArePaidForTheTimeBetweenThem) {
    SetHttpStandIn([](const HttpRequest&) {
        DateTime now = Date(2024, 1, 1, 12) + Seconds(Loop::RealTime());
        return HttpAnswer{.status = 200, .headers = {{"date", HttpDate(now)}}};
    });
    isSeen = false;
    staysForGreeting = true;
    auto config = Make<AutopilotConfig>();
    config->timeScale = 1;
    Utilities::ServicesRegistry::Register<IStandInPlayer>(Make<MorlowAutopilot>(config));
    Start();
    ASSERT_TRUE(EntersGame());
    testing::internal::CaptureStdout();
    PlayUnseen(12 * 60, {.aDay = 3, .minutes = 1});
    std::istringstream table(testing::internal::GetCapturedStdout());

    std::string names, rest;
    std::getline(table, names);
    int minute[2]{};
    float cash[2]{}, income[2]{};
    for (int i = 0; i < 2; i++) {
        table >> minute[i] >> cash[i] >> income[i];
        std::getline(table, rest);
    }
    EXPECT_EQ(minute[0], 1);
    EXPECT_EQ(minute[1], 450);                    // the day without its night, in three
    EXPECT_GT(cash[1], cash[0] + 5 * income[0]);  // the minute itself brings two
    EXPECT_FALSE(std::getline(table, rest)) << rest;
}
