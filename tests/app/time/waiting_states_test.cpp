#include "app/time/waiting_states.h"

#include "app/app_test.h"
#include "progression/time_scale.h"

using WaitingStatesTest = AppTest;

TEST_F(WaitingStatesTest, WaitEachByItsOwnClock) {
    struct {
        const char* what;
        std::function<Ref<IStackState>()> make;
        double paused, running;  // seconds until it is done, with game time standing still or running; 0: never
    } cases[] = {
        {"frame time", [] { return Make<WaitState>(2.0f); }, 2, 2},
        {"frames", [] { return Make<WaitForFramesState>(60); }, 1, 1},
        {"a timer", [] { return Make<WaitTimerState>(4.0f); }, 0, 2},
        {"a date", [] { return Make<WaitDateTimeState>(App::Time() + Seconds(3)); }, 0, 3},
        {"a date long past", [] { return Make<WaitDateTimeState>(DateTime()); }, 0, 0.02},
        {"nothing", [] { return Make<WaitForCancellationState>(); }, 0, 0},
    };
    TimeScale::Scale = 2;
    for (auto& [what, make, paused, running] : cases) {
        for (bool timeRuns : {false, true}) {
            timeRuns ? timeSystem->RunTime() : timeSystem->PauseTime();
            double expected = timeRuns ? running : paused;
            Run({make()});
            double started = Loop::FrameTime();
            while (!sequence->IsFinished() && Loop::FrameTime() < started + 5) RunFrames(1);
            EXPECT_EQ(sequence->IsCompleted(), expected > 0) << what;
            if (expected > 0) {
                EXPECT_NEAR(Loop::FrameTime() - started, expected, 0.04) << what;
            }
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
