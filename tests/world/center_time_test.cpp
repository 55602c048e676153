/*
 * Checks the clock of a center by itself, without a running game: how fast it goes, and when the
 * calls scheduled for a time of day are made. The fixture builds the clock from a small blueprint
 * and lets it run. Scheduled calls write their names into one string, and a test passes game time
 * in a single frame and compares the string with the order it expects. A stretch of time includes
 * its beginning and leaves out its end, on which many of the expected strings rest.
 */
#include "world/center_time.h"

#include "app/app_test.h"
#include "app/time/time_scale.h"
#include "core/ecs/entity_bindings.h"
#include "engine/base/name_hash.h"
#include "world/center_time_steps.h"

using std::chrono::hours;
using std::chrono::minutes;
using std::chrono::seconds;

namespace {

class CenterTimeTest : public AppTest {
protected:
    CenterTimeTest() {
        // The days are the day of the month and nothing to be added to the first: 9 gives the 9th
        // of April, at 7:30.
        Author("Clock", R"({ "is": "EntityBuilder", "components": [ { "is": "CenterTimeSettings",
            "year": 2031, "month": 4, "timeInterval": { "days": 9, "hours": 7, "minutes": 30 } } ] })");
        clock = GetOrCreateController<CenterTimeController>(*general->CreateEntity(NameHash("Clock")));
        clock->OnAfterCreated();
        clock->Activate();
        clock->RunTime();
    }
    // The scale is static and would otherwise reach into the tests that follow.
    ~CenterTimeTest() override { TimeScale::Scale = 1; }

    // Schedules a call that adds the name and a space to calls. The name is captured by copy, as
    // the call comes long after this returns. The timestamp is handed back so that a test can
    // cancel it.
    Ref<IntradayTimestamp> Note(std::string name, TimeSpan at, bool repeat = true) {
        return clock->Schedule(at, repeat, [this, name](IntradayTimestamp&) { calls += name + ' '; });
    }
    // The clock runs 120 times as fast as real time, so two minutes need a frame of one second.
    // Takes the string and empties it, so each result holds only the calls of its own stretch.
    std::string Pass(TimeSpan time) {  // in one frame
        RunFrames(1, TotalSeconds(time) / 120);
        return std::exchange(calls, {});
    }
    TimeSpan Now() { return clock->CenterTimeOfDay(); }

    Ref<CenterTimeController> clock;
    std::string calls;
};

// Twelve minutes are 720 seconds, times 120 makes 86,400, a whole day. By the same factor two
// hours take 7,200 / 120 = 60 real seconds, and half a real hour makes 60 game hours.
TEST_F(CenterTimeTest, ADayLastsTwelveMinutes) {
    EXPECT_EQ(clock->CenterDateTime(), Date(2031, 4, 9, 7, 30));
    RunSeconds(12 * 60, 0.5);
    EXPECT_EQ(clock->CenterDateTime(), Date(2031, 4, 10, 7, 30));
    EXPECT_EQ(clock->ToRealTime(hours(2)), minutes(1));
    EXPECT_EQ(CenterTimeController::GameHours(0.5f), 60);

    clock->PauseTime();
    RunSeconds(5);
    EXPECT_EQ(Now(), hours(7) + minutes(30));
}

TEST_F(CenterTimeTest, WhatIsDueIsCalledOnceAndInOrder) {
    // From 23:59:30 two minutes lead over midnight to 0:01:30, so the call at 0:02 is left for the
    // next stretch. The notes are made out of order, since the clock has to sort them.
    clock->SetTime(hours(24) - seconds(30));
    Note("00:01", minutes(1));
    Note("23:59:45", hours(24) - seconds(15));
    Note("00:02", minutes(2));
    Note("00:00", {});
    Note("once", seconds(30), false);
    Note("never", seconds(30))->Cancel();
    EXPECT_EQ(Pass(minutes(2)), "23:59:45 00:00 once 00:01 ");
    EXPECT_EQ(Pass(hours(23)), "00:02 ");
    EXPECT_EQ(Pass(minutes(59)), "23:59:45 00:00 ");
    // From 0:00:30 to the same time two days later in one frame: each repeating call comes twice,
    // day by day, and the one that was made only once stays away.
    EXPECT_EQ(Pass(hours(48)), "00:01 00:02 23:59:45 00:00 00:01 00:02 23:59:45 00:00 ");
}

// A new game, a load and income all fall on full hours.
TEST_F(CenterTimeTest, NothingIsLostAtAnExactTime) {
    Note("before", hours(8) - minutes(1), false);
    for (const char* name : {"A", "B", "C", "D", "E"}) Note(name, hours(8));
    EXPECT_EQ(Pass(minutes(30)), "before ");  // lands on 8:00 sharp: those wait for the next frame
    // Five names of two characters each make 10, whatever their order. The order among calls of
    // the same time isn't prescribed, but it must be the same the next day.
    std::string all = Pass(seconds(2));
    EXPECT_EQ(all.size(), 10u) << all;
    EXPECT_EQ(Pass(hours(2)), "");

    // Going from 10:00:02 back to 8:00 by setting the time makes no calls by itself. What is due
    // at eight comes with the next frame, as if the hour had been reached normally.
    clock->SetTime(hours(8));  // across midnight, on the same date
    EXPECT_EQ(std::exchange(calls, {}), "");
    EXPECT_EQ(Pass(seconds(2)), all);
    EXPECT_EQ(clock->CenterDateTime(), Date(2031, 4, 9, 8, 0, 2));
}

TEST_F(CenterTimeTest, CallsMayChangeWhatIsScheduled) {
    // Declared first because the lambda refers to it, and filled only after that lambda is
    // scheduled. No time passes in between, so it is set when the call comes.
    Ref<IntradayTimestamp> second;
    clock->Schedule(hours(8), false, [&](IntradayTimestamp&) {
        second->Cancel();
        Note("later", hours(8) + seconds(1));
    });
    second = Note("second", hours(8) + seconds(2));
    // Both times lie within this hour, yet nothing is noted: the cancelled call is dropped though
    // it was already due, and the one added during the frame has to wait until its time comes
    // round again.
    EXPECT_EQ(Pass(hours(1)), "");
    EXPECT_EQ(Pass(hours(24) - seconds(2)), "later ");
}

// The call that throws comes first, and the one a second later in the same frame must still be
// made. The error is reported once instead of ending the frame.
TEST_F(CenterTimeTest, OneMistakeTakesNoOtherCallAlong) {
    clock->Schedule(hours(8), false, [](IntradayTimestamp&) { throw Error("a mistake"); });
    Note("income", hours(8) + seconds(1));
    EXPECT_EQ(Pass(hours(1)), "income ");
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(CenterTimeTest, ADelayEndsOnAWholeMinute) {
    struct Case {
        TimeSpan now, delay, expected;
    };
    // 23:50 and 20 minutes wrap over midnight to 0:10. 10:15:30 and 20 seconds make 10:15:50,
    // which is cut down to 10:15 and not rounded up.
    for (const Case& one : {Case{hours(23) + minutes(50), minutes(20), minutes(10)},
                            Case{hours(10) + minutes(15) + seconds(30), seconds(20), hours(10) + minutes(15)}}) {
        clock->SetTime(one.now);
        EXPECT_EQ(clock->ScheduleOnceAfterTime(one.delay, {})->timeSpan, one.expected);
    }
}

}  // namespace
