#include <cstdlib>

#include "app/saves/all_saves_controller.h"
#include "engine/system/window.h"
#include "progression/newcomer.h"
#include "progression/tutorial.h"
#include "start/random_tapper.h"
#include "ui/input_controller.h"
#include "ui/ui_manager.h"

static int NumberOf(const char* variable, int usually) {
    const char* number = std::getenv(variable);
    return number ? std::atoi(number) : usually;
}
static auto Players(int usually) {
    int first = NumberOf("WARDKEEPER_SEED", 0);
    return testing::Range(first, first + NumberOf("WARDKEEPER_PLAYERS", usually));
}

// New players who do anything at any moment, also leave, kill the game, save and load: no lesson locks them in or out.
//   WARDKEEPER_SEED=0 WARDKEEPER_PLAYERS=100 WARDKEEPER_MINUTES=30 build/quick/wardkeeper_tests
//   --gtest_filter=*RandomNew*
class RandomNewcomerTest : public Newcomer, public testing::WithParamInterface<int> {
protected:
    RandomNewcomerTest() : Newcomer({270, 480}) { isSeen = false; }
    ~RandomNewcomerTest() override { Window::Resize(window); }

    void DoAnythingFor(double seconds) {
        for (double end = now + seconds; now < end && !HasFailure();) {
            DoAnything();
            if (Loop::Quitting()) Begin("left");
            Pass(0.3);
            NoError();
        }
    }
    void SomebodySensibleTakesOver() {
        ASSERT_TRUE(EntersGame()) << Story();
        auto isFree = [] {
            return IsInGame() && !Tutorial::Instance->IsAnyScenarioActive() &&
                   !InputController::Instance()->RestrictedMode() && !UiManager::Instance()->IsLocked();
        };
        EXPECT_TRUE(PlaysUntil(isFree, 4)) << "Somebody sensible can't take over." << Story();
        NoError();
    }
    std::string Story() const { return fmt::format("\n{}\n{}\n{}", Diary(), deeds, tapper.Story()); }

    int hurry = 150;  // one deed in so many ends the game, or saves, or loads
    std::string deeds;

private:
    void DoAnything() {
        switch (mood.Int(0, hurry)) {
            case 0: return Begin("kill");
            case 1:
                if (IsInGame()) App::GameCycleController->GameSaver().TryCreateAutoSave(true);
                return Begin("save and leave");
            case 2:
                if (!IsInGame()) return;
                deeds += "load; ";
                return App::GameCycleController->HotLoadGame(App::AllSavesController->PreferredAutoSave());
            case 3:
            case 4:
            case 5:
            case 6:
            case 7:
                if (IsInGame()) Act();  // sometimes he does what he is told
                return;
            default: tapper.Act();
        }
    }
    void Begin(const char* how) {
        deeds += fmt::format("{} at {:.0f} s; ", how, now);
        Start();
    }
    void NoError() {
        for (const std::string& error : TakeErrors()) ADD_FAILURE() << error << Story();
    }

    const ivec2 window = Window::Size();
    Random mood{uint64_t(GetParam())};
    RandomTapper tapper{uint64_t(GetParam())};
};
INSTANTIATE_TEST_SUITE_P(, RandomNewcomerTest, Players(2));

TEST_P(RandomNewcomerTest, IsNeverLockedInOrOut) {
    Start();
    DoAnythingFor(NumberOf("WARDKEEPER_MINUTES", 2) * 60);
    SomebodySensibleTakesOver();
}

// The same through one lesson, by somebody who knows all others.
//   WARDKEEPER_SEED=0 WARDKEEPER_PLAYERS=1000 build/quick/wardkeeper_tests --gtest_filter=*RandomLesson*
using RandomLessonTest = RandomNewcomerTest;
INSTANTIATE_TEST_SUITE_P(Lesson, RandomLessonTest, Players(4));

TEST_P(RandomLessonTest, LocksNobodyInOrOut) {
    hurry = 30;
    const std::vector<AuxiliaryTutorialType> lessons = Lessons();
    AuxiliaryTutorialType lesson = lessons[size_t(GetParam()) * 5 % lessons.size()];  // a few take different ones
    ASSERT_TRUE(ComesTo(lesson)) << NameOf(lesson);
    deeds += fmt::format("{} has begun; ", lesson);
    DoAnythingFor(20);
    SomebodySensibleTakesOver();
}
