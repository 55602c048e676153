/*
 * Measures how long one may play before the game asks for something, and compares that with the
 * limits that `Calm` holds. `MinutesOfPlay` answers whatever else comes up, waits for an element
 * that wants something, closes it and returns the minutes, so calls in a row measure one pause
 * after another.
 */
#include "app/calm.h"

#include "app/game_test.h"
#include "economy/balancy.h"
#include "engine/flow/loop.h"
#include "ui/ui_manager.h"

namespace {

class CalmTest : public GameTest {
protected:
    CalmTest() {
        isCalm = offersOpen = true;
        isSeen = false;
        BalancyManager::Service() = {};
    }
    static Calm& Rule() { return *Calm::Instance(); }
    static bool IsAsked() {
        return std::ranges::any_of(UiManager::Instance()->elementInfos, [](const UiElementInfo& info) {
            return info.wants && UiManager::Instance()->IsShowing(info.elementType);
        });
    }
    double MinutesOfPlay() {  // until something wants something; it is closed then
        double begin = Loop::RealTime();
        // After 3600 seconds the loop gives up and about 60 minutes are returned.
        while (!IsAsked() && Loop::RealTime() < begin + 3600) {
            UiManager::Instance()->AnswerWhatCameByItself();  // gifts and results
            if (UiManager::Instance()->IsShowing(UiElementType::Tutorial)) Tap(vec2(135, 240));
            RunSeconds(2, 1);
        }
        double minutes = (Loop::RealTime() - begin) / 60;
        RunSeconds(1, 0.25);
        Back();
        RunSeconds(1, 0.25);
        return minutes;
    }
};

TEST_F(CalmTest, OnePlaysFirstAndIsAskedForOneThingAtATime) {
    Start();
    ASSERT_TRUE(EntersGame());
    EXPECT_NEAR(MinutesOfPlay(), Rule().firstMinutes, 0.5);
    EXPECT_NEAR(MinutesOfPlay(), Rule().minutesBetween, 0.5);

    SaveWith(0);
    Start();
    ASSERT_TRUE(EntersGame());
    // This stops 6 seconds short of the limit. The 60 seconds with the finger down lead well past
    // it, so only the finger holds the question back, and it must come within 12 seconds of the
    // release.
    RunSeconds((Rule().minutesOfPlay - 0.1) * 60, 1);
    Press(vec2(135, 240));
    RunSeconds(60, 1);
    EXPECT_FALSE(IsAsked());  // his finger is on the hospital
    Release();
    EXPECT_LT(MinutesOfPlay(), 0.2);
}

}  // namespace
