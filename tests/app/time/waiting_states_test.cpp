#include "core/state_machines/waiting_states.h"

#include "app/app_test.h"

using WaitingStatesTest = AppTest;

TEST_F(WaitingStatesTest, EndWhenTheirTimeIsOverOrAtOnceWhenInterrupted) {
    struct {
        const char* what;
        std::function<Ref<IStackState>()> make;
        double seconds;  // 0: never
    } cases[] = {
        {"frame time", [] { return Make<WaitState>(2.0f); }, 2},
        {"frames", [] { return Make<WaitForFramesState>(60); }, 1},
        {"nothing", [] { return Make<WaitForCancellationState>(); }, 0},
    };
    timeSystem->PauseTime();
    for (auto& [what, make, seconds] : cases) {
        Run({make()});
        RunSeconds(seconds - 0.1);
        EXPECT_FALSE(sequence->IsFinished()) << what;
        RunSeconds(0.2);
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
