/*
 * Checks the phases of a day's schedule, first as plain arithmetic on times and then in a running
 * hospital where the clock is moved by hand. A schedule is given an entity, activated for a group,
 * and asked for its active phase after each change of time. The last tests start phases directly
 * on real people and watch what their brains do: roam, hang around or run home.
 */
#include "agents/schedule.h"

#include "agents/brain.h"
#include "agents/hang_around.h"
#include "agents/orderlies.h"
#include "agents/roaming.h"
#include "core/ecs/entity_bindings.h"
#include "core/util/world_object_extensions.h"
#include "modules/block.h"
#include "modules/cell.h"
#include "modules/sector.h"
#include "patients/patient.h"
#include "screens/hospital_test.h"
#include "stage/test_content.h"
#include "world/center_time.h"

using std::chrono::hours;

// Progress is the share of the phase that has passed. From 7 to 12, 8 o'clock is 1 / 5 = 0.2, and
// 11:59 is 299 / 300 = 0.9967 but no longer active. From 22 to 0, 23:58 is 118 / 120 = 0.9833 and
// still active. A phase from 22 to 6 is not active at 23 or at 2, though its progress is counted
// across midnight: 1 / 8 and 4 / 8.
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
// A group without people or a room, so the phases run with nobody to give work to.
struct Nobody : Object, IScheduleHandler {
    ::Agents Agents() const override { return {}; }
    ModuleController* Module() const override { return nullptr; }
};
// The test content comes first among the bases, so it is set up before the hospital is.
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
    // The jumps enter and leave phases several times, and pass from 12 to 21 with none running in
    // between. The phase object and the published info must agree after each of them.
    for (auto [hour, isRunning] : {std::pair{6, false}, {8, true}, {12, false}, {21, false}, {23, true}}) {
        clock.SetTime(hours(hour));
        EXPECT_EQ(bool(schedule->ActivePhase()), isRunning) << hour;
        EXPECT_EQ(schedule->ActiveInfo().Value().has_value(), isRunning) << hour;
    }
    // The phase running since 23 is left as it is, and the schedule no longer hears the clock.
    schedule->Disable();
    clock.SetTime(hours(7));
    EXPECT_TRUE(schedule->ActivePhase());  // nobody ends it any more
}

TEST_F(ScheduleTest, APhaseBeginsOnceWhenTheVisitBeginsAtItsVeryMinute) {
    Nobody group;
    auto schedule = Make<ScheduleController>();
    schedule->SetEntity(rooms->CreateEntity(NameHash("NightShift")));
    CenterTimeController& clock = *center->CenterTimeController();
    clock.SetTime(hours(7));
    schedule->Activate(group);
    Ref<SchedulePhase> first = schedule->ActivePhase();
    ASSERT_TRUE(first);
    // The clock moves on within the same phase. Comparing the objects shows that it was not
    // replaced by a second one.
    clock.SetTime(hours(7) + std::chrono::minutes(1));
    EXPECT_EQ(schedule->ActivePhase(), first);
}

// As developers try a place out.
TEST_F(ScheduleTest, SomebodyWithoutAGuildRoamsUntilAPhaseHasWorkForHim) {
    ModuleController& kitchen = Room("Kitchen");
    kitchen.ForceBuild();
    Wait(0.5);
    std::vector<Weak<SceneObject>> points;
    for (const char* name : {"SpawnPoint1", "SpawnPoint3"})
        points.push_back(WorldObjectExtensions::FindGrandChild(*kitchen.WorldObject(), name));
    Weak<SceneObject> tools = SceneObject::New("tools");
    Weak<DraftRoamingTaskSource> roaming = tools->Add<DraftRoamingTaskSource>();
    roaming->roamingPositions = points;
    roaming->minDistance = 2;
    Weak<DraftAgentsSpawner> spawner = tools->Add<DraftAgentsSpawner>();
    spawner->staffConfigs.emplace_back(NameHash("OrderlyAgent"));
    spawner->staffPoints = {points[0]};
    auto orderlies = [] { return Dimension::Current()->GetEntitiesByType(OrderlyController::ClassAlias); };
    // The hospital may have orderlies of its own, so they are counted before the new one is
    // spawned.
    size_t others = orderlies().size();
    spawner->SpawnStaff();
    ASSERT_EQ(orderlies().size(), others + 1);
    auto agent = MainControllerOf<BaseAgentController>(*orderlies().back());
    // He starts at point 0, so the first place he can go to is point 1, then back, then there
    // again.
    for (int point : {1, 0, 1}) {
        auto isThere = [&] {
            return glm::distance(agent->Transform().World().position, points[point]->World().position) < 0.5f;
        };
        EXPECT_TRUE(RunUntil(isThere, 30)) << point;
    }

    // Started by hand and not by a schedule. It has to win over the roaming source, which he still
    // has.
    Ref<SchedulePhase> phase = HangAroundPhaseCreator().CreateSchedulePhase(&kitchen, {});
    auto isBusy = [&] { return bool(agent->Brain()->CurrentTask<HangAroundTask>()); };
    phase->StartPhase({*agent});
    EXPECT_TRUE(RunUntil(isBusy, 5));
    phase->FinishPhase({*agent});
    // He may finish what he is doing first, hence the long limit.
    EXPECT_TRUE(RunUntil([&] { return !isBusy(); }, 60));
}

TEST_F(ScheduleTest, PatientsRunHomeOnceWhenTheyAreSentThere) {
    CellController& cell = *center->Sectors().front()->Blocks().front()->Cells()[0];
    PatientController& patient = Settle(cell);
    Wait(0.5);
    // Moved away from his cell, or there would be no way home to run.
    patient.MovementBehaviour().PutAt({Room("Admissions").WorldObject()->World().position});
    auto phase = Make<GoBackToCellsSource>(SchedulePhaseInfo{});
    phase->StartPhase({patient});
    EXPECT_TRUE(patient.Brain()->CurrentTask<DraftMoveTask>());
    // The source has handed out its one move and is gone from the brain already, so he isn't sent
    // home a second time.
    EXPECT_FALSE(patient.Brain()->HasTaskSourceOfType<GoBackToCellsSource>());
    EXPECT_TRUE(RunUntil([&] { return !patient.Brain()->CurrentTask<DraftMoveTask>(); }, 60));
    EXPECT_LT(glm::distance(patient.Transform().World().position, cell.SpawnPoint()), 1);
}
