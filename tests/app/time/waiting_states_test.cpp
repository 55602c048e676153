/*
 * Runs each kind of waiting state to its own end, through a completing interruption and through a
 * cancelling one. Those that go by game time first have to hold while that time is paused.
 */
#include "core/state_machines/waiting_states.h"

#include "app/app_test.h"
#include "app/time/timer_states.h"

using WaitingStatesTest = AppTest;

TEST_F(WaitingStatesTest, EndWhenTheirTimeIsOverOrAtOnceWhenInterrupted) {
    struct {
        const char* what;
        // A function, because each run needs a state of its own and the date has to be reckoned
        // from the moment that run begins.
        std::function<Ref<IStackState>()> make;
        double seconds;  // 0: never
        bool byGameTime = false;
    } cases[] = {
        {"frame time", [] { return Make<WaitState>(2.0f); }, 2},
        {"frames", [] { return Make<WaitForFramesState>(60); }, 1},
        {"nothing", [] { return Make<WaitForCancellationState>(); }, 0},
        {"game time", [] { return Make<WaitTimerState>(2.f); }, 2, true},
        {"a date", [] { return Make<WaitDateTimeState>(App::Time() + std::chrono::seconds(2)); }, 2, true},
    };
    for (auto& [what, make, seconds, byGameTime] : cases) {
        // Stays so for the states that go by frames, which have to end all the same.
        timeSystem->PauseTime();
        if (byGameTime) {
            Run({make()});
            RunSeconds(3);
            EXPECT_FALSE(sequence->IsFinished()) << what;
            timeSystem->RunTime();
            RunFrames(1);
            EXPECT_TRUE(sequence->IsCompleted()) << what;
        }
        Run({make()});
        RunSeconds(seconds - 0.1);
        EXPECT_FALSE(sequence->IsFinished()) << what;
        RunSeconds(0.2);
        // The one marked 0 must still be waiting here, so it is cancelled below.
        EXPECT_EQ(sequence->IsCompleted(), seconds > 0) << what;
        sequence->Cancel();
        for (InterruptionMode mode : {InterruptionMode::Complete, InterruptionMode::Cancel}) {
            Run({make()});
            sequence->Interrupt(mode);
            EXPECT_TRUE(sequence->IsFinished()) << what;
            EXPECT_EQ(sequence->IsCompleted(), mode == InterruptionMode::Complete) << what;
        }
    }
}
