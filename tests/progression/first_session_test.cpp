#include <algorithm>

#include "app/game_test.h"
#include "engine/base/random.h"
#include "progression/tutorial.h"
#include "world/input_controller.h"

using enum AuxiliaryTutorialType;

namespace {

// A new player, from the first truck on.
class FirstSessionTest : public GameTest {
protected:
    FirstSessionTest() : GameTest({540, 960}) { GameCycleController::BeginWithLessons = true; }
    bool Hears(const std::string& words) {
        auto says = [&](const std::string& text) { return text.find(words) != text.npos; };
        return RunUntil([&] { return std::ranges::any_of(Texts(), says); }, 30);
    }
    void Goes() {  // on, by a tap anywhere
        RunSeconds(1, 0.05);
        Tap(vec2(270, 700));
        RunSeconds(1, 0.05);
    }
    void Signs() {
        Press("Glass");
        RunSeconds(1.7, 0.05);
        Release();
    }
    static bool Knows(AuxiliaryTutorialType lesson) { return Tutorial::Instance->IsCompleted(lesson); }
};

TEST_F(FirstSessionTest, ThePlayerSignsAndLearnsByDoing) {
    Start();
    ASSERT_TRUE(EntersGame());
    Keep("Begin");
    ASSERT_TRUE(RunUntil([this] { return Sees("Sign here"); }, 10));
    RunSeconds(1, 0.05);
    Press("Glass");
    RunSeconds(1, 0.05);
    Release();  // too early
    Press("Glass");
    RunSeconds(1, 0.05);
    Keep("Signing");
    EXPECT_TRUE(Sees("Sign here"));
    RunSeconds(0.6, 0.05);
    Release();

    ASSERT_TRUE(Hears("all yours"));
    RunSeconds(1, 0.05);
    Keep("Yours");
    Goes();
    ASSERT_TRUE(Hears("contract"));
    RunSeconds(1, 0.05);
    Keep("Contract");
    Goes();
    EXPECT_TRUE(Knows(new_game_welcome));

    Tap("Ward 103");
    ASSERT_TRUE(Hears("earns money"));
    RunSeconds(1, 0.05);
    Keep("Construction");
    Tap("Build");  // what is lit does its work, and ends the message
    RunSeconds(1, 0.05);
    Keep("Built");
    EXPECT_TRUE(Knows(new_game_construction));
    EXPECT_FALSE(InputController::Instance()->RestrictedMode());
}

// He taps anywhere, and closes the game in the middle of whatever it was about to teach him.
TEST_F(FirstSessionTest, NoTapLocksThePlayerOut) {
    for (int day = 0; day < 3; day++) {
        Start();
        ASSERT_TRUE(EntersGame());
        for (int i = 0; i < 60 && !Loop::Quitting(); i++) {
            if (Sees("Glass")) Signs();
            Tap(vec2(Chance().Int(0, 540), Chance().Int(0, 960)));
            RunSeconds(0.3, 0.05);
        }
        EXPECT_FALSE(InputController::Instance()->RestrictedMode());
        App::GameCycleController->GameSaver().TryCreateAutoSave(true);
    }
    EXPECT_TRUE(Knows(new_game_welcome));
}

}  // namespace
