#include "agents/schedule.h"

#include "screens/hospital_test.h"
#include "stage/test_content.h"
#include "world/center_time.h"

using std::chrono::hours;

TEST(SchedulePhaseTest, EndsAMinuteBeforeTheNextOne) {
    struct Case {
        IntradayTime from, to, now;
        bool isActive;
        float progress;
    };
    for (const Case& c : {Case{{7}, {12}, {8}, true, 0.2f}, Case{{7}, {12}, {11, 59}, false, 0.9967f},
                          Case{{22}, {0}, {23, 58}, true, 0.9833f}, Case{{22}, {6}, {23}, false, 0.125f},
                          Case{{22}, {6}, {2}, false, 0.5f}}) {
        SchedulePhaseInfo phase{c.from, c.to, nullptr, {}};
        EXPECT_EQ(phase.IsActiveAt(c.now), c.isActive) << c.now.ToString();
        EXPECT_NEAR(phase.Progress(c.now.ToTimeSpan()), c.progress, 0.001) << c.now.ToString();
    }
}

namespace {
struct Nobody : Object, IScheduleHandler {
    ::Agents Agents() const override { return {}; }
    ModuleController* Module() const override { return nullptr; }
};
struct ScheduleTest : TestContent, HospitalTest {};
}  // namespace

// Who comes back at night finds no phase that began yesterday; its end must do no harm then.
TEST_F(ScheduleTest, PhasesFollowTheClock) {
    Nobody group;
    auto schedule = Make<ScheduleController>();
    schedule->SetEntity(rooms->CreateEntity(NameHash("NightShift")));
    CenterTimeController& clock = *center->CenterTimeController();
    clock.SetTime(hours(2));
    schedule->Activate(group);
    EXPECT_FALSE(schedule->ActivePhase());
    for (auto [hour, isRunning] : {std::pair{6, false}, {8, true}, {12, false}, {21, false}, {23, true}}) {
        clock.SetTime(hours(hour));
        EXPECT_EQ(bool(schedule->ActivePhase()), isRunning) << hour;
        EXPECT_EQ(schedule->ActiveInfo().Value().has_value(), isRunning) << hour;
    }
    schedule->Disable();
    clock.SetTime(hours(7));
    EXPECT_TRUE(schedule->ActivePhase());  // nobody ends it any more
}
