/*
 * Checks the shuttle stops from the first booked seat to the shuttle's return, and how passengers
 * are shared out between two stops. A passenger books a seat, enters, and gives the booking back;
 * Depart then brings in the fare and starts the trip. The trip ends by the server's clock, which
 * Pass moves on, whether the game is running or has to be loaded again.
 */
#include "events/shuttle_stop.h"

#include "agents/brain.h"
#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/game.h"
#include "app/time/server_time.h"
#include "core/serialization/binary_serializer.h"
#include "engine/flow/task.h"
#include "screens/hospital_test.h"
#include "stage/picture.h"
#include "world/camera_controller.h"

namespace {

using enum TransportStatus;

struct ShuttleStopTest : HospitalTest {
    ShuttleStopTest() : HospitalTest(Picture::AreWanted() ? ivec2(540, 960) : ivec2(270, 480), CenterType::Event2) {
        gems->AddGems(1000, {});
    }
    ShuttleStopController& Stop(int number = 1) {
        return dynamic_cast<ShuttleStopController&>(Room(fmt::format("Event2ShuttleStop{}", number)));
    }
    // Moves the clock and runs no frame, so a test has to run frames or reload before anything can
    // come of it.
    static void Pass(double minutes) { App::ServerTimeController->AddCheatTimeShift(Seconds(minutes * 60)); }
    void See(const std::string& name, float zoom = 20) {
        if (!Picture::AreWanted()) return;
        CameraController::FocusOn(Stop().WorldObject()->World().position);
        CameraController::SetZoomSpeedBased(zoom, 1000);
        Wait(0.6);
        Keep(name);
    }
};

}  // namespace

TEST_F(ShuttleStopTest, PassengersPayWhenAnOrderlyTakesThemHome) {
    // An empty shuttle does not leave.
    EXPECT_FALSE(Stop().SendToTrip());
    Ref<Booking> seat = Stop().BookSeat();
    ASSERT_TRUE(seat);
    EXPECT_TRUE(Stop().EnterShuttleOnline());
    // He is aboard by now and would count twice if he kept his booking: of 2 seats, 1 is left.
    seat->GiveBack();
    EXPECT_EQ(Stop().SeatsLeftForBooking(), 1);
    See("ShuttleWaits");
    Ref<Booking> late = Stop().BookSeat();
    EXPECT_FALSE(Stop().BookSeat());

    int before = gems->GemsLeft();
    Open("Event2ShuttleStop1");
    Keep("ShuttleSheet");
    Tap("Depart");
    EXPECT_EQ(gems->GemsLeft(), before + 1);
    Wait(3.2);
    See("ShuttleLeaves", 26);
    EXPECT_EQ(Stop().Status(), InTheTrip);
    EXPECT_FALSE(Stop().EnterShuttleOnline());  // he comes too late
    late->GiveBack();

    Pass(41);
    RunFrames(3);
    Wait(4.5);
    See("ShuttleLands", 26);
    ASSERT_TRUE(RunUntil([&] { return Stop().Status() == Preparing; }, 20));
    EXPECT_EQ(Stop().SeatsLeftForBooking(), 2);
    // The fare came in at departure, and the landing adds nothing to it.
    EXPECT_EQ(gems->GemsLeft(), before + 1);

    // One that was due while nobody played waits, empty.
    ASSERT_TRUE(Stop().EnterShuttleOnline() && Stop().SendToTrip());
    std::string saved = BinarySerializerRuntime::GetBytes(*rooms);
    Reload(saved);
    EXPECT_EQ(Stop().Status(), InTheTrip);
    Pass(41);
    // These bytes were saved during the trip, so it is the loading that has to notice that the
    // time is up.
    Reload(saved);
    EXPECT_EQ(Stop().Status(), Preparing);
    EXPECT_EQ(Stop().Passengers(), 0);
}

TEST_F(ShuttleStopTest, TheNextPassengerGoesWhereHeIsWorthMostAndFillsAShuttle) {
    Stop(2).ForceBuild();
    RunFrames(2);
    auto& second = dynamic_cast<FacilityBehaviour&>(*Stop(2).Facilities()[0]);
    second.Upgrade(true).Forget();
    RunFrames(2);
    ASSERT_EQ(Stop(2).Capacity(), 3);
    EXPECT_EQ(TopPriorityShuttle().Get(), &Stop());  // the same price, and fewer seats
    EXPECT_EQ(DistributePassengersOffline(1), 0);
    EXPECT_EQ(Stop().Passengers(), 1);
    Wait(0.6);
    EXPECT_FALSE(Sees("Depart"));
    // One aboard and one booked fill both seats of the first stop, so the next choice falls on the
    // second.
    Ref<Booking> seat = TopPriorityShuttle()->BookSeat();
    EXPECT_EQ(TopPriorityShuttle().Get(), &Stop(2));
    seat = nullptr;
    // The booking just dropped is free again, so 4 of the 5 seats are open: 4 of the 10 get in and
    // 6 are left over.
    EXPECT_EQ(DistributePassengersOffline(10), 6);
    EXPECT_EQ(Stop().Passengers() + Stop(2).Passengers(), 5);
    EXPECT_FALSE(TopPriorityShuttle());
    Wait(0.6);
    EXPECT_TRUE(Sees("Depart"));  // nobody else comes: its sign calls the player
}
