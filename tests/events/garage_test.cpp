/*
 * Follows the car of the event's garages from wreck to ready, out on its trip, back with gems and
 * to a wreck again, and checks the lesson that teaches this. The fixture sets up a hospital with
 * money and running time and reaches garages and their pieces by number. Two clocks matter: Pass
 * shifts the server time, on which trips run, while GoTo sets the hour of the hospital's day, by
 * which people work. Frames have to run after a shift before a status can be relied on.
 */
#include "events/garage.h"

#include "agents/brain.h"
#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "app/app.h"
#include "app/game.h"
#include "app/time/server_time.h"
#include "core/serialization/binary_serializer.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/task.h"
#include "engine/world/renderer.h"
#include "modules/block.h"
#include "modules/cell.h"
#include "modules/rails.h"
#include "modules/sector.h"
#include "progression/tutorial.h"
#include "screens/hospital_test.h"
#include "screens/module_built.h"
#include "screens/transport_screens.h"
#include "services/analytics.h"
#include "stage/picture.h"
#include "world/camera_controller.h"
#include "world/center_time.h"

namespace {

using enum TransportStatus;

// "car_sent 30"
struct TripEvents final : IAnalyticsEventHandler, private IEventParameters {
    TripEvents() {
        QelAnalytics::Start();
        QelAnalytics::Register(*this);
    }
    ~TripEvents() { QelAnalytics::Start(); }
    AnalyticsMask EventMask() const override { return AnalyticsMask::Default; }
    void HandleEvent(const IAnalyticsEvent& event) override {
        // text holds the last matching event only, its name followed by its whole numbers; the two
        // empty overloads drop fractions and strings, which is why the test can compare the whole
        // text.
        if (!event.ID().ends_with("_sent")) return;
        text = event.ID();
        event.FillParameters(*this);
    }
    void Add(std::string_view, int value) override { text += fmt::format(" {}", value); }
    void Add(std::string_view, double) override {}
    void Add(std::string_view, std::string_view) override {}
    std::string text;
};

struct GarageTest : HospitalTest {
    GarageTest() : HospitalTest(Picture::AreWanted() ? ivec2(540, 960) : ivec2(270, 480), CenterType::Event1) {
        center->MoneyController()->AddMoney(1e7f);
        center->CenterTimeController()->Activate();
        center->CenterTimeController()->RunTime();
    }
    GarageController& Garage(int number = 1) {
        return dynamic_cast<GarageController&>(Room(fmt::format("Event1Garage{}", number)));
    }
    FacilityBehaviour& Piece(int index, int garage = 1) {
        return dynamic_cast<FacilityBehaviour&>(*Garage(garage).Facilities()[index]);
    }
    void Upgrade(int index, int garage = 1) {
        Piece(index, garage).Upgrade(true).Forget();
        RunFrames(2);
    }
    OrderliesGuild& Orderlies() { return *center->StaffController()->GetGuild<OrderliesGuild>(); }
    static void Pass(double minutes) { App::ServerTimeController->AddCheatTimeShift(Seconds(minutes * 60)); }
    void GoTo(int hour) {
        center->CenterTimeController()->SetTime(std::chrono::hours(hour));
        RunFrames(2);
    }
    // "Wreck", "Half", "Ready" and "Loot", as far as one sees them.
    std::string CarLooks() {
        std::string seen;
        // Names are tried in a fixed order, so a finished car with its load reads ReadyLoot
        // however the shapes are ordered. A name comes twice if two shapes bear it, so equality
        // also means that no other of the four is seen.
        for (const char* part : {"Wreck", "Half", "Ready", "Loot"})
            for (const auto& model : Piece(0).Owner().Below<Shapes>(false))
                if (model->Owner().Name() == part) seen += part;
        return seen;
    }
    void See(const std::string& name, vec3 aside = {}, float zoom = 20) {
        // Without pictures this returns at once and its 0.6 seconds don't pass, so no test may
        // count on that time.
        if (!Picture::AreWanted()) return;
        CameraController::FocusOn(Garage().WorldObject()->World().position + aside);
        CameraController::SetZoomSpeedBased(zoom, 1000);
        Wait(0.6);
        Keep(name);
    }
    std::string Reloaded(TimeSpan away = {}) {
        Reload(BinarySerializerRuntime::GetBytes(*rooms), away);
        RunFrames(2);
        return std::string(NameOf(Garage().Status()));
    }
};

}  // namespace

TEST_F(GarageTest, PatientsTurnAWreckIntoACar) {
    BlockController& ward = *center->Sectors().front()->Blocks().front();
    ward.Cells()[0]->ForceBuild();
    std::vector<Ref<PatientController>> people{Ref(&Settle(*ward.Cells()[0])), Ref(&Settle(*ward.Cells()[0]))};
    GoTo(17);
    Upgrade(2);
    EXPECT_EQ(CarLooks(), "Wreck");
    // With no places wanted at energy and water, these two have the garage left to work at in the
    // evening.
    center->Energy()->SetWorkplacesDesired(0);
    center->Water()->SetWorkplacesDesired(0);
    GoTo(18);
    ASSERT_TRUE(RunUntil([&] { return Garage().Filled() >= 14; }, 120));
    See("GarageAtWork");
    // At least 14 are done, so half of 180 more makes 104 or above: past the half, but short of
    // the whole.
    Garage().Repair(float(Garage().Capacity()) / 2);
    EXPECT_EQ(CarLooks(), "Half");
    See("GarageHalf");
    Garage().ForceRepair();
    EXPECT_EQ(CarLooks(), "Ready");
    EXPECT_EQ(Garage().Status(), ReadyForTrip);

    // A better car takes more, and what was done stays done.
    Upgrade(0);
    // 180 was the whole of the old car; the better one takes 280, so 100 are missing and a ready
    // car goes back to Preparing.
    EXPECT_EQ(Garage().Status(), Preparing);
    EXPECT_EQ(Garage().Filled(), 180);
    EXPECT_EQ(Garage().Capacity(), 280);

    // Nobody works at a car that is away.
    Garage().ForceRepair();
    ASSERT_TRUE(Garage().SendToTrip());
    EXPECT_TRUE(RunUntil(
        [&] {
            return std::ranges::none_of(people,
                                        [](const auto& one) { return one->Brain()->CurrentTaskPriority() == 500; });
        },
        60));
}

TEST_F(GarageTest, AnOrderlyDrivesTheCarOutAndItComesBackWithGems) {
    TripEvents events;
    int gemsBefore = gems->GemsLeft(), orderlies = Orderlies().CurrentRegular();
    EXPECT_FALSE(Garage().SendToTrip());
    Garage().ForceRepair();
    Open("Event1Garage1");
    Keep("GarageSheetReady");
    Tap("Send it out");
    Wait(0.5);
    EXPECT_EQ(ShownRoom(), nullptr);
    EXPECT_EQ(Garage().Status(), InTheTrip);
    EXPECT_EQ(events.text, "car_sent 30");
    EXPECT_FALSE(Piece(0).CanUpgrade(true));
    See("CarStarts", {6, 0, 6});
    Wait(3);
    See("CarOnTheRoad", {20, 0, 14}, 26);
    while (Orderlies().CanFireSomeone()) Orderlies().Fire();
    // All but the driver could be dismissed. The check at the end that there had been more than
    // one keeps this from holding by itself.
    EXPECT_EQ(Orderlies().CurrentRegular(), 1);

    // The trip takes 30 minutes: after 29 it still runs, after 31 the car is on its way back.
    Pass(29);
    RunFrames(3);
    EXPECT_EQ(Garage().Status(), InTheTrip);
    Pass(2);
    RunFrames(3);
    EXPECT_EQ(Garage().Status(), Returning);
    GoTo(23);
    Wait(10);
    See("CarComesBack", {6, 0, 14}, 26);
    ASSERT_TRUE(RunUntil([&] { return Garage().Status() == ReadyForClaim; }, 20));
    EXPECT_EQ(CarLooks(), "ReadyLoot");
    EXPECT_TRUE(Orderlies().CanFireSomeone());  // he is out of it again
    Wait(1);
    See("CarIsBack");
    Open("Event1Garage1");
    Keep("GarageSheetClaim");
    Tap("Claim");
    Wait(0.5);
    Garage().ClaimReward();
    EXPECT_EQ(gems->GemsLeft(), gemsBefore + 1);
    EXPECT_EQ(Garage().Status(), Preparing);
    EXPECT_EQ(CarLooks(), "Wreck");
    EXPECT_GT(orderlies, 1);
}

TEST_F(GarageTest, WithoutADriverItStaysAndTheSheetNoticesWhenSomebodyIsFree) {
    Garage().ForceRepair();
    Garage(2).ForceBuild();
    Upgrade(1, 2);
    while (Orderlies().CurrentRegular() > 1) Orderlies().Fire();
    Garage(2).ForceRepair();
    // The second garage takes the one orderly left, so the first is refused and must stay
    // ReadyForTrip, its repair unspent.
    ASSERT_TRUE(Garage(2).SendToTrip());
    EXPECT_FALSE(Garage().SendToTrip());
    EXPECT_EQ(Garage().Status(), ReadyForTrip);
    Open("Event1Garage1");
    Keep("GarageSheetNobody");
    // The panel is fetched once and kept, so the change after hiring is seen on the open sheet and
    // not on one opened anew.
    auto panel = Manager().GetActiveUiElement<ModuleBuiltScreen>()->Owner().Below<TransportPanel>(false).front();
    EXPECT_FALSE(panel->tripButton->Interactable());
    EXPECT_EQ(panel->descriptionText->color, panel->noOrderlyColor);
    Orderlies().Hire(true).Forget();
    EXPECT_TRUE(RunUntil([&] { return panel->tripButton->Interactable(); }, 5));
    EXPECT_EQ(panel->descriptionText->color, panel->color);
}

struct GarageLessonTest : GarageTest {
    Ref<Scenario> lesson;
    void Begin() {
        Tutorial::Instance->Enable();
        lesson = MainControllerOf<Scenario>(*rooms->GetEntityByBlueprint(NameHash("Event1GarageLesson")));
        lesson->Initialize().Forget();
        // The lesson must be listening before the message comes. Nothing is repaired here, only
        // announced, yet the car has to stand ready once the first words are gone.
        Game::MessageBroker.Publish(RepairMessage{Ref(&Garage())});
        ExpectWords("Look, it runs! An orderly will drive it out, and it comes back with gems. Usually.");
        EXPECT_EQ(Garage().Status(), ReadyForTrip);
        Keep("GarageLessonPoints");
        // The same words stand on the sign and in the sheet: this tap opens the sheet, and a
        // second one in the test sends the car.
        Tap("Send it out");  // the sign to which it points
        Wait(1);
        Keep("GarageLessonSheet");
    }
    void ExpectWords(const std::string& text) {
        EXPECT_TRUE(RunUntil([&] { return Sees(text); }, 20)) << text;
        Wait(1);
        Keep("GarageLesson " + text.substr(0, 8));
        Tap(vec2(Canvas::WindowSize()) * 0.5f);
        Wait(1.5);
    }
    bool Ends(double seconds) {
        return RunUntil([&] { return lesson->InStatus(ScenarioStatus::Finished); }, seconds);
    }
};

TEST_F(GarageLessonTest, LeadsFromTheFirstRepairToTheRoad) {
    Begin();
    Tap("Send it out");
    Wait(2);
    Keep("GarageCarLeaves");
    ExpectWords("When a car is back, take the gems and start repairing again. That is the whole trade.");
    EXPECT_TRUE(Ends(5));  // back at the hospital
}

TEST_F(GarageLessonTest, SaysNothingOfTheReturnOfACarThatStaysHere) {
    Begin();
    // The sheet is open and the car not sent, so the lesson may wait but not end; once the sheet
    // is closed it ends without the words about the return.
    Wait(15);
    EXPECT_FALSE(lesson->InStatus(ScenarioStatus::Finished)) << "while he looks into the garage";
    Back();
    EXPECT_TRUE(Ends(15)) << "without a tap";
}

TEST_F(GarageTest, WhateverNamesAGarageMeansTheFirst) {
    for (int number : {0, 1, 3}) EXPECT_EQ(center->GetModule({ModuleType::Garage, number}).Get(), &Garage()) << number;
}

TEST_F(GarageTest, ATripGoesOnWhileNobodyPlays) {
    Pass(100 * 24 * 60);
    Garage().ForceRepair();
    ASSERT_TRUE(Garage().SendToTrip());
    EXPECT_EQ(Reloaded(), "InTheTrip");
    EXPECT_FALSE(Garage().IsInTheRoom());
    EXPECT_TRUE(std::ranges::none_of(Orderlies().Staff(), [](const auto& one) {
        return one->Brain()->CurrentTaskPriority() == 1000;  // nobody runs after it
    }));
    Pass(-10 * 24 * 60);  // the clock had been ahead
    EXPECT_EQ(Reloaded(), "InTheTrip");
    // With the clock set back the start of the trip lies ten days ahead; the time left must be
    // held to the 30 minutes of a whole trip.
    EXPECT_LE(TotalSeconds(Garage().TripTimeLeft()), 30 * 60);
    Pass(31);
    RunFrames(3);
    EXPECT_EQ(Garage().Status(), Returning);
    // The way back isn't resumed after loading: a car saved while Returning is simply there.
    EXPECT_EQ(Reloaded(), "ReadyForClaim");
    Garage().ClaimReward();

    Garage().ForceRepair();
    ASSERT_TRUE(Garage().SendToTrip());
    // This save is made on the road, and the end of the trip passes before it is loaded; the car
    // skips Returning.
    std::string saved = BinarySerializerRuntime::GetBytes(*rooms);
    Pass(31);
    Reload(saved);
    EXPECT_EQ(Garage().Status(), ReadyForClaim);
}

TEST_F(GarageTest, CarsAreRepairedWhileThePlayerIsAway) {
    auto& garages = *center->GetMechanic<GaragesMechanicController>();
    float pace = 4 / 24.f * 0.2f;
    auto aDay = [&](float hours) {
        // Emptied first, so each call measures from 0.
        Garage().Repair(-float(Garage().Filled()));
        garages.RepairWhileAway(hours, pace);
        return Garage().Filled();
    };
    // 8 * 3600 / 10 is 2880, and the pace is about a thirtieth, which makes 96: less than the 180
    // the car takes, so nothing is cut off.
    int anHour = int(8 * 3600 / 10 * pace);  // of one burner
    EXPECT_EQ(aDay(1), anHour);
    garages.SetWorkplacesDesired(0);
    EXPECT_EQ(aDay(1), 0);
    garages.SetWorkplacesDesired(1);
    Upgrade(2);  // it is staffed, too
    EXPECT_EQ(garages.WorkplacesDesired(), 2);

    // Who is done helps with the others.
    Garage(2).ForceBuild();
    Upgrade(1, 2);
    garages.SetWorkplacesDesired(1);
    // The last call left the car at 0, so 1 is missing now. One burner gives 96 in the hour: 1
    // goes here and 95 to the second garage, within the 2 allowed.
    Garage().Repair(float(Garage().Capacity() - 1));
    garages.RepairWhileAway(1, pace);
    EXPECT_EQ(Garage().Status(), ReadyForTrip);
    EXPECT_NEAR(Garage(2).Filled(), anHour, 2);
    garages.RepairWhileAway(1000, pace);
    EXPECT_EQ(Garage(2).Status(), ReadyForTrip);
}
