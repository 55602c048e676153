/*
 * Checks the game's timers: plain ones that end at a fixed time, and managed ones whose work goes
 * on at a speed that may change. Callbacks made by Note write a name and the timer's state into
 * calls, and TakeCalls empties it, so each check sees just what came since the one before. The
 * system completes timers as frames run. A loaded timer gets its callback from Restart, as none is
 * saved with it.
 */
#include "app/time/time_system.h"

#include "app/app_test.h"
#include "app/time/time_scale.h"
#include "core/serialization/binary_serializer.h"

using std::chrono::hours;
using std::chrono::seconds;

class TimeSystemTest : public AppTest {
protected:
    // The scale is static, so a test that raised it would speed up the ones after it.
    ~TimeSystemTest() override { TimeScale::Scale = 1; }
    ITimer::Callback Note(std::string name) {
        return [this, name](ITimer& timer) { calls.push_back(fmt::format("{} {}", name, timer.State())); };
    }
    std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }
    template <class T>
    Ref<T> SaveAndLoad(const T& timer, double secondsAway) {
        // Saved before the time away passes, so the copy has to make up for what it missed. The
        // timer it was taken from goes on beside it.
        std::string bytes = BinarySerializerRuntime::GetBytes(timer);
        Loop::PassRealTime(secondsAway);
        RunFrames(1, 0);
        return BinarySerializerRuntime::LoadFromBytes<T>(bytes);
    }
    using Calls = std::vector<std::string>;
    std::vector<std::string> calls;
};

TEST_F(TimeSystemTest, CompletesTimersAsTheyCome) {
    timeSystem->AddTimer(3.0, Note("late"));
    timeSystem->AddTimer(1.0, Note("early"));
    timeSystem->AddTimer(1.0, Note("early, younger"));
    Ref<SimpleTimer> moved = timeSystem->AddTimer(seconds(10), Note("moved"));
    Ref<SimpleTimer> cancelled = timeSystem->AddTimer(2.0, Note("cancelled"));
    // Due already at noon, when the test starts. The timer its callback adds is due as well and
    // has to end in the same frame.
    timeSystem->AddTimer(Noon, [&](ITimer&) { timeSystem->AddTimer(Noon, Note("from a callback")); });
    EXPECT_EQ(TakeCalls(), Calls{});  // overdue ones too wait for the next frame

    RunFrames(1);
    EXPECT_EQ(TakeCalls(), Calls{"from a callback Expired"});
    cancelled->Cancel();
    // From ten seconds to two, which puts it before the one for three. UpdateTimer then lets the
    // system know of the new finish.
    moved->Adjust(seconds(-8));
    timeSystem->UpdateTimer(*moved);
    EXPECT_NEAR(moved->Progress(), 0, 0.05);
    RunSeconds(5);
    EXPECT_EQ(TakeCalls(), (Calls{"early Expired", "early, younger Expired", "moved Expired", "late Expired"}));
    // The run went about three seconds past its end, but the time left stops at zero and the
    // progress at 1.
    EXPECT_EQ(moved->TimeLeft(), TimeSpan());
    EXPECT_EQ(moved->Progress(), 1);
}

TEST_F(TimeSystemTest, HoldsTimersWhileTimeStandsStill) {
    timeSystem->PauseTime();
    timeSystem->AddTimer(2.0, Note("second"));
    timeSystem->AddTimer(1.0, Note("first"));
    Ref<SimpleTimer> third = timeSystem->AddTimer(3.0, Note("third"));
    RunSeconds(5);
    EXPECT_EQ(TakeCalls(), Calls{});

    timeSystem->FastForward(*third);
    // The second call finds the timer completed and must not call back again.
    timeSystem->FastForward(*third);
    EXPECT_EQ(TakeCalls(), Calls{"third Expired"});

    // Only the completing waited while the clock went on. Both are overdue by now and come in one
    // frame, ordered by their finish and not by when they were added.
    timeSystem->RunTime();
    RunFrames(1);
    EXPECT_EQ(TakeCalls(), (Calls{"first Expired", "second Expired"}));
}

TEST_F(TimeSystemTest, GoesOnWithSavedTimers) {
    Ref<SimpleTimer> timer = timeSystem->AddTimer(hours(2), Note("old"));
    // Keeps the first timer from calling back when its two hours run out during the second
    // absence.
    timeSystem->PauseTime();

    Ref<SimpleTimer> loaded = SaveAndLoad(*timer, 3600);
    loaded->Restart(Note("new"));
    EXPECT_NEAR(loaded->Progress(), 0.5, 0.01);
    EXPECT_EQ(TakeCalls(), Calls{});

    // Overdue: at once, although time stands still, and only once.
    loaded = SaveAndLoad(*timer, 3601);
    // 7201 seconds have passed since the start, against a length of 7200.
    loaded->Restart(Note("new"));
    loaded->Restart(Note("again"));
    EXPECT_EQ(TakeCalls(), Calls{"new ExpiredOnRestart"});
}

TEST_F(TimeSystemTest, PassesFasterInAFasterGame) {
    TimeScale::Scale = 2;
    // At double speed these ten seconds take five and the managed twenty take ten; the checks fall
    // at 4.9, 5.1 and 10.1.
    timeSystem->AddTimer(10.0, Note("simple"));
    auto managed = Make<ManagedTimer>(20.0f, 1.0f, Note("managed"));
    managed->Start();
    RunSeconds(4.9);
    EXPECT_EQ(TakeCalls(), Calls{});
    RunSeconds(0.2);
    EXPECT_EQ(TakeCalls(), Calls{"simple Expired"});
    RunSeconds(5);
    EXPECT_EQ(TakeCalls(), Calls{"managed Expired"});

    managed = Make<ManagedTimer>(100.0f, 1.0f);
    managed->Start();
    RunSeconds(10);
    TimeScale::SetTimeScale(1);  // what is done stays done
    RunSeconds(10);
    // Ten seconds at double speed and ten at single speed make 30 of 100.
    EXPECT_NEAR(managed->Progress(), 0.3, 0.01);
}

TEST_F(TimeSystemTest, ChangesItsFinishWithTheSpeedOfTheWork) {
    auto timer = Make<ManagedTimer>(100.0f, 0.0f, Note("built"));
    timer->Start();
    // Without speed there is no end, so a far one stands in for it. The estimate reckons with a
    // speed of 1.
    EXPECT_EQ(timer->TimeLeft(), std::chrono::days(5555));
    EXPECT_EQ(timer->EstimatedTimeLeft(), seconds(100));
    RunSeconds(10);
    EXPECT_EQ(timer->Progress(), 0);

    timer->SetTimeScale(1);
    RunSeconds(50);
    EXPECT_NEAR(timer->Progress(), 0.5, 0.01);
    // 50 seconds of work are left and go by five times as fast, so they take 10.
    timer->SetTimeScale(5);
    EXPECT_NEAR(TotalSeconds(timer->TimeLeft()), 10, 0.1);

    Ref<ManagedTimer> loaded = SaveAndLoad(*timer, 4);
    // The four seconds away did 20 of the work, so 50 becomes 70, and the other 30 take 6 seconds.
    // The first timer ran all the while and ends by then, too.
    loaded->Restart(seconds(4), Note("loaded"));
    EXPECT_NEAR(loaded->Progress(), 0.7, 0.01);
    RunSeconds(6.1);
    EXPECT_EQ(TakeCalls(), (Calls{"built Expired", "loaded Expired"}));
    EXPECT_EQ(loaded->Progress(), 1);
}

TEST_F(TimeSystemTest, AClockThatWasWrongKeepsNoBuilderForYears) {
    // Both timers start 10000 hours ahead of the clock they are restarted under. Waiting for their
    // old finish would take over a year, yet they have to end within their own 100 seconds.
    App::ServerTimeController->AddCheatTimeShift(hours(10000));
    auto timer = Make<ManagedTimer>(100.0f, 1.0f);
    timer->Start();
    Ref<ManagedTimer> loaded = SaveAndLoad(*timer, 0);
    Ref<SimpleTimer> simple = SaveAndLoad(*timeSystem->AddTimer(100.0), 0);
    App::ServerTimeController->ResetCheatTimeShift();
    loaded->Restart({}, Note("built"));
    simple->Restart(Note("cooled down"));
    RunSeconds(101);
    EXPECT_THAT(TakeCalls(), testing::UnorderedElementsAre("built Expired", "cooled down Expired"));
}

TEST_F(TimeSystemTest, SavesTimersAsOldSavesHoldThem) {
    SimpleTimer timer(DateTime(TimeSpan(1)), DateTime(TimeSpan(2)), {}, "Ab");
    // The text with its length in front, then start and finish in eight bytes each, the lowest
    // byte first.
    EXPECT_EQ(Saved(timer), "02 41 62 01 00 00 00 00 00 00 00 02 00 00 00 00 00 00 00 01");
    // The speed comes first, 1 as a float; the length of 2 follows as the third number.
    EXPECT_EQ(Saved(ManagedTimer(2, 1)), "00 00 80 3F 00 00 00 00 00 00 00 40 01 00 00 00 00 00 00 00 00");
}

TEST_F(TimeSystemTest, IsSilentOnceTheGameIsClosed) {
    timeSystem->AddTimer(1.0, Note("never"));
    timeSystem->Disable();
    RunSeconds(2);
    EXPECT_EQ(TakeCalls(), Calls{});
}
