#include "app/time/waiting_states.h"

#include "app/app_test.h"
#include "progression/time_scale.h"

using WaitingStatesTest = AppTest;

TEST_F(WaitingStatesTest, WaitEachByItsOwnClock) {
    struct {
        const char* what;
        Ref<IStackState> state;
        double paused, running;  // seconds until it is done, with game time standing still or running; 0: never
    } cases[] = {
        {"frame time", Make<WaitState>(2.0f), 2, 2},
        {"frames", Make<WaitForFramesState>(60), 1, 1},
        {"a timer", Make<WaitTimerState>(4.0f), 0, 2},
        {"a date", Make<WaitDateTimeState>(App::Time() + Seconds(3)), 0, 3},
        {"a date long past", Make<WaitDateTimeState>(Noon - Seconds(3)), 0, 0.02},
        {"nothing", Make<WaitForCancellationState>(), 0, 0},
    };
    TimeScale::Scale = 2;
    for (bool paused : {true, false}) {
        for (auto& [what, state, whilePaused, whileRunning] : cases) {
            if (paused) timeSystem->PauseTime();
            else timeSystem->RunTime();
            double expected = paused ? whilePaused : whileRunning;
            if (std::string_view(what) == "a date") state = Make<WaitDateTimeState>(App::Time() + Seconds(3));
            Run({state});
            double started = Loop::FrameTime();
            while (!sequence->IsFinished() && Loop::FrameTime() < started + 5) RunFrames(1);
            EXPECT_EQ(sequence->IsCompleted(), expected > 0) << what;
            if (expected > 0) EXPECT_NEAR(Loop::FrameTime() - started, expected, 0.04) << what;
            sequence->Cancel();
        }
    }
    TimeScale::Scale = 1;
}

TEST_F(WaitingStatesTest, EndAtOnceWhenInterrupted) {
    for (InterruptionMode mode : {InterruptionMode::Complete, InterruptionMode::Cancel}) {
        Run({Make<WaitTimerState>(1.0f), Make<WaitState>(1.0f)});
        sequence->Interrupt(mode);
        EXPECT_TRUE(sequence->IsFinished());
        EXPECT_EQ(sequence->IsCompleted(), mode == InterruptionMode::Complete);
        RunSeconds(3);  // the dropped timer reports to nobody
    }
}
