#include <cstdlib>

#include "app/cycle/game_cycle.h"
#include "app/game_test.h"
#include "engine/system/window.h"
#include "start/random_tapper.h"
#include "world/center_type.h"

// Touches whatever there is, looks away, moves and leaves, all in quick order. No error may be logged on the way, and
// the game must go on. To meet more of his kind:
//   WARDKEEPER_PLAYERS=50 build/test/wardkeeper_tests --gtest_filter=*Impatient*
// One who does not look can tap much more: `./play --taps 100000`
class ImpatientPlayerTest : public GameTest, public testing::WithParamInterface<int> {
protected:
    ~ImpatientPlayerTest() override { Window::Resize(window); }

    void DoAnything() {
        int choice = mood.Int(0, 100);
        if (choice < 3) {
            LookAway(mood.Float(0, 400));
        } else if (choice < 4 && App::GameCycleController) {
            App::GameCycleController->SwitchToCenter(CenterType(mood.Int(40, 46)));
        } else if (choice < 5) {
            Loop::RequestClose();
        } else {
            tapper.Act();
        }
    }
    static void LookAway(double seconds) {
        Loop::SetFocus(false);
        Loop::PassRealTime(seconds);
        Loop::SetFocus(true);
    }

    const ivec2 window = Window::Size();
    Random mood{uint64_t(GetParam())};
    RandomTapper tapper{uint64_t(GetParam())};
};

static int Players() {
    const char* players = std::getenv("WARDKEEPER_PLAYERS");
    return players ? std::atoi(players) : 1;
}
INSTANTIATE_TEST_SUITE_P(, ImpatientPlayerTest, testing::Range(0, Players()));

TEST_P(ImpatientPlayerTest, BreaksNothing) {
    isSeen = false;
    Start();
    for (int i = 0; i < 200 && !HasFailure(); i++) {
        DoAnything();
        if (Loop::Quitting()) {
            isSeen = !isSeen;  // drawing takes most of the time
            Start();
        }
        for (const std::string& error : TakeErrors()) ADD_FAILURE() << error << "\nafter " << tapper.Story();
    }
    ASSERT_TRUE(EntersGame() || Loop::Quitting()) << tapper.Story();
    EXPECT_TRUE(Loop::Quitting() || tapper.FindsHome()) << tapper.Story();
}
