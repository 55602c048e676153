#include "progression/newcomer.h"

#include <algorithm>

#include "engine/base/random.h"
#include "progression/tutorial.h"
#include "world/center_controller.h"
#include "world/input_controller.h"

using enum AuxiliaryTutorialType;

namespace {

struct FirstSessionTest : Newcomer {
    bool Hears(const std::string& words) {
        auto says = [&](const std::string& text) { return text.find(words) != text.npos; };
        return RunUntil([&] { return std::ranges::any_of(Texts(), says); }, 30);
    }
};

TEST_F(FirstSessionTest, ThePlayerSignsAndLearnsByDoing) {
    Start();
    ASSERT_TRUE(EntersGame());
    ASSERT_TRUE(RunUntil([this] { return Sees("Sign here"); }, 10));
    RunSeconds(1, 0.05);
    Press("Glass");
    RunSeconds(1, 0.05);
    Release();  // too early
    Press("Glass");
    RunSeconds(1, 0.05);
    EXPECT_TRUE(Sees("Sign here"));
    RunSeconds(0.6, 0.05);
    Release();

    ASSERT_TRUE(Hears("all yours"));
    Act();
    ASSERT_TRUE(Hears("contract"));
    Act();
    EXPECT_TRUE(Knows(new_game_welcome));

    Tap("Ward 103");
    ASSERT_TRUE(Hears("earns money"));
    RunSeconds(1, 0.05);
    Tap("Build");  // what is lit does its work, and ends the message
    RunSeconds(1, 0.05);
    EXPECT_TRUE(Knows(new_game_construction));
    EXPECT_FALSE(InputController::Instance()->RestrictedMode());
}

// From the signature to the second hospital, as somebody plays who follows the contract.
TEST_F(FirstSessionTest, EachLessonComesInItsTimeAndIsShort) {
    isTellingAll = true;
    Start();
    ASSERT_TRUE(EntersGame());
    for (AuxiliaryTutorialType lesson :
         {new_game_welcome, new_game_information, new_game_patron, new_game_construction, new_game_resources,
          new_game_special_patients, new_game_outbreak, new_game_cured, new_game_final, new_game_store_collection})
        ASSERT_TRUE(PlaysUntil([=] { return Knows(lesson); }, 20)) << NameOf(lesson) << "\n" << Diary();

    Game::GetCenter(CenterType::Center2)->TryUnlock();
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    ASSERT_TRUE(Hears("goes on earning"));
    Act();
    EXPECT_TRUE(PlaysUntil([] { return Knows(relocation_center_2); }, 1));
    for (const auto& [lesson, seconds] : took) EXPECT_LT(seconds, 60) << NameOf(lesson);
    if (isSeen) fmt::print("{}", Diary());
}

}  // namespace
