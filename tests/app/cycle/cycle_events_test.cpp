/*
 * Plays, moves between centers and then counts in the log of the services which events they were
 * told. `Heard` reads the whole log at each call, so its counts grow over all the starts of a
 * test; an unchanged count after another start means that nothing was told twice.
 */
#include "app/cycle/cycle_events.h"

#include "app/game_test.h"
#include "engine/system/files.h"
#include "services/content_catalog.h"
#include "world/center_controller.h"

namespace {

class CycleEventsTest : public GameTest {
protected:
    void MoveTo(CenterType center) {
        App::GameCycleController->SwitchToCenter(center);
        ASSERT_TRUE(RunUntil([&] { return IsInGame() && Game::CurrentCenter->CenterType() == center; }));
    }
    // How often the services heard it.
    static int Heard(std::string_view words) {
        std::string log = ReadFile(DataFolder() / "Services.log");
        int count = 0;
        for (size_t at = log.find(words); at != log.npos; at = log.find(words, at + 1)) count++;
        return count;
    }
};

TEST_F(CycleEventsTest, MilestonesOfPlayAreToldOnceAndAtTheNextStart) {
    Start();
    ASSERT_TRUE(EntersGame());
    // 41 minutes pass the marks of 20 and 40 but not that of 60. Nothing is told until the next
    // start.
    Loop::PassRealTime(41 * 60);
    SaveWith(50);
    EXPECT_EQ(Heard("af_total_time"), 0);
    for (int i = 0; i < 2; i++) {
        Start();
        ASSERT_TRUE(EntersGame());
        EXPECT_EQ(Heard("af_total_time_20+"), 2);  // by two services
        EXPECT_EQ(Heard("af_total_time_40+"), 2);
        EXPECT_EQ(Heard("af_total_time_60+"), 0);
    }
}

TEST_F(CycleEventsTest, MovesAreTold) {
    Start();
    ASSERT_TRUE(EntersGame());
    // The part for the second center must come quickly, so that the move does not wait for it.
    ContentCatalog::Service().bytesPerFrame = 1000000;
    MoveTo(CenterType::Center2);
    EXPECT_GE(Heard(R"("call":"relocation","center_current":1,"center_max":1,"hard_balance":20)"), 1);
    EXPECT_GE(Heard(R"("infected_rate":100)"), 1);
    EXPECT_EQ(Heard("relocation_2"), 1);
    EXPECT_EQ(Heard("\"level_up\",\"level\":2,\"balance_Cash\""), 1);
    EXPECT_GE(Heard("\"center_after\":2,\"context\":\"unlock\",\"offline_time\":-1"), 1);
    Loop::PassRealTime(150);
    MoveTo(CenterType::Center1);
    // 150 seconds are 2.5 minutes, told as 2. The center that was just unlocked had -1.
    EXPECT_GE(Heard("\"center_after\":1,\"context\":\"travel\",\"offline_time\":2"), 1);
    EXPECT_EQ(Heard("relocation_1"), 0);
}

}  // namespace
