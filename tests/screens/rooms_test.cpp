/*
 * Plays one hospital from a blocked plot to the point where its energy runs out, and checks money,
 * gems and energy on the way. The steps form a chain: each amount results from the purchases
 * before it, so a step that is moved or added changes the later numbers. A second fixture runs a
 * lesson that allows only one piece of equipment to be bought.
 */
#include <cstdlib>

#include "app/game.h"
#include "screens/hospital_test.h"
#include "screens/lesson_steps.h"
#include "screens/module_built.h"

namespace {
// To look at it, upright and wide: WARDKEEPER_PICTURES=folder wardkeeper_tests --gtest_filter=*RoomsTest*
struct RoomsTest : HospitalTest, testing::WithParamInterface<ivec2> {
    RoomsTest() : HospitalTest(GetParam()) {}
    int Cash() const { return center->MoneyController()->MoneyLeftInt(); }
};

// One small window for a plain run, and two large ones when pictures are wanted. The list is made
// before the tests run, so the variable has to be set when the program starts.
std::vector<ivec2> Windows() {
    if (!std::getenv("WARDKEEPER_PICTURES")) return {{270, 480}};
    return {{1080, 1920}, {1920, 1080}};
}
}  // namespace

TEST_P(RoomsTest, FromAFreePlotToTheLastOfTheEnergy) {
    Keep("1 hospital");

    // The kitchen has to wait, and leads to what comes first: it says what it gives and costs.
    Open("Kitchen");
    EXPECT_TRUE(Sees("Has to be built first"));
    // A blocked plot takes no money: all 2500 are still there after the tap.
    Tap("Build");
    EXPECT_EQ(Cash(), 2500);
    Keep("1 blocked");
    Tap("Show me");
    Wait(1);
    EXPECT_TRUE(Sees("Laboratory"));
    EXPECT_TRUE(Sees("1m 00s"));
    EXPECT_TRUE(Sees("600"));
    Keep("2 to build");

    // Paid for once, also by an impatient player
    Tap("Build");
    // Follows the first tap without a wait and must cost nothing. The 600 are paid once, 2500 -
    // 600 = 1900, and the 40 gems stay whole.
    Tap("Finish now");
    EXPECT_EQ(Cash(), 1900);
    EXPECT_EQ(gems->GemsLeft(), 40);
    EXPECT_EQ(center->Energy()->EnergyLeft(), 15);
    Wait(3);
    EXPECT_TRUE(Sees("56s"));
    Keep("3 constructing");

    // The same key, tapped after a wait, now does its work for one gem, 40 to 39.
    Tap("Finish now");
    Wait(1);
    EXPECT_EQ(gems->GemsLeft(), 39);
    EXPECT_TRUE(Room("Laboratory").IsBuilt());
    EXPECT_FALSE(Sees("Finish now"));
    Keep("4 built");

    // Its equipment
    Open("Laboratory");
    Keep("5 equipment");
    EXPECT_TRUE(Sees("Laboratory bench"));
    Tap("Buy");
    Tap("Upgrade");
    Wait(1);
    EXPECT_TRUE(Sees("Level 2"));
    // The bench costs 90 and its second level 200, which leaves 1610.
    EXPECT_EQ(Cash(), 1900 - 90 - 200);
    Keep("6 upgraded");

    // Until there is no energy left
    center->MoneyController()->AddMoney(5000);
    Tap("Tile");
    // Buys what is missing, else upgrades, else goes on to the next piece. The limit of 20 turns
    // ends the loop even if the energy never runs out, and the check below then fails.
    for (int level = 0; level < 20 && !Sees("Not enough energy"); level++) {
        Tap(Sees("Buy") ? "Buy" : Sees("Upgrade") ? "Upgrade" : "Next one");
        Wait(0.5);
    }
    EXPECT_TRUE(Sees("Not enough energy"));
    int cash = Cash();
    // Without energy the key still takes the tap, but no money may go.
    Tap(Sees("Buy") ? "Buy" : "Upgrade");
    EXPECT_EQ(Cash(), cash);
    Keep("7 no energy");

    // which comes from here.
    Tap("Show me");
    Wait(1);
    EXPECT_TRUE(Sees("Generator"));
    Keep("8 energy");
    int before = center->Energy()->EnergyLeft();
    Tap("Upgrade");
    Wait(0.5);
    Tap("Info");
    Wait(0.1);
    Keep("9 about");
    // One level more of the generator gives 8 more energy.
    EXPECT_EQ(center->Energy()->EnergyLeft(), before + 8);
}

using LessonTest = HospitalTest;

TEST_F(LessonTest, LeavesOneThingToDo) {
    Room("Laboratory").ForceBuild();
    Manager().ShowUiElement(UiElementType::ModuleBuiltGeneric, Ref(&Room("Laboratory")));
    Wait(0.5);
    Ref<RestrictModuleScreen> restrict = Make<RestrictModuleScreen>();
    restrict->restrictionMode.allowedFacilitiesToUpgrade = {FacilityType::Lab_Hood};
    Ref<WaitForFacilityUpgrade> wait = Make<WaitForFacilityUpgrade>();
    wait->facilityTypes = {FacilityType::Lab_Hood};
    // The restriction comes first in the sequence, so it already holds while the second step waits
    // for the purchase.
    Ref<SequenceSSM> lesson = SequenceSSM::CreateAndRun({restrict, wait});

    // Refused, so the 2500 stay whole.
    Tap("Buy");  // the bench, which is chosen first
    EXPECT_EQ(center->MoneyController()->MoneyLeftInt(), 2500);
    Weak<ModuleBuiltScreen> screen = Manager().GetActiveUiElement<ModuleBuiltScreen>();
    // The second piece is the one the lesson allows. Choosing it doesn't finish the lesson yet,
    // only buying it does.
    screen->Select(1);
    EXPECT_FALSE(lesson->IsFinished());
    Tap("Buy");
    EXPECT_TRUE(lesson->IsFinished());
    screen->Select(2);  // the restriction outlasts a new choice
    Tap("Buy");
    // Only the 140 for the allowed piece are gone. The first and the last purchase were both
    // refused, the last even though the lesson had finished.
    EXPECT_EQ(center->MoneyController()->MoneyLeftInt(), 2500 - 140);
}

INSTANTIATE_TEST_SUITE_P(Windows, RoomsTest, testing::ValuesIn(Windows()));
