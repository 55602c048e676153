/*
 * Opens the menus and room windows of a hospital and compares the texts on them with the state of
 * the game. A test taps a key by its label, waits for the screen to follow, and then looks for
 * texts with Sees. Patients, money and buildings are changed through the controllers of the shared
 * center, often while a screen is open, so that a screen which is filled just once, on opening,
 * would fail. The second fixture starts in another center, where there is a workshop.
 */
#include "agents/brain.h"
#include "app/game.h"
#include "collection/zero_cured.h"
#include "economy/income.h"
#include "engine/canvas/canvas.h"
#include "engine/flow/task.h"
#include "modules/cell.h"
#include "modules/facilities_module.h"
#include "modules/ui_helper.h"
#include "patients/patients_fellowship.h"
#include "screens/facility_tiles.h"
#include "screens/hospital_test.h"
#include "screens/module_built.h"
#include "world/center_time.h"

// What one looks up about the hospital.
struct MenusTest : HospitalTest {
    // The taps at (5, 480) further down count on this window of 540 by 960: they land at half its
    // height, five units from the left edge, beside any popup in the middle.
    MenusTest() : HospitalTest({540, 960}) { center->MoneyController()->AddMoney(50'000); }
    // Gives the new screen a full second, so that callers can look at its texts right away.
    void Open(std::string_view key) {
        Tap(key);
        Wait(1);
    }
    // The pose at the cell's spawn point is handed over before Initialize, which is started but
    // not awaited. Callers therefore wait before they look at a screen. The returned reference
    // needs another owner of the patient, since the parameter's own Ref ends with the call.
    PatientController& Settle(Ref<PatientController> patient) {
        patient->SetInstantiationInfo({Pose{patient->Cell().SpawnPoint()}});
        patient->Initialize().Forget();
        patient->Community().SettleDownPatientOnline(*patient);
        return *patient;
    }
    PatientsFellowship& Patients() { return *center->PatientsFellowship(); }
};

TEST_F(MenusTest, PatientsAreCountedWhileOneLooks) {
    Open("Patients");
    EXPECT_TRUE(Sees("0 of 4 beds taken, 0 cured so far"));
    EXPECT_TRUE(Sees("Nobody lives here yet"));
    // The screen stays open from here on, so the count has to go from 0 to 1 of 4 without being
    // opened again.
    PatientController& patient = Settle(Patients().CreateRandomPatient());
    Wait(0.2);
    EXPECT_TRUE(Sees("1 of 4 beds taken, 0 cured so far"));
    EXPECT_TRUE(Sees("1/4"));
    // Both amounts go far past the 100 looked for below, so it doesn't matter what the needs were
    // when the patient came.
    patient.Need(Stat::Joy).Apply(-1000);
    patient.Need(Stat::Food).Apply(1000);
    Wait(3);
    EXPECT_TRUE(Sees("100"));
    Keep("Patients 1 wards");

    // Looked for twice: it must be there after the tap and gone after Back. That one Back may
    // close no more than the explanation, as Patients still has to be showing.
    constexpr std::string_view explanation = "Food: the kitchen and the dining hall";
    Tap("Food");
    Wait(0.5);
    EXPECT_TRUE(Sees(explanation));
    Back();
    Wait(0.5);
    EXPECT_FALSE(Sees(explanation));
    EXPECT_TRUE(Manager().IsShowing(UiElementType::Patients));
}

TEST_F(MenusTest, SpecialPatientsAreRemembered) {
    Open("Patients");
    Tap("Special");
    Wait(0.5);
    EXPECT_TRUE(Sees("No special patients yet"));
    // front() needs a free cell; nobody has been settled in this test yet, so the beds are still
    // empty.
    PatientController& special = Settle(Patients().CreateSpecialPatientDebug(Patients().AvailableCells().front()));
    Wait(0.5);
    EXPECT_TRUE(Sees("1/15"));
    Keep("Patients 2 special");
    // Taken from the patient, so the test holds for whichever special patient is created. It names
    // the entry to tap and, at the end, shows that the list has closed.
    std::string name = special.SpecialPatientComponent()->title.Localize();
    Tap(std::string_view(name));
    Wait(0.5);
    EXPECT_TRUE(Sees(special.SpecialPatientComponent()->description.Localize()));
    Keep("Patients 3 one of them");
    // A tap beside the popup closes the popup alone. The list under it stays until Back.
    Tap(vec2(5, 480));  // beside it
    Wait(0.5);
    EXPECT_FALSE(Manager().IsShowing(UiElementType::SpecialPatientsPopup));
    EXPECT_TRUE(Manager().IsShowing(UiElementType::Patients));
    Back();
    Wait(1);
    EXPECT_FALSE(Sees(name));
}

TEST_F(MenusTest, RoomsMoveThroughTheirListAndLeadToThemselves) {
    // Everything below needs a site that is being built, hence ASSERT: without one the heading
    // could not appear.
    ASSERT_TRUE(Room("Maintenance").StartConstruction());
    Open("Rooms");
    EXPECT_TRUE(Sees("Being built: all sites share the builders"));
    Keep("Rooms 1 list");
    // Ends the construction while the list is open; the heading for sites must vanish by itself.
    Room("Maintenance").ForceBuild();
    Wait(0.5);
    EXPECT_FALSE(Sees("Being built: all sites share the builders"));
    Tap("Block 1");  // leads to its first cell
    Wait(1);
    // Stops the test when another screen is active, since the next line dereferences the same
    // lookup.
    ASSERT_TRUE(Manager().GetActiveUiElement<ModuleBuiltScreen>());
    EXPECT_EQ(Manager().GetActiveUiElement<ModuleBuiltScreen>()->Module()->ModuleType(), ModuleType::Cell);
}

TEST_F(MenusTest, TheDayIsShownWithTheHourThatRuns) {
    const auto& clock = *center->CenterTimeController();
    Tap("Menu");
    Wait(0.5);
    Open("Schedule");
    EXPECT_TRUE(Sees("Fresh air, a ball, no climbing"));  // it is nine
    // The hour is written out, but the minute comes from the clock, because it runs on while the
    // menus open. Dividing by one minute gives whole minutes since midnight and % 60 drops the
    // hours: 09:07 is 547 minutes, which leaves 7, printed as "07".
    EXPECT_TRUE(Sees(fmt::format("09:{:02}", clock.CenterTimeOfDay() / std::chrono::minutes(1) % 60)));
    Keep("Schedule 1 patients");
    Tap("Staff");
    Wait(0.5);
    EXPECT_TRUE(Sees("The staff’s day"));
    EXPECT_TRUE(Sees("Patrol"));
}

TEST_F(MenusTest, TheBalanceFollowsWhatHappens) {
    center->IncomeAndExpensesController()->Activate();
    Tap("Menu");
    Wait(0.5);
    Open("Numbers");
    // A reference to the live value, not a copy: each Value() below reads the balance of that
    // moment, and the text to look for is formed from it anew.
    const auto& balance = center->IncomeAndExpensesController()->EffectiveBalance();
    EXPECT_TRUE(Sees(UiHelper::AsMoneyInteger(balance.Value(), true).text));
    // Copied as a number, because the balance itself changes once the patient has settled.
    float before = balance.Value();
    Settle(Patients().CreateRandomPatient());
    Wait(1.5);
    EXPECT_GT(balance.Value(), before);
    EXPECT_TRUE(Sees(UiHelper::AsMoneyInteger(balance.Value(), true).text));
    Keep("Numbers 1");
    Tap("Turn");
    Wait(0.5);
    EXPECT_TRUE(Sees("1/4"));
    Keep("Numbers 2 sectors");
    // Back first undoes the turn, so the balance can be seen again. It takes the second one to
    // close Stats.
    Back();
    Wait(0.5);
    EXPECT_TRUE(Sees(UiHelper::AsMoneyInteger(balance.Value(), true).text));
    Back();
    Wait(0.5);
    EXPECT_FALSE(Manager().IsShowing(UiElementType::Stats));
}

TEST_F(MenusTest, HospitalsSayWhereOneIsAndWhatOpensThem) {
    Tap("Menu");
    Wait(0.5);
    Open("Hospitals");
    Keep("Hospitals");
    EXPECT_TRUE(Sees("You are here"));
    EXPECT_TRUE(Sees("Quiet Valley"));
    Tap("Info");
    Wait(1);
    Keep("Hospitals info");
    EXPECT_TRUE(Sees("cured so far"));
    // Nothing but the info was opened, so opening it is what has to mark the reward as reviewed.
    EXPECT_TRUE(center->ZeroCuredMechanic()->IsRewardReviewed());
    Tap(vec2(5, 480));  // beside it
    Wait(0.5);
    EXPECT_FALSE(Sees("cured so far"));
    EXPECT_TRUE(Manager().IsShowing(UiElementType::Relocation));
}

TEST_F(MenusTest, HelpGoesRoundInASectionAndBackToItsList) {
    Tap("Menu");
    Wait(0.5);
    Open("Help");
    Keep("Help 1 list");
    Tap("What they need");
    Wait(0.5);
    Keep("Help 2 chapter");
    EXPECT_TRUE(Sees("2/4"));
    EXPECT_TRUE(Sees("How they get well ›"));
    // The chapter opened is the second of four, so three steps go 3, 4 and round to 1. Without the
    // turn at the end it would stay at 4.
    for (int i = 0; i < 3; i++) Tap("Next");
    Wait(0.5);
    EXPECT_TRUE(Sees("1/4"));
    EXPECT_TRUE(Sees("How they arrive"));
    Back();
    Wait(0.2);
    // The title of another chapter shows that Back led to the list and not to the chapter read
    // before.
    EXPECT_TRUE(Sees("When they get angry"));
    Back();
    Wait(0.5);
    EXPECT_FALSE(Sees("When they get angry"));
}

TEST_F(MenusTest, RoomsTellWhatTheyGiveAndWhen) {
    // Besides having to appear with the info, the first text in says must be gone when the info is
    // closed. It therefore has to be one that the room's window doesn't show by itself.
    struct Case {
        std::string room;
        std::vector<std::string> says;
    };
    for (const auto& [room, says] :
         std::vector<Case>{{"Kitchen", {"A meal gives", "Food", "40", "03:30", "15:30"}},
                           {"Laboratory", {"A dose gives", "Health"}},
                           {"OrderliesRoom", {"What an orderly can do", "Damage", "40", "× 2"}}}) {
        SCOPED_TRACE(room);
        // Some rooms may stand from the start; the others are finished at once, as the window for
        // built rooms is opened next.
        if (!Room(room).IsBuilt()) Room(room).ForceBuild();
        Manager().ShowUiElement(UiElementType::ModuleBuiltGeneric, Ref(&Room(room)));
        Wait(0.5);
        Tap("Info");
        Wait(0.8);
        Keep("Room info " + room);
        for (const std::string& text : says) EXPECT_TRUE(Sees(text)) << text;
        // While the info is open its key goes by this other name, so tapping "Info" again would
        // not find it.
        Tap("InfoOpen");  // the same key
        Wait(0.2);
        EXPECT_FALSE(Sees(says.front()));
    }
    // The window of the last room is still open. Its info is opened once more and the window
    // closed with it, so that the ward's window can be checked for leftovers: the orderlies' text
    // must not turn up there.
    Tap("Info");
    Tap("Close");
    Wait(0.5);
    Manager().ShowUiElement(UiElementType::ModuleBuiltGeneric, center->GetBuiltModules(ModuleType::Cell).front());
    Wait(0.5);
    Tap("Info");
    Wait(0.8);
    Keep("Room info ward");
    EXPECT_TRUE(Sees("The day in here"));
    EXPECT_FALSE(Sees("What an orderly can do"));
}

// These tests take the first Workshop with front(), so they need a center that has one.
struct WorkshopMenusTest : HospitalTest {
    WorkshopMenusTest() : HospitalTest({540, 960}, CenterType::Center4) {}
};

TEST_F(WorkshopMenusTest, WorkshopsTellWhoTeachesThere) {
    Ref<ModuleController> workshop = center->GetModules(ModuleType::Workshop).front();
    if (!workshop->IsBuilt()) workshop->ForceBuild();
    Wait(0.5);
    Manager().ShowUiElement(UiElementType::ModuleBuiltGeneric, workshop);
    Wait(0.5);
    Keep("Workshop tools");
    EXPECT_TRUE(Sees("Next model"));  // which earns more
    Tap("Info");
    Wait(0.8);
    Keep("Workshop info");
    EXPECT_TRUE(Sees("Mentors: 1"));
    EXPECT_TRUE(Sees("0 / min"));  // nothing to work with yet
}

TEST_F(WorkshopMenusTest, WhoeverHasBoughtAToolMayChooseTheNextAtOnce) {
    center->MoneyController()->AddMoney(1'000'000);
    auto workshop = As<FacilitiesModuleController>(center->GetModules(ModuleType::Workshop).front());
    if (!workshop->IsBuilt()) workshop->ForceBuild();
    Manager().ShowUiElement(UiElementType::ModuleBuiltGeneric, Ref<ModuleController>(workshop));
    Wait(1);
    // The tiles are collected once and used through all three purchases, so buying must not
    // replace them. Indexes of tiles and of Facilities() are taken to match.
    auto tiles = Manager().GetActiveUiElement<ModuleBuiltScreen>()->Owner().Below<FacilityMiniPanel>(false);
    for (size_t tool = 0; tool < 3; tool++) {
        // Read anew for each tool, as the row may have moved since the last purchase. The tap goes
        // to the middle: a tile at x 100 with width 60 is hit at 130.
        Box tile = Rect::Of(tiles[tool]->Owner())->World();
        Tap(vec2(tile.x + tile.width / 2, tile.y + tile.height / 2));
        Wait(0.5);
        Tap("Buy");
        // Four frames of 0.05 make 0.2 seconds. That is all the time between one purchase and the
        // tap on the next tile.
        RunFrames(4, 0.05);
        EXPECT_TRUE(workshop->Facilities()[tool]->IsBuilt()) << tool;
    }
}
