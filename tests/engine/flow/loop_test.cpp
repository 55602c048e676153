/*
 * Runs the loop by hand with chosen frame lengths and checks when timers, focus events and the end
 * of the loop come. Tick makes a callback that notes FrameTime, so ticks tells both how often and
 * when a timer fired.
 */
#include "engine/flow/loop.h"

#include "engine/scene/scene_object.h"

#include "stage/engine_test.h"

using testing::ElementsAre;

struct LoopTest : EngineTest {
    std::vector<double> ticks;
    Subscriptions subscriptions;
    std::function<void()> Tick() {
        return [this] { ticks.push_back(FrameTime()); };
    }
};

TEST_F(LoopTest, IntervalKeepsItsBeatAndDropsWhatALongFrameMissed) {
    subscriptions += Every(15.37, Tick());
    // 47 seconds hold the beats 15.37, 30.74 and 46.11, and a tick comes up to a frame late. The
    // later frame of 40 seconds spans 61.48 and 76.85 but gives a single tick.
    RunFrames(4700, 0.01);
    ASSERT_EQ(ticks.size(), 3u);
    EXPECT_NEAR(ticks[0], 15.37, 0.011);
    EXPECT_NEAR(ticks[2], 46.11, 0.011);
    RunFrames(1, 40);
    EXPECT_EQ(ticks.size(), 4u);
}

TEST_F(LoopTest, TimersFireEarliestFirstAndNeverInTheFrameThatMadeThem) {
    std::string order;
    auto say = [&](char c) { return [&order, c] { order += c; }; };
    subscriptions += After(0.3, say('c'));
    subscriptions += After(0.1, say('a'));
    subscriptions += After(0.2, [&] {
        order += 'b';
        // Due at once, yet made inside the frame, so it waits for the next one, even one of length
        // 0.
        subscriptions += After(0, say('d'));
    });
    RunFrames(1, 1);
    EXPECT_EQ(order, "abc");
    RunFrames(1, 0);
    EXPECT_EQ(order, "abcd");
}

TEST_F(LoopTest, TimerOfThirtyDaysFiresAfterThirtyDays) {
    constexpr double day = 86400;
    subscriptions += After(30 * day, Tick());
    RunFrames(30 * 24 - 1, 3600);
    EXPECT_TRUE(ticks.empty());
    RunFrames(1, 3600);
    EXPECT_THAT(ticks, ElementsAre(30 * day));
}

TEST_F(LoopTest, FrameTimersCountFrames) {
    subscriptions += AfterFrames(2, Tick());
    subscriptions += EveryFrames(3, Tick());
    RunFrames(7, 1);
    EXPECT_THAT(ticks, ElementsAre(2, 3, 6));
}

TEST_F(LoopTest, StoppedInAFrameItStopsAtItsEnd) {
    struct Stopper : Behaviour {
        void OnUpdate(float) override { Loop::Stop(); }
    };
    SceneObject::New("stopper")->Add<Stopper>();
    SceneObject::New("other")->Add<Stopper>();
    subscriptions += After(1, Tick());
    RunFrames(1, 0.5);
    EXPECT_TRUE(Loop::Ended() && Loop::Quitting());
    RunFrames(1, 1);
    // Due at 1, which the second frame would have passed on its way to 1.5, had the loop not
    // ended.
    EXPECT_TRUE(ticks.empty());
}

TEST_F(LoopTest, EndedTimersAreSilentAndThrowingOnesLiveOn) {
    Subscription ended = After(1, Tick());
    ended.End();
    subscriptions += Every(1, [&] { throw Error("Tick"); });
    RunFrames(2, 1);
    EXPECT_TRUE(ticks.empty());
    EXPECT_EQ(TakeErrors().size(), 2u);
}

TEST_F(LoopTest, AbsenceIsSeenBetweenLosingAndGainingFocus) {
    std::vector<double> seen;
    subscriptions += Loop::OnFocus().Subscribe([&] { seen.push_back(Loop::RealTime()); });
    RunFrames(1, 1);
    Loop::SetFocus(false);
    Loop::PassRealTime(119);
    Loop::SetFocus(true);
    EXPECT_THAT(seen, ElementsAre(1, 120));
    // The 119 seconds pass in real time alone; frame time stays at the one second that was run.
    EXPECT_EQ(FrameTime(), 1);
}

TEST_F(LoopTest, ATimeThatIsNoNumberHoldsNobodyUp) {
    int fired = 0;
    // Comparisons with NAN are false, so an order by due time could break and block the timer
    // behind it.
    subscriptions += After(NAN, [&] { fired++; });
    subscriptions += Every(NAN, [&] { fired += 10; });
    subscriptions += After(0.5, [&] { fired += 100; });
    RunFrames(2, 1);
    EXPECT_GE(fired, 111);
}

TEST_F(LoopTest, SleepOfTheMachineIsAnAbsenceAndNoLongFrame) {
    std::vector<double> focus;  // when it was lost and gained, by real time
    subscriptions += Loop::OnFocus().Subscribe([&] { focus.push_back(Loop::RealTime()); });
    // Of 121.5 seconds the machine slept 121; just the remaining 0.5 goes into the frame.
    Loop::Turn(121.5, 121);
    EXPECT_THAT(focus, ElementsAre(0, 121));
    EXPECT_DOUBLE_EQ(Loop::RealTime(), 121.5);
    EXPECT_DOUBLE_EQ(FrameTime(), .5);

    Loop::PassRealTime(200);  // a minimised window has told of it
    // 200 of the 200.5 seconds are already accounted for, so the sleep raises no second absence
    // and the frame adds 0.5.
    Loop::Turn(200.5, 150);
    EXPECT_EQ(focus.size(), 2u);
    EXPECT_DOUBLE_EQ(FrameTime(), 1);
}
